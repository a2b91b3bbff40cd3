/*
 * Finds where on the window a noted text can be read. Find walks the parts in drawing order and
 * returns the middle of the first whose words fit, whose clip holds that middle and over which no
 * later box lies. It reads the record without changing it, and the answer is empty when no part
 * passes.
 */
#include "framework/graphics/painting_record.h"

#include <algorithm>

namespace heron {

namespace {

// The left and top edges count as inside, the right and bottom ones do not, so a rectangle without
// width or height holds no point.
bool Holds(const FloatRect& area, const FloatPoint& point) {
    return point.x >= area.x && point.x < area.Right() && point.y >= area.y &&
           point.y < area.Bottom();
}

// Whether it reads like `wanted`, where three dots stand for whatever comes before or after.
bool Says(std::string_view text, std::string_view wanted) {
    constexpr std::string_view Dots = "...";
    const bool isEnd = wanted.starts_with(Dots);
    // A lone "..." is used up here. What is left is an ending without letters, which fits every
    // text.
    wanted.remove_prefix(isEnd ? Dots.size() : 0);
    const bool isStart = wanted.ends_with(Dots);
    wanted.remove_suffix(isStart ? Dots.size() : 0);
    return isStart && isEnd ? text.find(wanted) != std::string_view::npos
           : isStart        ? text.starts_with(wanted)
           : isEnd          ? text.ends_with(wanted)
                            : text == wanted;
}

}  // namespace

std::optional<FloatPoint> PaintingRecord::Find(std::string_view text) const {
    for (auto part = parts.begin(); part != parts.end(); ++part) {
        const FloatRect& area = part->area;
        const FloatPoint middle{area.x + area.width / 2, area.y + area.height / 2};
        const auto covers = [&](const Part& later) {
            // A box lower than the text does not count as cover, even when it lies over the
            // middle.
            return later.text.empty() && later.area.height >= area.height &&
                   Holds(later.area, middle);
        };
        // The search for covers starts at the part itself. A text never covers itself, but a box
        // does, so a box is not given as an answer when "..." fits its empty text.
        if (Says(part->text, text) && Holds(part->clip, middle) &&
            std::none_of(part, parts.end(), covers)) {
            return middle;
        }
    }
    return std::nullopt;
}

}  // namespace heron
