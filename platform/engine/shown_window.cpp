#include "platform/engine/shown_window.h"

#include <SDL_syswm.h>
#include <SDL_timer.h>
#include <SDL_video.h>
#include <X11/Xlib.h>

namespace engine {

void ShowWindow(SDL_Window* window) {
    SDL_SysWMinfo info;
    SDL_VERSION(&info.version);
    if (SDL_GetWindowWMInfo(window, &info) && info.subsystem == SDL_SYSWM_X11) {
        constexpr int Patience = 250;  // ms
        const auto [display, id] = info.info.x11;
        XEvent news;
        for (int ms = 0; !XCheckTypedWindowEvent(display, id, MapNotify, &news); ++ms) {
            if (ms % Patience == 0) {
                XMapRaised(display, id);
            }
            SDL_Delay(1);
        }
    }
    SDL_ShowWindow(window);  // which sees that it is there
}

}  // namespace engine
