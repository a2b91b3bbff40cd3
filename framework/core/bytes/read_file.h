#pragma once

#include <optional>
#include <string>

namespace heron {

// The bytes of a file; none when it cannot be read.
std::optional<std::string> ReadFile(const std::string& path);

}  // namespace heron
