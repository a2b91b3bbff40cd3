#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <optional>
#include <vector>

#include "framework/core/maths/geometry_values.h"

namespace heron {

struct TouchEvent;

// What a touch area needs beyond its rectangle. Most have none.
struct TouchAreaOptions {
    enum Flag : uint32_t {
        PassOn = 1,   // areas below get the touch too
        Lowest = 2,   // priority 0; without one of these three it is 1
        High = 4,     // 2
        Highest = 8,  // 3
        SelectionFrame = 0x10,
        NoClamp = 0x20,  // may reach beyond the layer
        Glow = 0x100,
        WideElements = 0x200,
        Exclusive = 0x400,  // after a press only the pressed area follows the finger
        WhitePressed = 0x800,
        Outline = 0x80000000,
    };

    // Records come from a pool and last as long as somebody holds them.
    static std::shared_ptr<TouchAreaOptions> Obtain(uint32_t withFlags = 0);

    bool HasFlag(uint32_t bits) const { return (flags & ~mask & bits) != 0; }
    uint32_t EffectiveFlags() const { return flags & ~mask; }
    void Reset();

    uint32_t flags = 0;
    uint32_t mask = 0;  // flags that don't count after all

    // Dragging counts in whole cells of this size, in canvas units; 0 counts none.
    float cellWidth = 0, cellHeight = 0;

    // Dragging names the cell of a grid under the finger. A span of columns (or rows) may count as
    // its first one.
    struct Grid {
        IntRect area;
        int columns = 0, rows = 0;
        int spanStart = 0, spanLength = 0;

        IntPoint CellAt(IntPoint point) const;  // column and row; outside, the nearest ones
    };
    Grid grid;  // without columns and rows there is none

    // The screen's own
    struct Margins {
        int x = 0, y = 0;           // from the drawing to where the touch area begins
        int width = 0, height = 0;  // by which it is larger
    };
    std::optional<Margins> margins;  // in place of those that its kind has
    struct List {
        int total = 0, visible = 0;  // rows
        int cursorKey = 0;           // of the window's value; 0: it has no cursor
        bool IsLong() const { return total > visible; }
    };
    std::optional<List> list;          // that a scroll bar moves
    IntRect bounds = IntRect::Null();  // shown instead of the area's rectangle
    uint32_t exclusiveKinds = 0;       // areas of these kinds share an overlap with this one
    std::vector<int> keys;             // the key to press comes first
    std::vector<int> extraIds;         // more parameters to set

    // Gets all events of the area, in place of the layer.
    std::function<void(const TouchEvent&)> handler;
};

}  // namespace heron
