#pragma once

#include <string_view>

#include "framework/graphics/anchor.h"
#include "framework/graphics/color.h"

namespace heron {

// How one text differs from the others around it. Size, offsets and anchor count only where texts
// are translated (every language but Japanese); the outline counts everywhere.
struct TextStyle {
    // Moves one coordinate.
    struct Offset {
        enum class Kind { Set, Add, Subtract, Multiply, Divide };
        Kind kind = Kind::Add;
        int tenths = 0;

        float Apply(float coordinate) const;
    };

    int size = -1;  // a font size, -1 keeps that of the font
    Offset x, y;
    int anchor = -1;        // bits that replace those of the call, -1 none
    Argb outlineColor = 0;  // 0 none

    // Reads words such as "s10 x+1.5 y=20 a34 oFFFFFF": size, offsets with one of = + - * /, anchor
    // bits, outline colour. A wrong word is left out and logged.
    static TextStyle Parse(std::string_view text);
};

}  // namespace heron
