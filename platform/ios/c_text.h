#pragma once

#include <string>

namespace heron {

// The two ways of a text through the plugin's C functions.
inline std::string FromC(const char* text) {
    return text ? text : "";
}
char* ToC(const std::string& text);  // a copy for free()

}  // namespace heron
