#include "platform/engine/display_loss.h"

#include <SDL_syswm.h>
#include <X11/Xlib.h>

#include <array>
#include <string>
#include <utility>

#include "framework/core/program/log.h"

namespace engine {

namespace {

bool isLost = false;

int Lose(const std::string& what) {
    if (!std::exchange(isLost, true)) {
        heron::Log(what + " is lost; the game ends.");
    }
    return 0;
}

int OnRefusedRequest(Display* display, XErrorEvent* error) {
    std::array<char, 100> reason{};
    XGetErrorText(display, error->error_code, reason.data(), static_cast<int>(reason.size()));
    return Lose("The window (" + std::string(reason.data()) + ")");
}

}  // namespace

void SurviveDisplayLoss(SDL_Window* window) {
    isLost = false;
    SDL_SysWMinfo info;
    SDL_VERSION(&info.version);
    if (SDL_GetWindowWMInfo(window, &info) && info.subsystem == SDL_SYSWM_X11) {
        XSetErrorHandler(OnRefusedRequest);
        XSetIOErrorHandler([](Display*) { return Lose("The display"); });
        XSetIOErrorExitHandler(
            info.info.x11.display, [](Display*, void*) {}, nullptr);
    }
}

bool IsDisplayLost() {
    return isLost;
}

}  // namespace engine
