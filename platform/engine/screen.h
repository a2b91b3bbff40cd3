#pragma once

#include <optional>

namespace engine {

// The picture that the game draws: the frame buffer. It follows the size of the window around it.
class Screen {
  public:
    static constexpr int dpi = 320;
    static constexpr bool autorotateToPortrait = true;

    static constexpr int MaxSide = 8192;
    static int Width();  // pixels
    static int Height();

    // The buffer gets this size at the start of the next frame. Throws std::invalid_argument on a
    // side below 1 or above MaxSide.
    static void SetResolution(int width, int height);
    static bool ApplyResolution();  // true when the size has changed; the loop calls it

    // Whether the window fills the whole screen; without one the answer is yes. The loop makes what
    // was asked for come true before the next frame.
    static bool IsFullScreen();
    static void SetFullScreen(bool fills);
    static std::optional<bool> FollowFullScreen(bool fills);  // the wish; `fills`: as it is now

    // The buffer has only so many percent of that width and height, 1 to 100, from the next frame
    // on, and is shown as large as ever.
    static void SetRenderPercent(float percent);
    static float RenderPercent();  // of the present buffer
    static int FullWidth();        // the same at 100 percent
    static int FullHeight();

    // 1 upright, 2 upside down, 3 and 4 landscape, 5 any. A desktop window never turns: the number
    // is kept and handed to the overlay.
    static int Orientation();
    static void SetOrientation(int orientation);
};

}  // namespace engine
