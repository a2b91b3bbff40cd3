#include "platform/engine/screen.h"

#include <stdexcept>

#include "platform/engine/overlay.h"

namespace engine {

namespace {

constexpr int MaxSide = 8192;

struct State {
    int width = 720, height = 840;
    int nextWidth = 720, nextHeight = 840;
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
    if (state.width == state.nextWidth && state.height == state.nextHeight) {
        return false;
    }
    state.width = state.nextWidth;
    state.height = state.nextHeight;
    return true;
}

int Screen::Orientation() {
    return Shared().orientation;
}

void Screen::SetOrientation(int orientation) {
    if (orientation == Shared().orientation) {
        return;
    }
    Shared().orientation = orientation;
    if (const auto overlay = Overlay::Installed()) {
        overlay->Orientation(orientation);
    }
}

}  // namespace engine
