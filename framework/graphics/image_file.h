#pragma once

#include <memory>
#include <string>

#include "framework/core/bytes/bytes.h"
#include "platform/engine/texture.h"

namespace heron {

// Decodes a PNG file. Anything else, and a damaged file, gives null and one line in the log that
// names the picture and what its bytes look like. Format and filter as in Image. May run on any
// thread.
std::shared_ptr<engine::Texture> DecodePicture(ByteView file, const std::string& name, int format,
                                               int filter);

}  // namespace heron
