#include "game/screens/online/online_menu.h"

#include <algorithm>
#include <array>

#include "framework/core/program/debug_log.h"
#include "framework/core/text/text_util.h"
#include "framework/data/text/text_service.h"
#include "game/screens/main_thread_calls.h"
#include "game/screens/menu/menus.h"
#include "game/screens/small/wait_screen.h"

namespace heron {

void OnlineMenu::Act() {
    if (!request.isDone) {
        HandleKeys();
        return;
    }
    if (IsPressed(SoftLabel::Cancel)) {
        request = {};
        Close();
    } else if (request.isDone()) {
        const auto finish = std::exchange(request, {}).finish;
        try {
            finish();
        } catch (const std::exception& error) {
            DebugLog::Log(error);
            Close();
            Open(MakeMessage(Context(), "It did not work."));
        }
    }
}

void OnlineMenu::DrawContent(Graphics& g) const {
    if (request.isDone) {
        g.PushOrigin(false, 0, 0);
        WaitScreen::DrawOverlay(g, Pictures(), Panel(), updateCount);
        g.PopOrigin();
    } else {
        DrawAnswer(g);
    }
}

std::string OnlineMenu::About(const char* text, const std::string& name) {
    return TextUtil::FormatArgs(TextService::Lookup(text), {name});
}

void OnlineMenu::ShareOwnCode() {
    const OnlineDataManager& online = OnlineDataManager::Get();
    MainThreadCalls::ShareText(
        About("Come to the harbour! My code: {0}", online.GetUserNumber()),
        online.GetWebBaseUrl() + "get?v=" + std::to_string(online.GetClientNumber()));
}

void OnlineMenu::DrawFramedBox(Graphics& g, const IntRect& box, Argb frame, Argb filling) {
    g.Fill(filling, box);
    g.SetColor(frame);
    g.DrawRectExact(box.x, box.y, box.width, box.height);
}

void OnlineMenu::DrawGradientBox(Graphics& g, const IntRect& box, Argb from, Argb to) {
    constexpr int Band = 4;
    const int bands = box.height / Band + 1;
    const auto mixed = [&](int shift, int band) {
        const int first = static_cast<int>(from >> shift & 0xFF);
        const int last = static_cast<int>(to >> shift & 0xFF);
        return first + (last - first) * band / bands;
    };
    for (int band = 0; band * Band < box.height; ++band) {
        g.Fill(GetColorOfRGB(mixed(16, band), mixed(8, band), mixed(0, band)), box.x,
               box.y + band * Band, box.width, std::min(Band, box.height - band * Band));
    }
}

void OnlineMenu::DrawOnBlue(Graphics& g, std::string_view text, int x, int y) {
    g.SetColor(GetColorOfRGB(207, 245, 255));
    g.DrawStringOutlined(text, Anchor::TopCentre, GetColorOfRGB(7, 56, 158), x, y);
}

void OnlineMenu::DrawButton(Graphics& g, std::string_view text, int x, int y, int number) const {
    constexpr int Least = 40, Height = 16;
    const int width = std::max(g.StringWidth(text) + 12, Least);
    const IntRect box{x - width / 2, y - 2, width, Height};
    const bool isChosen = number == cursor;
    DrawFramedBox(g, box, ShopColor::Heading,
                  isChosen ? ShopColor::RowFill : GetColorOfRGB(240, 240, 255));
    g.SetColor(isChosen ? ShopColor::Heading : ShopColor::Text);
    g.DrawString(text, Anchor::TopCentre, x, y);
    if (isChosen) {
        Pictures().Draw(g, InterfaceArt::PointerAtRight, box.Right() + 7, y + 6);
    }
    Panel().RegisterElement(g, TouchKind::Button, box, ParamId::Make(ParamId::Cursor, number));
}

}  // namespace heron
