#pragma once

#include <functional>
#include <memory>
#include <vector>

#include "framework/core/maths/geometry_values.h"
#include "framework/graphics/graphics.h"
#include "framework/graphics/image.h"

namespace heron {

// A small drawing kept as a picture, without the empty space around it.
struct SpriteRecord {
    std::shared_ptr<Image> image;  // which may hold others too
    IntRect region;                // in the image
    IntPoint offset;               // of its corner, from where the drawing has its origin

    void Draw(Graphics& g, float x, float y) const;
};

// A picture with room for such drawings, 32 by 32 pixels each.
struct SpriteAtlas {
    SpriteAtlas() = default;
    explicit SpriteAtlas(int side);  // in pixels, all free

    std::shared_ptr<Image> image;
    std::vector<IntPoint> freeSlots;  // their corners; the first is taken next

    // Runs `draw`, which draws around (0, 0) and no farther than 8 pixels to the left and above.
    // Without a free slot the drawing gets a picture of its own.
    SpriteRecord Keep(const std::function<void(Graphics&)>& draw);
    // Gives its place back. The record is then empty.
    void Release(SpriteRecord& sprite);
};

}  // namespace heron
