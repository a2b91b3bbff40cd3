#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "framework/core/maths/geometry_values.h"

namespace heron {

// What a painting says and where, for scripts that touch what they read and for tests that look for
// words that are cut or run out of their place. While one lives, everything that paints to the
// window notes here its texts and the boxes under them, in the order of drawing. Places are pixels
// of the window. Without one this costs nothing.
class PaintingRecord {
  public:
    PaintingRecord() { current = this; }
    ~PaintingRecord() { current = nullptr; }
    PaintingRecord(const PaintingRecord&) = delete;
    PaintingRecord& operator=(const PaintingRecord&) = delete;

    static PaintingRecord* Current() { return current; }

    struct Part {
        std::string text;  // of a box: none
        FloatRect area;
        FloatRect clip;            // what lies outside is not seen
        bool isInPicture = false;  // such as the map, of which only a part is shown
    };
    std::vector<Part> parts;
    std::vector<std::string> cutTexts;  // lost their end, since there was no room for it

    // The middle of the first text that can be read and says this. Three dots at its start or end
    // stand for whatever is there; what a later box covers cannot be read.
    std::optional<FloatPoint> Find(std::string_view text) const;

  private:
    static inline PaintingRecord* current = nullptr;
};

}  // namespace heron
