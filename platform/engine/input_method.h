#pragma once

struct SDL_Window;

namespace engine {

// Stops text input, and the input method drops what it composes. SDL alone asks it to and listens
// no more: its list of candidates can stay on the screen, and what it writes all the same would
// come to the next field.
void StopInputMethod(SDL_Window* window);

}  // namespace engine
