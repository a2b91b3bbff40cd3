#pragma once

#include <memory>
#include <vector>

#include "framework/core/maths/geometry_values.h"
#include "platform/engine/texture.h"

namespace heron {

class Image;

// Grey copies of picture regions, each made once and kept as long as the picture has its pixels.
class GreyCopies {
  public:
    // The region is at least one pixel wide and high.
    Image& Get(const Image& image, const IntRect& region);

  private:
    struct Copy {
        std::weak_ptr<engine::Texture> original;
        IntRect region;
        std::shared_ptr<Image> grey;
    };
    std::vector<Copy> copies;
};

}  // namespace heron
