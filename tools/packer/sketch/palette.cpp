/*
 * Looks up colours and materials by name in two constant tables. A paint holds the names of its
 * tones rather than their values, so FindMaterial finds the paint first and then sends four names
 * through FindColor. A name that is in neither table gives an empty result, not an error.
 */
#include "tools/packer/sketch/palette.h"

#include <array>
#include <utility>

namespace heron {

namespace {

// Each cast keeps the lowest eight bits of what was shifted down: 0x6b4430 gives 107, 68 and 48.
// The 255 makes every colour of the table opaque.
constexpr Color8 Rgb(uint32_t value) {
    return {static_cast<uint8_t>(value >> 16), static_cast<uint8_t>(value >> 8),
            static_cast<uint8_t>(value), 255};
}

constexpr auto Colors = std::to_array<std::pair<std::string_view, Color8>>({
    {"ink", Rgb(0x3b2b33)},    {"wood0", Rgb(0x6b4430)},  {"wood1", Rgb(0xa06a42)},
    {"wood2", Rgb(0xcf9a5f)},  {"wood3", Rgb(0xefcf95)},  {"paper", Rgb(0xf9efd8)},
    {"coral0", Rgb(0x9c3b3f)}, {"coral1", Rgb(0xd85a50)}, {"coral2", Rgb(0xf4927a)},
    {"coral3", Rgb(0xffc9b0)}, {"sun0", Rgb(0xc98a1e)},   {"sun1", Rgb(0xf2b83a)},
    {"sun2", Rgb(0xffe28a)},   {"leaf0", Rgb(0x2f6b4a)},  {"leaf1", Rgb(0x4f9e5b)},
    {"leaf2", Rgb(0x93cc6d)},  {"leaf3", Rgb(0xcfe9a0)},  {"teal0", Rgb(0x1f5a6b)},
    {"teal1", Rgb(0x2f8d97)},  {"teal2", Rgb(0x6fc4bf)},  {"teal3", Rgb(0xbfe8de)},
    {"sky0", Rgb(0x35549c)},   {"sky1", Rgb(0x5c8fd6)},   {"sky2", Rgb(0xa5cdf2)},
    {"lilac0", Rgb(0x6a4c93)}, {"lilac1", Rgb(0xa987cf)}, {"skin0", Rgb(0xb9734f)},
    {"skin1", Rgb(0xe0a174)},  {"skin2", Rgb(0xf6cfa4)},  {"stone0", Rgb(0x55525e)},
    {"stone1", Rgb(0x8d8a94)}, {"stone2", Rgb(0xc9c6cb)},
});

struct Paint {
    std::string_view name;
    std::string_view light, middle, dark, outline;
};

// Tones may repeat: `linen` has no difference between light and middle, and in `iron` the outline
// merges with the dark side. `red` is `coral` moved down by one tone, with ink around it.
constexpr auto Paints = std::to_array<Paint>({
    {"wood", "wood3", "wood2", "wood1", "wood0"},
    {"oak", "wood2", "wood1", "wood0", "ink"},
    {"white", "paper", "stone2", "stone1", "stone0"},
    {"linen", "paper", "paper", "stone2", "stone1"},
    {"cotton", "paper", "paper", "stone2", "stone0"},
    {"cream", "paper", "wood3", "wood2", "wood0"},
    {"coral", "coral3", "coral2", "coral1", "coral0"},
    {"red", "coral2", "coral1", "coral0", "ink"},
    {"sun", "sun2", "sun1", "sun0", "wood0"},
    {"leaf", "leaf3", "leaf2", "leaf1", "leaf0"},
    {"green", "leaf2", "leaf1", "leaf0", "ink"},
    {"teal", "teal3", "teal2", "teal1", "teal0"},
    {"sea", "teal2", "teal1", "teal0", "ink"},
    {"sky", "sky2", "sky1", "sky0", "ink"},
    {"ice", "paper", "teal3", "sky2", "sky0"},
    {"lilac", "lilac1", "lilac0", "ink", "ink"},
    {"skin", "skin2", "skin1", "skin0", "wood0"},
    {"stone", "stone2", "stone1", "stone0", "ink"},
    {"iron", "stone1", "stone0", "ink", "ink"},
});

}  // namespace

// The whole name must match. `wood` is a material but no colour, `wood0` a colour but no material.
std::optional<Color8> FindColor(std::string_view name) {
    for (const auto& [known, color] : Colors) {
        if (known == name) {
            return color;
        }
    }
    return {};
}

std::optional<Material> FindMaterial(std::string_view name) {
    for (const Paint& paint : Paints) {
        if (paint.name == name) {
            // The results are dereferenced unasked, so each tone named in Paints must also stand
            // in Colors. Rename a colour in both tables.
            return Material{*FindColor(paint.light), *FindColor(paint.middle),
                            *FindColor(paint.dark), *FindColor(paint.outline)};
        }
    }
    return {};
}

}  // namespace heron
