#include "platform/engine/held_buttons.h"

#include <SDL_mouse.h>
#include <SDL_syswm.h>
#include <X11/Xlib.h>

#include <initializer_list>

namespace engine {

// SDL takes it from X alone which of them are down. So it is told as if by X.
bool LiftButtons(SDL_Window* window) {
    const uint32_t held = SDL_GetMouseState(nullptr, nullptr);
    SDL_SysWMinfo info;
    SDL_VERSION(&info.version);
    if (held == 0 || !SDL_GetWindowWMInfo(window, &info) || info.subsystem != SDL_SYSWM_X11) {
        return false;
    }
    for (const unsigned button : {SDL_BUTTON_LEFT, SDL_BUTTON_MIDDLE, SDL_BUTTON_RIGHT}) {
        if ((held & SDL_BUTTON(button)) != 0) {
            XEvent event{};
            event.xbutton.type = ButtonRelease;
            event.xbutton.window = info.info.x11.window;
            event.xbutton.button = button;
            XSendEvent(info.info.x11.display, info.info.x11.window, False, NoEventMask, &event);
        }
    }
    return true;
}

}  // namespace engine
