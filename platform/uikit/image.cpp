#include "platform/uikit/image.h"

namespace uikit {

std::shared_ptr<Image> Image::Decode(heron::ByteView png) {
    constexpr int Smooth = 1;
    auto pixels = engine::Texture::Decode(png, engine::Texture::FormatAlpha, Smooth);
    return pixels ? std::make_shared<Image>(Image{std::move(pixels)}) : nullptr;
}

}  // namespace uikit
