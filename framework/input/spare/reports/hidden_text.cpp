#include "framework/input/spare/reports/hidden_text.h"

#include <algorithm>
#include <optional>
#include <stdexcept>

#include "framework/core/bytes/hex.h"
#include "framework/core/program/framework_config.h"
#include "framework/core/text/text_util.h"
#include "framework/core/text/utf8.h"
#include "framework/data/codec/base64_util.h"
#include "framework/data/codec/keyed_xor.h"

namespace heron {

std::string HiddenText::Encode(std::string_view text) {
    if (!FrameworkConfig::debugDialogs) {
        return "";
    }
    const std::string plain = Base64Util::EncodeString(text);
    Bytes bytes(plain.begin(), plain.end());
    KeyedXor::ApplyWith(bytes, Hex::Decode(FrameworkConfig::hiddenTextKey));
    std::vector<std::string> numbers;
    std::ranges::transform(bytes, std::back_inserter(numbers),
                           [](uint8_t byte) { return std::to_string(byte); });
    return TextUtil::Join(numbers, ",");
}

std::string HiddenText::Decode(const std::vector<int32_t>& numbers) {
    Bytes bytes(numbers.begin(), numbers.end());
    KeyedXor::ApplyWith(bytes, Hex::Decode(FrameworkConfig::hiddenTextKey));
    const std::optional<Bytes> text = Base64Util::Decode(AsText(bytes));
    if (!text) {
        throw std::invalid_argument("no hidden text");
    }
    return Utf8::Decode(*text);
}

}  // namespace heron
