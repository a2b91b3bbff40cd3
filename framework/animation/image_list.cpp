#include "framework/animation/image_list.h"

#include <stdexcept>
#include <string>

namespace heron {

Image& ImageList::Get(int number) const {
    Image* image = Find(number);
    if (!image) {
        throw std::out_of_range("there is no picture " + std::to_string(number));
    }
    return *image;
}

Image* ImageList::Find(int number) const {
    const auto other = replacements.find(number);
    const bool isReplaced = other != replacements.end() && !other->second->IsDisposed();
    return isReplaced ? other->second.get() : own[number].get();
}

void ImageList::Replace(int number, std::shared_ptr<Image> image) {
    if (image) {
        replacements[number] = std::move(image);
    } else {
        replacements.erase(number);
    }
}

}  // namespace heron
