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

// A PNG file with the opacity that a second one of the same size gives it: white is solid, black
// invisible. When the second one does not fit, that is logged and the first comes back as it is.
Bytes AddOpacity(const Bytes& file, ByteView opacity, const std::string& name);

}  // namespace heron
