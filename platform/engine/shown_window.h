#pragma once

struct SDL_Window;

namespace engine {

// Shows a window that was made hidden. SDL alone asks the desktop once and waits: for ever, when
// that starts at the same moment and has missed it.
void ShowWindow(SDL_Window* window);

}  // namespace engine
