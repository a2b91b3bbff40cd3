/*
 * Keeps the frame buffer's size, the full-screen state and the orientation in one record for the
 * whole process. The setters for size and percent only note a wish; ApplyResolution turns both
 * into the present size at once, so the getters hold still until it runs. FollowFullScreen takes
 * in the window's real state and hands out the pending wish, while an orientation counts
 * immediately.
 */
#include "platform/engine/screen.h"

#include <algorithm>
#include <stdexcept>
#include <utility>

#include "platform/engine/overlay.h"

namespace engine {

namespace {

struct State {
    int width = 720, height = 840;
    int fullWidth = 720, fullHeight = 840;
    int nextWidth = 720, nextHeight = 840;  // at 100 percent
    float percent = 100, nextPercent = 100;
    bool fillsScreen = true;
    // Empty means that nothing was asked for, which differs from a wish to leave full screen.
    std::optional<bool> wantsToFill;
    int orientation = 1;
};

State& Shared() {
    static State state;
    return state;
}

}  // namespace

int Screen::Width() {
    return Shared().width;
}

int Screen::Height() {
    return Shared().height;
}

void Screen::SetResolution(int width, int height) {
    if (width < 1 || height < 1 || width > MaxSide || height > MaxSide) {
        throw std::invalid_argument("a picture side must be 1 to 8192 pixels long");
    }
    Shared().nextWidth = width;
    Shared().nextHeight = height;
}

bool Screen::ApplyResolution() {
    State& state = Shared();
    state.percent = state.nextPercent;
    // 720 at 33.3 percent is 239.76 and becomes 239; a side of 1 at 1 percent would become 0, so
    // it stays 1.
    const auto rendered = [&](int side) {
        constexpr float Guard = 0.01f;  // against a product just below a whole number
        return std::max(static_cast<int>(static_cast<float>(side) * state.percent / 100 + Guard),
                        1);
    };
    const int width = rendered(state.nextWidth), height = rendered(state.nextHeight);
    // Updated even when the result is false: from 720 at 50 percent to 360 at 100 the buffer stays
    // 360 wide, but its full width changes.
    state.fullWidth = state.nextWidth;
    state.fullHeight = state.nextHeight;
    if (state.width == width && state.height == height) {
        return false;
    }
    state.width = width;
    state.height = height;
    return true;
}

bool Screen::IsFullScreen() {
    return Shared().fillsScreen;
}

void Screen::SetFullScreen(bool fills) {
    Shared().wantsToFill = fills;
}

std::optional<bool> Screen::FollowFullScreen(bool fills) {
    Shared().fillsScreen = fills;
    // Taking the wish clears it, so each is handed out once.
    return std::exchange(Shared().wantsToFill, std::nullopt);
}

void Screen::SetRenderPercent(float percent) {
    Shared().nextPercent = std::clamp(percent, 1.0f, 100.0f);
}

float Screen::RenderPercent() {
    return Shared().percent;
}

int Screen::FullWidth() {
    return Shared().fullWidth;
}

int Screen::FullHeight() {
    return Shared().fullHeight;
}

int Screen::Orientation() {
    return Shared().orientation;
}

void Screen::SetOrientation(int orientation) {
    if (orientation == Shared().orientation) {
        return;
    }
    // Stored before the overlay is called, so that it already reads the new number here.
    Shared().orientation = orientation;
    if (const auto overlay = Overlay::Installed()) {
        overlay->Orientation(orientation);
    }
}

}  // namespace engine
