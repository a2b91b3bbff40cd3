#include "platform/engine/pixel_row.h"

#include <algorithm>

namespace engine {

namespace {

uint8_t Multiply(int a, int b) {
    return static_cast<uint8_t>((a * b + 127) / 255);
}

template <class Operation>
void EachChannel(const Color8* row, Color8* target, int count, Operation operation) {
    for (int i = 0; i < count; i++) {
        const int alpha = row[i].a;
        target[i].r = static_cast<uint8_t>(operation(target[i].r, row[i].r, alpha));
        target[i].g = static_cast<uint8_t>(operation(target[i].g, row[i].g, alpha));
        target[i].b = static_cast<uint8_t>(operation(target[i].b, row[i].b, alpha));
    }
}

void OverAlpha(const Color8* row, Color8* target, int count) {
    for (int i = 0; i < count; i++) {
        const int alpha = row[i].a;
        const int under = target[i].a;
        const int sum = alpha + Multiply(under, 255 - alpha);
        if (sum == 0) {
            continue;
        }
        const auto mix = [&](int d, int c) {
            return static_cast<uint8_t>((255 * c * alpha + d * under * (255 - alpha) + 127 * sum) /
                                        (255 * sum));
        };
        target[i] = {mix(target[i].r, row[i].r), mix(target[i].g, row[i].g),
                     mix(target[i].b, row[i].b), static_cast<uint8_t>(sum)};
    }
}

}  // namespace

void KeepTexels(Pixels which, Color8* row, int count) {
    if (which == Pixels::All) {
        return;
    }
    const bool solid = which == Pixels::Solid;
    for (int i = 0; i < count; i++) {
        row[i].a = (row[i].a == 255) == solid ? row[i].a : uint8_t{0};
    }
}

void TintRow(Color8 tint, Color8* row, int count) {
    const auto mix = [&](int texel, int color) {
        return static_cast<uint8_t>((texel * (255 - tint.a) + color * tint.a + 127) / 255);
    };
    for (int i = 0; i < count; i++) {
        row[i] = {mix(row[i].r, tint.r), mix(row[i].g, tint.g), mix(row[i].b, tint.b), row[i].a};
    }
}

void MultiplyRow(Color8 color, Color8* row, int count) {
    for (int i = 0; i < count; i++) {
        row[i] = {Multiply(row[i].r, color.r), Multiply(row[i].g, color.g),
                  Multiply(row[i].b, color.b), Multiply(row[i].a, color.a)};
    }
}

void HideMasked(const uint8_t* mask, bool hideInside, Color8* row, int count) {
    for (int i = 0; i < count; i++) {
        row[i].a = (mask[i] != 0) == hideInside ? uint8_t{0} : row[i].a;
    }
}

void WriteMask(const Color8* row, uint8_t* mask, int count) {
    for (int i = 0; i < count; i++) {
        mask[i] |= row[i].a > 0;
    }
}

void BlendRow(Blend blend, bool targetHasAlpha, const Color8* row, Color8* target, int count) {
    switch (blend) {
        case Blend::Over:
            if (targetHasAlpha) {
                OverAlpha(row, target, count);
            } else {
                EachChannel(row, target, count, [](int d, int c, int alpha) {
                    return (d * (255 - alpha) + c * alpha + 127) / 255;
                });
            }
            break;
        case Blend::Add:
            EachChannel(row, target, count, [](int d, int c, int alpha) {
                return std::min(255, (255 * d + c * alpha + 127) / 255);
            });
            break;
        case Blend::Darken:
            EachChannel(row, target, count,
                        [](int d, int, int alpha) { return (d * (255 - alpha) + 127) / 255; });
            break;
        case Blend::Subtract:
            EachChannel(row, target, count, [](int d, int c, int alpha) {
                return std::max(0, 255 * d - c * alpha + 127) / 255;
            });
            break;
        case Blend::OverSubtract:
            EachChannel(row, target, count, [](int d, int c, int alpha) {
                return std::max(0, d * (255 - alpha) - c * alpha + 127) / 255;
            });
            break;
    }
}

}  // namespace engine
