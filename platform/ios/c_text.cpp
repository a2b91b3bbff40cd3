#include "platform/ios/c_text.h"

#include <cstdlib>
#include <cstring>
#include <new>

namespace heron {

char* ToC(const std::string& text) {
    char* copy = static_cast<char*>(std::malloc(text.size() + 1));
    if (!copy) {
        throw std::bad_alloc();
    }
    std::memcpy(copy, text.c_str(), text.size() + 1);
    return copy;
}

}  // namespace heron
