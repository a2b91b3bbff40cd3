#pragma once

#include <string_view>
#include <vector>

#include "platform/engine/device.h"
#include "platform/uikit/font.h"
#include "platform/uikit/image.h"
#include "platform/uikit/shapes.h"

namespace uikit {

enum class Align { Left, Center, Right };

// Paints views into a picture. Everything is given in points, counted from the current origin, and
// snaps to whole pixels, so that edges and letters are crisp at every scale. It holds the engine's
// drawing device as long as it lives.
class Painter {
  public:
    Painter(engine::Texture& target, float scale);  // pixels to a point
    ~Painter();
    Painter(const Painter&) = delete;
    Painter& operator=(const Painter&) = delete;

    // Moves the origin to a place inside the current one.
    void PushOrigin(Point origin);
    void PopOrigin();

    // Inside the clips that already hold. Only one of them may be round at a time.
    void PushClip(const Rect& area, float radius = 0);
    void PopClip();

    void Fill(const Rect& area, Color color);
    void FillRound(const Rect& area, float radius, Color color);
    void StrokeRound(const Rect& area, float radius, float width, Color color);  // inside the area

    // Writes lines into the box from its top; at most `lines` of them, or any number with 0. One
    // line is not wrapped.
    void Text(const Rect& box, std::string_view text, const Font& font, Color color,
              Align align = Align::Left, int lines = 0);
    static float TextHeight(std::string_view text, const Font& font, float width);
    static float LineHeight(const Font& font) { return font.size * 1.3f; }

    void Image(const Rect& area, const uikit::Image& image);

  private:
    struct Pixels {
        int left, top, right, bottom;
    };

    Pixels ToPixels(const Rect& area) const;
    void FillPixels(const Pixels& area, Color color);
    void Corners(const Pixels& area, int radius, int width, Color color);
    void Line(Point start, std::string_view line, const Font& font, Color color);
    void Clip();
    void UseMask(engine::Mask mask);

    engine::Texture& target;
    engine::PassState pass;
    float scale;
    std::vector<Point> origins{{0, 0}};
    std::vector<Pixels> clips;
    size_t roundClip = 0;  // its place in the list; 0: none is round
};

}  // namespace uikit
