#pragma once

#include <string_view>

#include "platform/engine/font_face.h"

namespace uikit {

// The device's own letters, in points. They serve every language at once: what the first font file
// lacks comes from the next.
class Font {
  public:
    static Font System(float size) { return {size, false}; }
    static Font BoldSystem(float size) { return {size, true}; }

    // The length of one line in points. It is the same at every scale, so that a limit on it is the
    // same for every player.
    float TextWidth(std::string_view line) const;

    // One letter to paint. `face` is null when it has no picture.
    struct Letter {
        engine::FontFace* face = nullptr;
        char32_t character = 0;
        float advance = 0;      // in font heights
        bool isDouble = false;  // bold without a file for it: drawn twice, a little apart
    };

    // Throws std::runtime_error when no font file is installed.
    Letter Find(char32_t character) const;

    static void DropUnused();  // once a frame: forgets letters that nobody has seen for long

    float size;
    bool isBold;
};

}  // namespace uikit
