#pragma once

#include <algorithm>
#include <set>
#include <string>
#include <vector>

#include "framework/core/text/text_util.h"
#include "framework/data/text/text_service.h"
#include "framework/graphics/painting_record.h"

namespace heron {

// What a reader would object to in a painting: words without their end, over the edge of the box
// that they stand on, over other words, or in English where Japanese is shown. `unit` is the number
// of pixels to a canvas unit.
class TextFaults {
  public:
    TextFaults(const PaintingRecord& painting, float unit) : parts(painting.parts), pixels(unit) {
        for (const std::string& text : painting.cutTexts) {
            found.insert("is cut: " + text);
        }
        for (size_t i = 0; i < parts.size(); ++i) {
            if (IsSeen(i) && !parts[i].isInPicture) {
                Check(i);
            }
        }
    }

    std::set<std::string> found;

    // Whatever is painted later covers a text.
    bool IsSeen(size_t number) const {
        const Part& text = parts[number];
        const bool isBlank = text.text.find_first_not_of(" \b") == std::string::npos;
        return !isBlank && Touch(text.clip, text.area) &&
               std::none_of(parts.begin() + static_cast<ptrdiff_t>(number), parts.end(),
                            [&](const Part& later) {
                                return IsPaper(later) && HoldsMiddle(later.area, text.area);
                            });
    }

  private:
    using Part = PaintingRecord::Part;

    // Letters have some air around them, above and below more than at the sides.
    static constexpr float AirBeside = 1.5f;
    static constexpr float AirAbove = 3;

    static bool HoldsMiddle(const FloatRect& box, const FloatRect& text) {
        const float x = text.x + text.width / 2;
        const float y = text.y + text.height / 2;
        return x >= box.x && x < box.Right() && y >= box.y && y < box.Bottom();
    }
    bool StaysIn(const FloatRect& box, const FloatRect& text) const {
        return text.x >= box.x - AirBeside * pixels &&
               text.Right() <= box.Right() + AirBeside * pixels &&
               text.y >= box.y - AirAbove * pixels &&
               text.Bottom() <= box.Bottom() + AirAbove * pixels;
    }
    bool Touch(const FloatRect& a, const FloatRect& b) const {
        return std::min(a.Right(), b.Right()) - std::max(a.x, b.x) > AirBeside * pixels &&
               std::min(a.Bottom(), b.Bottom()) - std::max(a.y, b.y) > AirAbove * pixels;
    }
    // A line under a text or a bar beside it is no place to write on.
    bool IsPaper(const Part& part) const {
        return part.text.empty() && part.area.height >= 10 * pixels &&
               part.area.width >= 10 * pixels;
    }

    // Only keys are called by their English names.
    static bool IsEnglish(std::string text) {
        for (const char* key : {"Enter", "Esc"}) {
            text = TextUtil::Replace(text, key, "");
        }
        const auto isSmall = [](char letter, int) { return letter >= 'a' && letter <= 'z'; };
        return std::search_n(text.begin(), text.end(), 2, 0, isSmall) != text.end();
    }

    void Check(size_t number) {
        const Part& text = parts[number];
        if (TextService::IsJapanese() && IsEnglish(text.text)) {
            found.insert("is no Japanese: " + text.text);
        }
        if (!StaysIn(text.clip, text.area)) {
            found.insert("is clipped: " + text.text);
        }
        for (size_t i = number; i-- > 0;) {
            const Part& below = parts[i];
            if (IsPaper(below) && Touch(below.area, text.area)) {
                if (!StaysIn(below.area, text.area)) {
                    found.insert("leaves its box: " + text.text);
                }
                return;  // what lies deeper is not seen here
            }
            if (!below.text.empty() && below.text != text.text && !below.isInPicture && IsSeen(i) &&
                Touch(below.area, text.area)) {
                found.insert("lies over \"" + below.text + "\": " + text.text);
            }
        }
    }

    const std::vector<Part>& parts;
    const float pixels;
};

}  // namespace heron
