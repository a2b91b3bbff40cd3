#pragma once

#include <array>
#include <memory>
#include <string>
#include <string_view>
#include <unordered_map>
#include <vector>

#include "platform/engine/font_face.h"

namespace heron {

enum class FontStyle { Plain, Bold, Italic };

// The font files that together serve the texts of one language. Belongs to the main thread.
class FontFamily {
  public:
    struct Letter {
        engine::FontFace* face = nullptr;  // null: no picture
        char32_t character = 0;
        float advance = 0;      // in font heights
        bool isDouble = false;  // bold without a file for it: drawn twice, a little apart
    };

    // The family for the language that is shown now. It changes with the language.
    // Throws std::runtime_error, naming the packages, when no font file is installed.
    static FontFamily& Current();

    // Once a frame: forgets the letter pictures that have not been used for long.
    static void DropUnusedGlyphs();

    explicit FontFamily(const std::string& name);

    // A character comes from the first file that has it, else it is that file's empty box.
    const Letter& Find(char32_t character, FontStyle style);

    // The length of a line of text in font heights. Control characters have none.
    float Width(std::string_view text, FontStyle style);

  private:
    // The files of one style, the best first.
    struct Faces {
        std::vector<engine::FontFace*> files;
        std::vector<bool> isDouble;
        std::array<Letter, 128> ascii;
        std::unordered_map<char32_t, Letter> others;
    };

    Letter Choose(const Faces& faces, char32_t character) const;

    std::vector<std::shared_ptr<engine::FontFace>> opened;
    std::array<Faces, 3> styles;  // by FontStyle
};

}  // namespace heron
