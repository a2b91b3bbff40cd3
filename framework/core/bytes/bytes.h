#pragma once

#include <cstdint>
#include <span>
#include <string_view>
#include <vector>

namespace heron {

using Bytes = std::vector<uint8_t>;         // bytes that one owns
using ByteView = std::span<const uint8_t>;  // bytes that somebody else owns

// The same bytes seen as text and the other way round; nothing is copied or checked.
inline std::string_view AsText(ByteView bytes) {
    return {reinterpret_cast<const char*>(bytes.data()), bytes.size()};
}
inline ByteView AsBytes(std::string_view text) {
    return {reinterpret_cast<const uint8_t*>(text.data()), text.size()};
}

}  // namespace heron
