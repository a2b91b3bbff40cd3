#pragma once

#include <string>

#include "framework/core/bytes/bytes.h"

namespace heron {

// The MD5 digest as 32 lower-case hexadecimal digits. It finds damage, it protects nothing.
std::string HexMd5(ByteView bytes);

}  // namespace heron
