#pragma once

#include <functional>
#include <string>
#include <vector>

#include "framework/animation/animation_set.h"
#include "framework/core/maths/geometry_values.h"
#include "framework/graphics/graphics.h"

namespace heron {

// A line of text in a balloon above a point, with a tail that points there. Drawn into a picture it
// waits until that comes to the screen, and is then as sharp as everything else.
//
// Sizes are canvas units.
class SpeechBalloon {
  public:
    // Its set of pictures: three rows of three, and the tail. It outlives the balloon.
    enum Piece {
        TopLeft,
        Top,
        TopRight,
        Left,
        Middle,
        Right,
        BottomLeft,
        Bottom,
        BottomRight,
        Tail,
    };
    SpeechBalloon(const AnimationSet& itsPieces, std::string itsText, Argb itsColor)
        : pieces(&itsPieces), text(std::move(itsText)), textColor(itsColor) {}

    void Draw(Graphics& g, float x, float y) const;

    float scale = 1;
    float scale2 = 1;      // both count: one is the balloon's size, one may grow and shrink it
    int fontSize = 9;      // pixels; smaller ones are tried down to 5 when the text is too wide
    int maxTextWidth = 0;  // 0: as wide as it wants
    bool hasTail = true;
    bool hasShadow = true;  // of the letters
    Argb shadowColor = GetColorOfRGB(172, 172, 172);

    // Room around the text, and who fills it once that is painted.
    IntInsets padding;
    struct Room {
        FloatRect left, right;  // of the text
        float textTop;
        int drawCount;
    };
    std::function<void(Graphics& g, const Room& room)> decorator;
    mutable int drawCount = 0;  // how often it was painted, for decorations that move

    FloatRect clip = FloatRect::Null();  // nothing of it is seen outside

    // Rectangles that the balloon must not cover. It is cut off at them; one in its middle hides
    // it.
    std::vector<FloatRect> obstacles;

    // Panels that will lie over it. It moves down until it is below them.
    std::vector<FloatRect> panels;

    // Pictures beside the text, which get the room that they need. They outlive the balloon.
    struct Icon {
        const Animation* picture = nullptr;  // none
        int frame = 0;
    };
    void SetIcons(Icon left, Icon right, int top = 0, int bottom = 0);

  private:
    friend class BalloonTask;

    // Edges, y down.
    struct Area {
        float left, top, right, bottom;
    };
    struct Body {
        Area box;
        float textWidth;
        float middleWidth;  // between the left and the right pieces
        int size;           // of the font
    };

    template <class Map>
    void MovePlaces(Map map);  // of the clip, the obstacles and the panels
    void Record(Graphics& g, float x, float y) const;
    Body Measure(const Font& font, float x, float y) const;
    static Area Cut(const Area& area, const Area& limits);
    static bool Avoid(const Area& obstacle, Area& band, Area& box);
    void DrawFrame(Graphics& g, const Area& box, float x, float y) const;
    void DrawText(Graphics& g, const Body& body) const;
    void DrawBeside(Graphics& g, const Room& room) const;
    float PieceWidth(Piece piece) const;
    float PieceHeight(Piece piece) const;

    const AnimationSet* pieces;
    std::string text;
    Argb textColor;
    Icon leftIcon, rightIcon;
};

}  // namespace heron
