#include "framework/data/spare/wording/time_text.h"

#include "framework/core/text/text_util.h"

namespace heron {

std::string TimeText::Format(int32_t millis) {
    if (millis == NoTime) {
        return "-:--.--";
    }
    if (millis == NoRecord) {
        return "*:**.**";
    }
    return std::to_string(millis / 60000) + ":" + Pad(millis % 60000 / 1000, 2, '0') + "." +
           Pad(millis % 1000 / 10, 2, '0');
}

std::string TimeText::Pad(int32_t value, int width, char32_t sign) {
    return TextUtil::PadLeft(std::to_string(value), width, sign);
}

}  // namespace heron
