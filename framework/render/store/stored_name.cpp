#include "framework/render/store/stored_name.h"

#include <algorithm>
#include <stdexcept>

#include "framework/core/text_util.h"

namespace heron {

std::string StoredName::Normalize(std::string_view name) {
    std::string result;
    for (const char character : TextUtil::Trim(name)) {
        const char next = character == '\\' ? '/' : character;
        if (next != '/' || !result.ends_with('/')) {
            result += next;
        }
    }
    return result;
}

std::string StoredName::Check(std::string_view name) {
    std::string result = Normalize(name);
    const std::string framed = "/" + result + "/";
    const bool hasBadCharacter = std::any_of(result.begin(), result.end(), [](char character) {
        return character == ':' || static_cast<unsigned char>(character) < ' ' || character == 127;
    });
    if (result.empty() || result.front() == '/' || hasBadCharacter ||
        framed.find("/./") != std::string::npos || framed.find("/../") != std::string::npos) {
        throw std::invalid_argument("not a name for a file: " + result);
    }
    return result;
}

}  // namespace heron
