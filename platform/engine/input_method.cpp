#include "platform/engine/input_method.h"

#include <SDL_events.h>
#include <SDL_keyboard.h>
#include <SDL_syswm.h>
#include <X11/Xlib.h>

namespace engine {

// Some take their list away only when they hear of a key. So they hear of one that does not exist,
// and SDL waits for what they say to it.
void StopInputMethod(SDL_Window* window) {
    SDL_StopTextInput();
    SDL_SysWMinfo info;
    SDL_VERSION(&info.version);
    if (SDL_GetWindowWMInfo(window, &info) && info.subsystem == SDL_SYSWM_X11) {
        XEvent event{};
        event.xkey.type = KeyRelease;
        event.xkey.window = info.info.x11.window;
        XSendEvent(info.info.x11.display, info.info.x11.window, False, NoEventMask, &event);
        XSync(info.info.x11.display, False);
        SDL_EventState(SDL_TEXTINPUT, SDL_ENABLE);
        SDL_PumpEvents();
        SDL_EventState(SDL_TEXTINPUT, SDL_DISABLE);  // which drops them
    }
}

}  // namespace engine
