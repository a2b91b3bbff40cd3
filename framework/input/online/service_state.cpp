#include "framework/input/online/service_state.h"

#include <stdexcept>

#include "framework/core/text/text_util.h"
#include "framework/core/values/boxed_value.h"
#include "framework/data/codec/field_stream.h"
#include "framework/input/online/online_texts.h"

namespace heron {

namespace {

// Years 2000 to 2099. A clock outside them comes from no server of ours.
constexpr int64_t EarliestTime = 946684800000;
constexpr int64_t LatestTime = 4102444799999;

}  // namespace

void ServiceState::Fields(FieldStream& fields) {
    int format = 0;
    int lowFlags = flags & StoredFlags;
    fields.Int8(format);
    fields.Text(userCode);
    fields.Text(userNumber);
    fields.Int8(serverChoice);
    fields.Int32(launchCount);
    fields.Int64(reserved);
    fields.Int32(lowFlags);
    if (fields.IsLoading()) {
        flags = lowFlags;
    }
}

int64_t LoginAnswer::ParseTime(std::string_view text) {
    const int64_t time = LongValue::Parse(text);
    if (time < EarliestTime || time > LatestTime) {
        throw std::out_of_range("the server's clock is wrong");
    }
    return time;
}

LoginAnswer LoginAnswer::Parse(std::string_view text) {
    const std::vector<std::string> lines = TextUtil::SplitPlain(text, online_texts::LineSeparator);
    if (lines.size() < 5 || lines[2].empty()) {
        throw std::invalid_argument("the answer to the login is too short");
    }
    LoginAnswer answer;
    answer.requiredVersion = IntValue::Parse(lines[0]);
    answer.serverTime = ParseTime(lines[1]);
    answer.userCode = lines[2];
    answer.userNumber = IntValue::ToString(IntValue::Parse(lines[3]));
    answer.reserved = IntValue::Parse(lines[4]);
    if (lines.size() > 5) {
        answer.serviceFlag = IntValue::Parse(lines[5]) == 1;
    }
    if (lines.size() > 6) {
        answer.names = TextUtil::SplitPlain(lines[6], ",");
    }
    return answer;
}

int LoginAnswer::NumberOf(std::string_view name) {
    try {
        return name.starts_with("0x") ? IntValue::Parse(name.substr(2), 16) : IntValue::Parse(name);
    } catch (const std::logic_error&) {
        return 0;
    }
}

}  // namespace heron
