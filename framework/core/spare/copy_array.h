#pragma once

#include <algorithm>
#include <cstdint>
#include <span>
#include <stdexcept>

namespace heron {

// Copies `count` elements from one array into another or within one, where the ranges may overlap.
// Throws std::out_of_range, and copies nothing, when a range does not lie inside its array.
template <class Source, class Target>
void CopyArray(const Source& source, int64_t sourceIndex, Target&& target, int64_t targetIndex,
               int64_t count) {
    const std::span from(source);
    const std::span to(target);
    const auto fits = [count](size_t size, int64_t index) {
        return index >= 0 && count >= 0 && count <= static_cast<int64_t>(size) - index;
    };
    if (!fits(from.size(), sourceIndex) || !fits(to.size(), targetIndex)) {
        throw std::out_of_range("range outside an array");
    }
    const auto* first = from.data() + sourceIndex;
    auto* place = to.data() + targetIndex;
    if (static_cast<const void*>(place) <= static_cast<const void*>(first)) {
        std::copy(first, first + count, place);
    } else {
        std::copy_backward(first, first + count, place + count);
    }
}

}  // namespace heron
