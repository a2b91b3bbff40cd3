#pragma once

union SDL_Event;

namespace engine {

// True for the news of X that the keyboard goes elsewhere: to another window, or for a moment to
// the desktop, which keeps keys such as Print to itself. SDL tells nothing of the second, and of
// the first only after all keys were let go. SDL_SYSWMEVENT has to be switched on.
bool IsKeyboardTaken(const SDL_Event& event);

}  // namespace engine
