#pragma once

struct SDL_Window;

namespace engine {

// The display can go away at any moment, and somebody can destroy the window alone. To both X
// answers by ending the program in the middle of a call. After SurviveDisplayLoss it only leaves
// word, and there is time to save.
void SurviveDisplayLoss(SDL_Window* window);

// Once true, nothing may be asked of the window any more, not even to close.
bool IsDisplayLost();

}  // namespace engine
