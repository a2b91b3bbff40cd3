#pragma once

struct SDL_Window;

namespace engine {

// Lifts the held buttons of the mouse; false when there are none. Once another window is in front,
// X no longer tells this one that they were let go, and the next press would not count.
bool LiftButtons(SDL_Window* window);

}  // namespace engine
