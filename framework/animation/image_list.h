#pragma once

#include <map>
#include <memory>

#include "framework/animation/slots.h"
#include "framework/graphics/image.h"

namespace heron {

// The pictures that animations name by number.
class ImageList {
  public:
    // std::out_of_range when there is no picture of that number.
    Image& Get(int number) const;
    Image* Find(int number) const;  // null then

    // Another picture is shown instead, until it is disposed of or null comes in its place. The
    // number need not exist.
    void Replace(int number, std::shared_ptr<Image> image);

    Slots<std::shared_ptr<Image>> own;

  private:
    std::map<int, std::shared_ptr<Image>> replacements;
};

}  // namespace heron
