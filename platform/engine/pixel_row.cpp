#include "platform/engine/pixel_row.h"

#include <algorithm>
#include <array>
#include <bit>
#include <cstring>

// These loops take most of the time of a frame. They are written so that the compiler turns them
// into vector code, once for every processor and once for those with wide vectors; the system's
// loader picks one. Whole numbers give both the same results.
#if defined(__x86_64__) && !defined(HERON_WATCH_ROWS)
#define ROW_LOOP __attribute__((target_clones("avx2", "default")))
#else
#define ROW_LOOP
#endif

namespace engine {

namespace {

static_assert(std::endian::native == std::endian::little, "Pixels are read as whole words");

constexpr uint32_t OpaqueBits = 0xff000000;
constexpr int Eight = 8;

// The thread sanitizer would stop at each pixel, and a frame take seconds. So it is kept out of
// this file, and each loop tells it of some of the pixels that follow: threads that share a picture
// share more than a few.
#ifdef HERON_WATCH_ROWS
extern "C" void __tsan_read1(const void* address);
extern "C" void __tsan_write1(void* address);

template <class Pixel>
void WillRead(const Pixel* row, int count) {
    for (int i = 0; i < count; i += Eight) {
        __tsan_read1(row + i);
    }
}
template <class Pixel>
void WillWrite(Pixel* row, int count) {
    for (int i = 0; i < count; i += Eight) {
        __tsan_write1(row + i);
    }
}
void WillChange(const Block& block) {
    for (int y = 0; y < block.height; y++) {
        WillRead(block.from + y * block.fromStep, block.width);
        WillWrite(block.to + y * block.toStep, block.width);
    }
}
#else
template <class Pixel>
void WillRead(const Pixel*, int) {}
template <class Pixel>
void WillWrite(Pixel*, int) {}
void WillChange(const Block&) {}
#endif

// Two channels of a pixel in the halves of one word: red and blue, or green alone.
using Pair = uint32_t;
constexpr Pair Both = 0x00ff00ff;
constexpr Pair Half = 0x007f007f;  // rounds a division by 255

constexpr Pair RedBlue(uint32_t pixel) {
    return pixel & Both;
}
constexpr Pair Green(uint32_t pixel) {
    return pixel >> 8 & 0xff;
}
constexpr uint32_t Join(Pair redBlue, Pair green) {
    return redBlue | green << 8;
}

// floor(n / 255) in both halves, exact for everything below 65535.
constexpr Pair DivideBy255(Pair n) {
    return ((n + 0x00010001 + (n >> 8 & Both)) >> 8) & Both;
}

constexpr Pair Mix(Pair under, Pair color, uint32_t alpha) {
    return DivideBy255(under * (255 - alpha) + color * alpha + Half);
}

inline uint32_t Load(const Color8& pixel) {
    uint32_t bits;
    std::memcpy(&bits, &pixel, sizeof bits);
    return bits;
}
inline void Store(Color8& pixel, uint32_t bits) {
    std::memcpy(&pixel, &bits, sizeof bits);
}

// Each pixel of the target becomes operation(under, color).
template <class Operation>
inline void EachPixel(const Color8* __restrict row, Color8* __restrict target, int count,
                      Operation operation) {
    for (int i = 0; i < count; i++) {
        Store(target[i], operation(Load(target[i]), Load(row[i])));
    }
}

template <class Operation>
inline void EachPixel(const Block& block, Operation operation) {
    WillChange(block);
    for (int y = 0; y < block.height; y++) {
        EachPixel(block.from + y * block.fromStep, block.to + y * block.toStep, block.width,
                  operation);
    }
}

// Calls operation(under, color, alpha) for the red and blue and for the green of each pixel.
template <class Operation>
inline void EachPair(const Block& block, Operation operation) {
    EachPixel(block, [operation](uint32_t under, uint32_t color) {
        const uint32_t alpha = color >> 24;
        return Join(operation(RedBlue(under), RedBlue(color), alpha),
                    operation(Green(under), Green(color), alpha)) |
               (under & OpaqueBits);
    });
}

ROW_LOOP void Over(const Block& block) {
    EachPair(block,
             [](Pair under, Pair color, uint32_t alpha) { return Mix(under, color, alpha); });
}

ROW_LOOP void Add(const Block& block) {
    EachPair(block, [](Pair under, Pair color, uint32_t alpha) {
        const Pair sum = under + DivideBy255(color * alpha + Half);
        const Pair full = sum & 0x01000100;
        return (sum | (full - (full >> 8))) & Both;
    });
}

ROW_LOOP void Darken(const Block& block) {
    EachPair(block, [](Pair under, Pair, uint32_t alpha) {
        return DivideBy255(under * (255 - alpha) + Half);
    });
}

ROW_LOOP void Subtract(const Block& block) {
    EachPair(block, [](Pair under, Pair color, uint32_t alpha) {
        const Pair rest = (under | 0x01000100) - DivideBy255(color * alpha + Half);
        const Pair positive = rest & 0x01000100;
        return rest & (positive - (positive >> 8));
    });
}

ROW_LOOP void OverSubtract(const Block& block) {
    EachPair(block, [](Pair under, Pair color, uint32_t alpha) {
        const auto one = [&](Pair d, Pair c) {
            const int rest =
                static_cast<int>(d * (255 - alpha) + 127) - static_cast<int>(c * alpha);
            return DivideBy255(static_cast<Pair>(std::max(rest, 0)));
        };
        return one(under & 0xff, color & 0xff) | one(under >> 16, color >> 16) << 16;
    });
}

}  // namespace

ROW_LOOP void ColorRow(const Coloring& coloring, const Color8* __restrict from,
                       Color8* __restrict to, int count) {
    WillRead(from, count);
    WillWrite(to, count);
    const uint32_t tint = Load(coloring.tint);
    const uint32_t amount = coloring.tint.a;
    const auto [red, green, blue, alpha] = coloring.factor;
    // Texels whose alpha is 255 are kept when the first is set, the others when the second is.
    const uint32_t keepSolid = coloring.pixels != Pixels::Soft ? ~0u : 0;
    const uint32_t keepSoft = coloring.pixels != Pixels::Solid ? ~0u : 0;
    for (int i = 0; i < count; i++) {
        const uint32_t texel = Load(from[i]);
        const Pair redBlue = Mix(RedBlue(texel), RedBlue(tint), amount);
        const Pair greenOnly = Mix(Green(texel), Green(tint), amount);
        const uint32_t opacity = (texel >> 24) & (texel >= OpaqueBits ? keepSolid : keepSoft);
        const Pair first = (redBlue & 0xff) * red | (redBlue >> 16) * blue << 16;
        const Pair second = greenOnly * green | opacity * alpha << 16;
        Store(to[i], DivideBy255(first + Half) | DivideBy255(second + Half) << 8);
    }
}

ROW_LOOP void ColorCoverage(Color8 color, const uint8_t* __restrict coverage, Color8* __restrict to,
                            int count) {
    WillRead(coverage, count);
    WillWrite(to, count);
    const uint32_t solid = Load(color) & ~OpaqueBits;
    const uint32_t alpha = color.a;
    for (int i = 0; i < count; i++) {
        Store(to[i], solid | DivideBy255(coverage[i] * alpha + 127) << 24);
    }
}

ROW_LOOP void MaskRow(const uint8_t* __restrict mask, bool inside, const Color8* __restrict from,
                      Color8* __restrict to, int count) {
    WillRead(mask, count);
    WillRead(from, count);
    WillWrite(to, count);
    const uint32_t hidden = inside ? 0 : 1;
    for (int i = 0; i < count; i++) {
        Store(to[i], mask[i] == hidden ? Load(from[i]) & ~OpaqueBits : Load(from[i]));
    }
}

ROW_LOOP void WriteMask(const Color8* __restrict row, uint8_t* __restrict mask, int count) {
    WillRead(row, count);
    WillWrite(mask, count);
    for (int i = 0; i < count; i++) {
        mask[i] |= row[i].a > 0;
    }
}

ROW_LOOP Opacity FindOpacity(const Color8* row, int count) {
    WillRead(row, count);
    uint32_t all = OpaqueBits;
    uint32_t any = 0;
    for (int i = 0; i < count; i++) {
        all &= Load(row[i]);
        any |= Load(row[i]);
    }
    if (all == OpaqueBits) {
        return Opacity::Full;
    }
    return any < 1u << 24 ? Opacity::None : Opacity::Mixed;
}

namespace {

// A pixel over one that is itself translucent.
Color8 OverTranslucent(Color8 color, Color8 under) {
    const uint32_t behind = DivideBy255(under.a * (255u - color.a) + 127);
    const uint32_t alpha = color.a + behind;
    if (alpha == 0) {
        return under;
    }
    const auto mix = [&](uint32_t d, uint32_t c) {
        return static_cast<uint8_t>(
            (255 * c * color.a + d * under.a * (255u - color.a) + 127 * alpha) / (255 * alpha));
    };
    return {mix(under.r, color.r), mix(under.g, color.g), mix(under.b, color.b),
            static_cast<uint8_t>(alpha)};
}

// Most of a picture that is painted on is opaque or still empty, where no division is needed.
void OverAlpha(const Color8* row, Color8* target, int count) {
    if (FindOpacity(target, count) == Opacity::Full) {
        Over({row, 0, target, 0, count, 1});
        return;
    }
    for (int i = 0; i < count; i++) {
        if (row[i].a == 255 || (target[i].a == 0 && row[i].a != 0)) {
            target[i] = row[i];
        } else if (row[i].a != 0) {
            target[i] = OverTranslucent(row[i], target[i]);
        }
    }
}

void OverAlpha(const Block& block) {
    WillChange(block);
    constexpr int Piece = 64;
    for (int y = 0; y < block.height; y++) {
        for (int x = 0; x < block.width; x += Piece) {
            OverAlpha(block.from + y * block.fromStep + x, block.to + y * block.toStep + x,
                      std::min(Piece, block.width - x));
        }
    }
}

}  // namespace

BlendBlock FindBlend(Blend blend, bool targetHasAlpha) {
    switch (blend) {
        case Blend::Over:
            return targetHasAlpha ? static_cast<BlendBlock>(OverAlpha) : Over;
        case Blend::Add:
            return Add;
        case Blend::Darken:
            return Darken;
        case Blend::Subtract:
            return Subtract;
        case Blend::OverSubtract:
            return OverSubtract;
    }
    return Over;
}

ROW_LOOP void CopySolid(const Block& block) {
    EachPixel(block,
              [](uint32_t under, uint32_t color) { return color >= OpaqueBits ? color : under; });
}

// Both go in steps of eight pixels, the last of which may cover some pixels twice: short rows, the
// most frequent ones, then need neither a call nor single pixels.
ROW_LOOP void CopyBlock(const Block& block) {
    WillChange(block);
    const auto [from, fromStep, to, toStep, width, height] = block;
    for (int y = 0; y < height; y++) {
        const Color8* source = from + y * fromStep;
        Color8* target = to + y * toStep;
        if (width < Eight) {
            for (int x = 0; x < width; x++) {
                target[x] = source[x];
            }
            continue;
        }
        for (int x = 0; x < width - Eight; x += Eight) {
            std::memcpy(target + x, source + x, Eight * sizeof(Color8));
        }
        std::memcpy(target + width - Eight, source + width - Eight, Eight * sizeof(Color8));
    }
}

ROW_LOOP void FillBlock(const Block& block) {
    const auto [from, fromStep, to, toStep, width, height] = block;
    std::array<Color8, Eight> colors;
    colors.fill(*from);
    for (int y = 0; y < height; y++) {
        Color8* target = to + y * toStep;
        WillWrite(target, width);
        if (width < Eight) {
            std::copy_n(colors.begin(), width, target);
            continue;
        }
        for (int x = 0; x < width - Eight; x += Eight) {
            std::memcpy(target + x, colors.data(), sizeof colors);
        }
        std::memcpy(target + width - Eight, colors.data(), sizeof colors);
    }
}

}  // namespace engine
