#include "platform/engine/column_map.h"

#include <array>
#include <cstring>

namespace engine {

namespace {

// Two pixels go at once; the next texel writes over what was too much.
template <int Factor>
void Enlarge(const Color8* texels, int count, Color8* to) {
    for (int i = 0; i < count; i++, to += Factor) {
        const std::array<Color8, 2> two{texels[i], texels[i]};
        for (int x = 0; x < Factor; x += 2) {
            std::memcpy(to + x, two.data(), sizeof two);
        }
    }
}

}  // namespace

void ColumnMap::Set(const TexelRange& range, const Corner& from, const Corner& to, int left,
                    int width) {
    pixels = width;
    if (SetWhole(range, from, to, left)) {
        return;
    }
    factor = 0;
    offsets.resize(std::max(offsets.size(), static_cast<size_t>(width)));
    EvenStep u = EvenStep::Between(from.x, to.x, from.u, to.u, left);
    int low = range.Find(u.Value() >> 8);
    int high = low;
    for (int i = 0; i < width; i++, u.Next()) {
        const int column = range.Find(u.Value() >> 8);
        offsets[static_cast<size_t>(i)] = column;
        low = std::min(low, column);
        high = std::max(high, column);
    }
    for (int i = 0; i < width; i++) {
        offsets[static_cast<size_t>(i)] -= low;
    }
    first = low;
    count = high - low + 1;
}

// The usual case: the screen shows a picture two, three or more times as large.
bool ColumnMap::SetWhole(const TexelRange& range, const Corner& from, const Corner& to, int left) {
    const int length = to.x - from.x;
    const int run = to.u - from.u;
    if (run <= 0 || length % run != 0 || length / run < 2 || length / run > MaxFactor) {
        return false;
    }
    factor = length / run;
    // The first pixel's centre, in shares of a texel.
    const int64_t texel = 256 * factor;
    const int64_t start = int64_t{from.u} * factor + int64_t{left} * 256 + 128 - from.x;
    const int64_t end = start + int64_t{pixels - 1} * 256;
    if (start < 0 ||
        !range.Holds(start / texel, static_cast<int>(end / texel - start / texel) + 1)) {
        return false;
    }
    first = static_cast<int>(start / texel);
    count = static_cast<int>(end / texel) - first + 1;
    hidden = static_cast<int>(start % texel / 256);
    return true;
}

const Color8* ColumnMap::Spread(const Color8* texels, Color8* buffer) const {
    switch (factor) {
        case 2:
            Enlarge<2>(texels, count, buffer);
            break;
        case 3:
            Enlarge<3>(texels, count, buffer);
            break;
        case 4:
            Enlarge<4>(texels, count, buffer);
            break;
        case 5:
            Enlarge<5>(texels, count, buffer);
            break;
        case 6:
            Enlarge<6>(texels, count, buffer);
            break;
        default:
            for (int i = 0; i < pixels; i++) {
                buffer[i] = texels[offsets[static_cast<size_t>(i)]];
            }
            return buffer;
    }
    return buffer + hidden;
}

}  // namespace engine
