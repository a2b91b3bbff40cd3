#pragma once

#include <optional>
#include <string>

namespace heron {

// The bytes of a file; none when it cannot be read.
std::optional<std::string> ReadFile(const std::string& path);

// The same for what the player has not named: none for a pipe, which might keep him waiting.
std::optional<std::string> ReadFileAtOnce(const std::string& path);

}  // namespace heron
