#include "platform/engine/read_file.h"

#include <fstream>
#include <sstream>

namespace engine {

std::optional<std::string> ReadFile(const std::string& path) {
    std::ifstream file(path, std::ios::binary);
    std::ostringstream bytes;
    if (file.peek() != std::ifstream::traits_type::eof()) {
        bytes << file.rdbuf();
    }
    // An empty file ends here without an error, a folder with one.
    if (!file.is_open() || file.bad() || bytes.bad()) {
        return std::nullopt;
    }
    return bytes.str();
}

}  // namespace engine
