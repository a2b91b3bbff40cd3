#pragma once

#include <memory>

#include "framework/core/bytes/bytes.h"
#include "platform/engine/texture.h"

namespace uikit {

// A picture that views show and the player shares.
class Image {
  public:
    static std::shared_ptr<Image> Decode(heron::ByteView png);  // null when it is no sound picture

    std::shared_ptr<engine::Texture> pixels;
};

}  // namespace uikit
