#include <algorithm>
#include <array>

#include "framework/core/text/string_util.h"
#include "framework/graphics/text_box.h"
#include "framework/input/online/link_opener.h"
#include "game/screens/base/screen_stack.h"
#include "game/screens/menu/menus.h"

namespace heron {

namespace {

constexpr WindowShape Shape{210, 110, 12, 9, 28};
constexpr int ChoicePitch = 65;  // from one choice to the next

// A few words, and what the player can say to them.
class Message : public MenuScreen {
  public:
    Message(const ScreenContext& itsContext, std::string itsText,
            std::vector<std::string> itsChoices, int chosen, MenuMode itsMode = MenuMode::Message,
            std::string itsAsker = "")
        : MenuScreen(itsContext, itsMode),
          asker(std::move(itsAsker)),
          text(std::move(itsText)),
          choices(itsChoices.empty() ? std::vector<std::string>{"OK"} : std::move(itsChoices)) {
        cursor = chosen;
    }

  protected:
    std::string Title() const override {
        const bool isQuestion = mode == MenuMode::Message && Count() > 1;
        return !isQuestion ? MenuScreen::Title() : asker.empty() ? "The Grey Heron" : asker;
    }

    void Act() override {
        MoveSideways(cursor, Count());
        if (IsSelected()) {
            result = cursor;
            Close();
        } else {
            GoBack();
        }
    }

    void DrawContent(Graphics& g) const override {
        DrawFrame(g, Shape);
        TextBox::Draw(g, 30, 89, 180, 64, text, GetColorOfRGB(6, 6, 6), 5, Anchor::MiddleCentre);
        int width = 0;
        for (const std::string& choice : choices) {
            width = std::max(width, g.StringWidth(choice));
        }
        for (int i = 0; i < Count(); ++i) {
            const int x = 120 + ChoicePitch * i - ChoicePitch * (Count() - 1) / 2;
            if (i == cursor) {
                g.Fill(GetColorOfRGB(255, 157, 187), x - (width + 2) / 2 - 9, 153, width + 20, 16);
            }
            g.SetColor(GetColorOfRGB(37, 35, 54));
            g.DrawString(choices[static_cast<size_t>(i)], Anchor::TopCentre, x, 155);
            if (Count() > 1) {
                Panel().RegisterElement(g, TouchKind::Button,
                                        {x - (width + 2) / 2 - 5, 154, width + 12, 14},
                                        ParamId::Make(ParamId::Cursor, i));
            }
        }
        if (Count() == 1) {
            TapAnywhere();
        }
    }

  private:
    int Count() const { return static_cast<int>(choices.size()); }

    const std::string asker;
    const std::string text;
    const std::vector<std::string> choices;
};

// Bad news, with a way to the help pages of the game's server when it has one.
class LinkMessage : public Message {
  public:
    LinkMessage(const ScreenContext& itsContext, const std::string& itsText)
        : Message(itsContext, itsText, Choices(), 0, MenuMode::LinkMessage) {}

  protected:
    void OnMenuClose() override {
        if (result == 0 && !LinkOpener::HelpPage().empty() &&
            !LinkOpener::Open(LinkOpener::HelpPage())) {
            Context().stack.Open(MakeMessage(Context(), "It did not work."));
        }
    }

  private:
    static std::vector<std::string> Choices() {
        return LinkOpener::HelpPage().empty() ? std::vector<std::string>{}
                                              : std::vector<std::string>{"Help", "OK"};
    }
};

}  // namespace

MenuPtr MakeThreeWay(const ScreenContext& context, const std::string& text,
                     const std::array<std::string, 3>& values, int first) {
    return std::make_shared<Message>(context, text,
                                     std::vector<std::string>(values.begin(), values.end()), first,
                                     MenuMode::ThreeWay);
}

MenuPtr MakeLinkMessage(const ScreenContext& context, const std::string& text) {
    return std::make_shared<LinkMessage>(context, text);
}

MenuPtr MakeMessage(const ScreenContext& context, const std::string& text,
                    std::vector<std::string> choices, int cursor, const std::string& asker) {
    return std::make_shared<Message>(context, text, std::move(choices), cursor, MenuMode::Message,
                                     asker);
}

}  // namespace heron
