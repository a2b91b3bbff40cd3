// What the player reads when something does not work.

#include <algorithm>
#include <memory>
#include <string>
#include <utility>

#include "framework/core/text/text_util.h"
#include "framework/data/text/text_service.h"
#include "framework/graphics/draw_system.h"
#include "framework/graphics/text_box.h"
#include "framework/input/online/online_texts.h"
#include "framework/input/online/web_request_client.h"
#include "game/data/shop_text.h"
#include "game/screens/menu/menus.h"
#include "game/screens/online/online_menu.h"
#include "game/screens/online/online_screens.h"
#include "game/screens/online/web_account.h"

namespace heron {

namespace {

constexpr const char* Failed = "It did not work.";

// The reason stands below, in a window that is as high as it needs.
class Explanation : public OnlineMenu {
  public:
    Explanation(const ScreenContext& itsContext, std::string itsText, std::string itsReason)
        : OnlineMenu(itsContext, "Notice"),
          text(std::move(itsText)),
          reason(std::move(itsReason)) {}

  protected:
    SoftKeys GetKeys() const override { return {SoftLabel::None, SoftLabel::None}; }

    void HandleKeys() override {
        if (IsSelected()) {
            Close();
        }
    }

    void DrawAnswer(Graphics& g) const override {
        constexpr int Width = 180, Gap = 4, Around = 70, Least = 118;
        const int height =
            DrawSystem::Layout(TextService::Lookup(reason), g.GetFont(), Width, Gap)->height;
        const WindowBody body = DrawFrame(g, {212, std::max(height + Around, Least), 5, 6, 7});
        TextBox::Draw(g, 30, body.top + 2, Width, 18, text, ShopColor::Text, Gap,
                      Anchor::MiddleCentre);
        g.Fill(GetColorOfRGB(181, 181, 186), body.left, body.top + 22, body.right - body.left, 1);
        TextBox::Draw(g, 30, body.top + 25, Width, body.bottom - body.top - 40, reason,
                      ShopColor::Heading, Gap, Anchor::MiddleCentre);
        Pictures().Draw(g, InterfaceArt::NextArrow, body.right - 17, body.bottom - 14);
        TapAnywhere();
    }

  private:
    const std::string text, reason;
};

}  // namespace

MenuPtr MakeError(const ScreenContext& context, const std::string& text, const std::string& name) {
    const auto fill = [&](const std::string& part) {
        std::string shown = TextService::Lookup(part);
        if (!name.empty()) {
            shown = TextUtil::FormatArgs(shown, {name});
        }
        shown = TextUtil::Replace(shown, online_texts::PlacesToken,
                                  std::to_string(ContactService::ContactLimit));
        return TextUtil::Replace(shown, online_texts::EmptyToken, "") + NameMark;
    };
    const size_t end = std::min(text.find('\n'), text.size());
    const std::string first = fill(end == 0 ? Failed : text.substr(0, end));
    return end == text.size()
               ? MakeMessage(context, first)
               : std::make_shared<Explanation>(context, first, fill(text.substr(end + 1)));
}

MenuPtr MakeFailure(const ScreenContext& context, const std::exception& error) {
    if (const auto* const step = dynamic_cast<const StepFailed*>(&error)) {
        return MakeError(context,
                         TextService::Lookup(Failed) + " (" + std::to_string(step->number) + ")");
    }
    const auto* const failure = dynamic_cast<const RequestFailed*>(&error);
    if (failure && failure->status == RequestFailed::NoAnswer) {
        return MakeError(context, "\nThe server does not answer. Please try again later.");
    }
    const std::string words = failure ? LetterContent::CleanText(failure->message) : "";
    return MakeError(context, words.empty() ? words : "\n" + words);
}

}  // namespace heron
