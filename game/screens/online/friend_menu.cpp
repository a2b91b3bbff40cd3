#include "game/screens/online/friend_menu.h"

#include <utility>

#include "assets/art_ids.h"
#include "framework/core/text/text_util.h"
#include "framework/data/text/text_service.h"
#include "framework/graphics/text_box.h"
#include "game/screens/base/draw/fields.h"
#include "game/screens/base/draw/numbers.h"
#include "game/screens/online/boxes.h"

namespace heron {

namespace {

class FriendQuestion : public FriendMenu {
  public:
    FriendQuestion(const ScreenContext& itsContext, Question itsQuestion)
        : FriendMenu(itsContext), question(std::move(itsQuestion)) {
        cursor = question.risk == Risk::Loss ? No : Yes;
    }

    enum Choice { Yes, No };

  protected:
    void HandleKeys() override {
        MoveSideways(cursor, 2);
        if (IsSelected()) {
            result = cursor;
            Close();
        } else {
            GoBack();
        }
    }

    void DrawAnswer(Graphics& g) const override {
        if (question.news.empty()) {
            DrawFrame(g, {212, 118, 5, 6, 7});
            TextBox::Draw(g, 30, 88, 180, 54, question.text, ShopColor::Text, 6,
                          Anchor::MiddleCentre);
            DrawChoices(g, 87, 153, 155);
            return;
        }
        const WindowBody body = DrawFrame(g, {232, 118, 4, 6, 7});
        const int width = body.right - body.left;
        DrawTextIn(g, question.news, width - 8, Anchor::TopCentre, 120, body.top + 11);
        DrawTextIn(g, question.text, width - 8, Anchor::TopCentre, 120, body.top + 27);
        g.Fill(GetColorOfRGB(181, 181, 186), body.left, body.top + 46, width, 1);
        DrawChoices(g, 81, 159, body.top + 62);
    }

  private:
    void DrawChoices(Graphics& g, int yes, int no, int y) const {
        DrawButton(g, "Yes", yes, y, Yes);
        DrawButton(g, "No", no, y, No);
    }

    const Question question;
};

// Somebody who taps on quickly would miss it, so at first nothing counts.
class FriendNews : public FriendMenu {
  public:
    FriendNews(const ScreenContext& itsContext, std::string itsText)
        : FriendMenu(itsContext), text(std::move(itsText)) {}

  protected:
    SoftKeys GetKeys() const override { return {SoftLabel::None, SoftLabel::None}; }

    void HandleKeys() override {
        if (++ticks < QuietFrames) {
            View().ResetKeys();
        } else if (IsSelected()) {
            Close();
        }
    }

    void DrawAnswer(Graphics& g) const override {
        const WindowBody body = DrawFrame(g, {212, 132, 5, 6, 21});
        TextBox::Draw(g, 30, 88, 180, 54, text, ShopColor::Text, 6, Anchor::MiddleCentre);
        if (ticks >= QuietFrames) {
            Pictures().Draw(g, InterfaceArt::NextArrow, body.right - 17, body.bottom - 14);
        }
        TapAnywhere();
    }

  private:
    static constexpr int QuietFrames = 24;

    const std::string text;
    int ticks = 0;
};

}  // namespace

void FriendMenu::AskHere(const Question& question, std::function<void()> yes,
                         std::function<void()> no) {
    OpenChild<FriendQuestion>(
        std::make_shared<FriendQuestion>(Context(), question),
        [yes = std::move(yes), no = std::move(no)](const FriendQuestion& asked) {
            if (asked.result == FriendQuestion::Yes) {
                yes();
            } else if (asked.result == FriendQuestion::No) {
                no();
            }
        });
}

void FriendMenu::TellNews(const std::string& news, std::function<void()> then) {
    OpenChild<FriendNews>(std::make_shared<FriendNews>(Context(), news),
                          [then = std::move(then)](const FriendNews&) { then(); });
}

void FriendMenu::DrawPointer(Graphics& g, int x, int y) const {
    art.DrawAt(g, static_cast<int>(ContactsArt::Pointer), 0, x, y);
}

std::string FriendMenu::PlayTimeText(int32_t minutes) {
    constexpr int Hour = 60;
    return std::to_string(minutes / Hour) + ":" +
           TextUtil::PadLeft(std::to_string(minutes % Hour), 2, '0');
}

void FriendMenu::DrawPlayTime(Graphics& g, int32_t minutes, int right, int y) const {
    DrawNumber(g, art.GetAnimation(static_cast<int>(ContactsArt::Digits)), PlayTimeText(minutes),
               Anchor::TopRight, right, y);
}

IntRect FriendMenu::DrawOwnCard(Graphics& g, int x, int y) const {
    constexpr int CardWidth = 148, CardHeight = 51;
    const IntRect card{x - CardWidth / 2 - 1, y, CardWidth, CardHeight};
    g.PushOpacity(200);
    DrawGradientBox(g, card, GetColorOfRGB(99, 84, 149), GetColorOfRGB(159, 128, 186));
    g.PopBlend();
    g.SetColor(GetColorOfRGB(92, 50, 104));
    g.DrawRectExact(card.x, card.y, card.width, card.height);

    g.SetColor(White);
    DrawField(g, Friends().Name(), CardWidth - 16, Anchor::TopCentre, x, y + 4);
    g.DrawString(TextService::Lookup("Time") + " " + PlayTimeText(Friends().Minutes()),
                 Anchor::TopCentre, x, y + 20);
    g.SetColor(GetColorOfRGB(85, 50, 16));
    const std::string code = OnlineDataManager::Get().GetUserNumber();
    DrawFieldOutlined(g, TextService::Lookup("Your code") + " " + code, CardWidth - 24,
                      Anchor::TopCentre, GetColorOfRGB(255, 246, 222), x, y + 37);

    const auto draw = [&](ContactsArt name, int frame, int left, int top) {
        art.DrawAt(g, static_cast<int>(name), frame, x + left, y + top);
    };
    draw(ContactsArt::CardSide, 2, -71, CardHeight - 1);
    draw(ContactsArt::CardSide, 1, 54, CardHeight - 1);
    draw(ContactsArt::CardTop, 0, -33, -11);
    return card;
}

}  // namespace heron
