#include "platform/engine/taken_keyboard.h"

#include <SDL_events.h>
#include <SDL_syswm.h>
#include <X11/Xlib.h>

namespace engine {

bool IsKeyboardTaken(const SDL_Event& event) {
    const SDL_SysWMmsg* news = event.type == SDL_SYSWMEVENT ? event.syswm.msg : nullptr;
    return news && news->subsystem == SDL_SYSWM_X11 && news->msg.x11.event.type == FocusOut;
}

}  // namespace engine
