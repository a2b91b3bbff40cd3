#pragma once

namespace heron {

// Which point of a text or picture lies at the given x and y. One horizontal and one vertical bit
// are joined; a missing one means what the operation says. It is no plain number, so that it cannot
// change places with a coordinate.
struct Anchor {
    static constexpr int Left = 0x01, Centre = 0x02, Right = 0x04;
    static constexpr int Top = 0x10, Middle = 0x20, Bottom = 0x40;
    static constexpr int Horizontal = 0x07, Vertical = 0x70;

    static const Anchor TopLeft, TopCentre, TopRight;
    static const Anchor MiddleLeft, MiddleCentre, MiddleRight;
    static const Anchor BottomLeft, BottomCentre, BottomRight;

    constexpr Anchor() = default;  // left and top
    explicit constexpr Anchor(int anchorBits) : bits(anchorBits) {}

    constexpr bool Has(int some) const { return (bits & some) != 0; }
    constexpr Anchor Or(int more) const { return Anchor(bits | more); }

    // Takes over the bits of `other`, each group only when `other` has one of it.
    constexpr Anchor Merge(Anchor other) const {
        int kept = bits;
        for (const int group : {Horizontal, Vertical}) {
            kept &= other.Has(group) ? ~group : ~0;
        }
        return Anchor(kept | other.bits);
    }

    bool operator==(const Anchor&) const = default;

    int bits = Left | Top;
};

inline constexpr Anchor Anchor::TopLeft{Top | Left};
inline constexpr Anchor Anchor::TopCentre{Top | Centre};
inline constexpr Anchor Anchor::TopRight{Top | Right};
inline constexpr Anchor Anchor::MiddleLeft{Middle | Left};
inline constexpr Anchor Anchor::MiddleCentre{Middle | Centre};
inline constexpr Anchor Anchor::MiddleRight{Middle | Right};
inline constexpr Anchor Anchor::BottomLeft{Bottom | Left};
inline constexpr Anchor Anchor::BottomCentre{Bottom | Centre};
inline constexpr Anchor Anchor::BottomRight{Bottom | Right};

// Moves (x, y) from the anchored point to the left top corner of a thing w wide and h high. Half
// sizes are whole numbers.
constexpr void AnchorPoint(Anchor anchor, float& x, float& y, float w, float h) {
    const auto shift = [](bool half, bool whole, float size) {
        return half ? static_cast<float>(static_cast<int>(size / 2)) : whole ? size : 0.0f;
    };
    x -= shift(anchor.Has(Anchor::Centre), anchor.Has(Anchor::Right), w);
    y -= shift(anchor.Has(Anchor::Middle), anchor.Has(Anchor::Bottom), h);
}

}  // namespace heron
