// What friends bring: the question whether the player wants it, and how he gets it.

#include <algorithm>

#include "framework/core/maths/motion_curve.h"
#include "framework/data/text/text_service.h"
#include "framework/graphics/text_box.h"
#include "game/screens/online/boxes.h"
#include "game/screens/online/friend_menu.h"
#include "game/screens/online/online_screens.h"
#include "game/simulation/world.h"

namespace heron {

namespace {

using Offer = ContactService::Offer;

class OfferScreen : public FriendMenu {
  public:
    OfferScreen(const ScreenContext& itsContext, Offer itsOffer)
        : FriendMenu(itsContext, itsOffer == Offer::Gift ? "A gift!" : "Friends"),
          offer(itsOffer),
          amount(Friends().AmountOf(offer)) {}

  protected:
    SoftKeys GetKeys() const override { return {SoftLabel::None, SoftLabel::None}; }

    // The rest of the shop is still there, but in the dark.
    void DrawDark(Graphics& g) const {
        const IntPoint corner = Corner();
        g.PushOpacity(48);
        g.Fill(Black, -corner.x, StatusBar - corner.y, Width(), Height());
        g.PopBlend();
    }
    static std::string AmountText(int points) {
        return TextService::GetTextInt(points == 1 ? "{0} point" : "{0} points", points);
    }

    const Offer offer;
    const int amount;
    int ticks = 0;
};

// The points come up one by one; they are the player's when he has seen them.
class Granted : public OfferScreen {
  public:
    using OfferScreen::OfferScreen;

  protected:
    void HandleKeys() override {
        ++ticks;
        if (!IsSelected()) {
            return;
        }
        if (ticks < CountFrames) {
            ticks = CountFrames;
        } else {
            Friends().Take(offer, GetWorld().accounts);
            Close();
        }
    }

    void DrawAnswer(Graphics& g) const override {
        DrawDark(g);
        const WindowBody body = DrawFrame(g, {214, 118, 6, 4, 7});
        std::string text =
            AmountText((amount * std::min(ticks, CountFrames) + CountFrames - 1) / CountFrames);
        if (offer == Offer::Gift) {
            text = NewFriendsText() + "\n" + text;
        }
        TextBox::Draw(g, 30, 88, 180, 54, text, ShopColor::Text, 6, Anchor::MiddleCentre);
        if (ticks >= CountFrames) {
            Pictures().Draw(g, InterfaceArt::NextArrow, body.right - 17, body.bottom - 14);
        }
        TapAnywhere();
    }

  private:
    static constexpr int CountFrames = 50;

    // Perhaps he has not heard of them yet: they have accepted while he was away.
    static std::string NewFriendsText() {
        const std::vector<ContactEntry>& givers = Friends().Givers();
        std::string names;
        for (const ContactEntry& giver : givers) {
            names += (names.empty() ? "" : ", ") + giver.name;
        }
        return About(givers.size() > 1 ? "{0} are your friends now, and send greetings."
                                       : "{0} is your friend now, and sends greetings.",
                     names);
    }
};

class Question : public OfferScreen {
  public:
    using OfferScreen::OfferScreen;

    bool HandleBack() override {
        if (ticks >= QuietFrames) {
            Refuse();
        }
        return true;
    }

  protected:
    // Whoever taps around in the shop has not read anything yet.
    void HandleKeys() override {
        if (++ticks < QuietFrames) {
            View().ResetKeys();
            return;
        }
        MoveSideways(cursor, 2);
        if (!IsSelected()) {
            return;
        }
        if (cursor == 0) {
            Close();
            Open(std::make_shared<Granted>(Context(), offer));
        } else {
            Refuse();
        }
    }

    void DrawAnswer(Graphics& g) const override {
        DrawDark(g);
        const int left = -Corner().x;
        g.PushOpacity(192);
        DrawEdgedBar(g, {left, 80, Width(), 80}, GetColorOfRGB(241, 178, 50),
                     GetColorOfRGB(234, 215, 12), GetColorOfRGB(246, 222, 12));
        g.PopBlend();

        const IntRect panel{SlideTo(18, 204, 16), 100, 204, 54};
        DrawFramedBox(g, panel, {GetColorOfRGB(7, 56, 158)}, GetColorOfRGB(206, 217, 152));
        DrawGradientBox(g, {panel.x + 2, panel.y + 2, panel.width - 4, panel.height - 4},
                        GetColorOfRGB(1, 125, 255), GetColorOfRGB(107, 220, 255));
        const IntRect ribbon{SlideTo(44, 153, 8), 76, 153, 19};
        DrawFramedBox(g, ribbon, {GetColorOfRGB(255, 210, 25), GetColorOfRGB(255, 224, 72)},
                      GetColorOfRGB(255, 250, 226));
        DrawText(g, offer == Offer::Gift ? "A gift!" : AmountText(amount), Anchor::TopCentre,
                 ribbon.x + 76, ribbon.y + 4);

        DrawOnBlue(g,
                   offer == Offer::Gift ? "Your new friends send it. Take it?"
                                        : "Your friends have earned this. Take it?",
                   panel.x + 102, 108);
        DrawButton(g, "Yes", panel.x + 69, 130, 0);
        DrawButton(g, "No", panel.x + 135, 130, 1);
    }

  private:
    static constexpr int QuietFrames = 24;

    void Refuse() {
        Friends().Decline(offer);
        Close();
    }

    // From beyond the left edge.
    int SlideTo(int x, int width, int delay) const {
        constexpr int Frames = 8;
        return MotionCurve::EaseInt(-Corner().x - width, x, Frames,
                                    std::clamp(ticks - delay, 0, Frames), 80);
    }
};

}  // namespace

MenuPtr MakeFriendOffer(const ScreenContext& context, Offer offer) {
    return std::make_shared<Question>(context, offer);
}

}  // namespace heron
