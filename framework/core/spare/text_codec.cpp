#include "framework/core/spare/text_codec.h"

#include <iconv.h>

#include <cerrno>
#include <memory>
#include <stdexcept>

#include "framework/core/text/shift_jis.h"
#include "framework/core/text/string_util.h"
#include "framework/core/text/utf8.h"

namespace heron {

namespace {

constexpr std::string_view NameCharacters =
    "ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz0123456789-_.:+";

struct CloseConverter {
    void operator()(void* converter) const { iconv_close(converter); }
};

std::string Convert(ByteView bytes, const std::string& encoding) {
    const bool isName = encoding.find_first_not_of(NameCharacters) == std::string::npos;
    const iconv_t opened = isName && !encoding.empty() ? iconv_open("UTF-8", encoding.c_str())
                                                       : reinterpret_cast<iconv_t>(-1);
    if (opened == reinterpret_cast<iconv_t>(-1)) {
        throw std::invalid_argument("unknown text encoding: " + encoding);
    }
    const std::unique_ptr<void, CloseConverter> converter(opened);

    std::string text;
    char* source = const_cast<char*>(AsText(bytes).data());  // iconv only reads it
    size_t left = bytes.size();
    bool flushing = false;  // the last call writes what the converter still holds back
    while (true) {
        char chunk[1024];
        char* target = chunk;
        size_t room = sizeof chunk;
        const size_t result = iconv(converter.get(), flushing ? nullptr : &source,
                                    flushing ? nullptr : &left, &target, &room);
        const bool full = result == static_cast<size_t>(-1) && errno == E2BIG;
        if (result == static_cast<size_t>(-1) && !full) {
            throw std::invalid_argument("the text is not valid " + encoding);
        }
        text.append(chunk, target);
        if (!full && flushing) {
            return text;
        }
        flushing = flushing || !full;
    }
}

}  // namespace

std::string TextCodec::Decode(ByteView bytes, std::string_view encoding) {
    const std::string name = StringUtil::ToLower(encoding);
    if (name == "shift_jis") {
        return ShiftJis::Decode(bytes);
    }
    if (name == "utf-8") {
        if (!Utf8::IsValid(bytes)) {
            throw std::invalid_argument("the text is not valid UTF-8");
        }
        return std::string(AsText(bytes));
    }
    return Convert(bytes, std::string(encoding));
}

}  // namespace heron
