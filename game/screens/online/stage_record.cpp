#include "game/screens/online/stage_record.h"

#include <optional>

#include "framework/core/time/date_value.h"
#include "framework/data/codec/field_stream.h"

namespace heron {

namespace {

std::optional<DateValue> DateOf(int32_t stamp) {
    return stamp < 1
               ? std::nullopt
               : std::optional<DateValue>(Calendar(int64_t{stamp} * 1000, TimeZone::GetDefault()));
}

}  // namespace

void StageRecord::Stamp(Stage next, int64_t at) {
    if (stage != next) {
        stage = next;
        stamps.at(static_cast<size_t>(next)) = static_cast<int32_t>(at / 1000);
        isNews = true;
    }
}

std::string StageRecord::Report() const {
    std::string line = key + "," + source + "," + std::to_string(stage);
    for (const int32_t at : stamps) {
        line += "," + std::to_string(at);
    }
    return line;
}

std::string StageRecord::FormatTime(Stage which) const {
    const auto date = DateOf(stamps.at(static_cast<size_t>(which)));
    return date ? date->ToText() : "";
}

std::string StageRecord::FormatDate(Stage which) const {
    const auto date = DateOf(stamps.at(static_cast<size_t>(which)));
    return date ? date->ToDayText() : "";
}

std::string StageRecord::Describe() const {
    return key + " is at stage " + std::to_string(stage) + ": taken " + FormatTime(Taken) +
           ", ended " + FormatTime(Ended) + ", handed out " + FormatTime(HandedOut);
}

void StageRecord::Fields(FieldStream& fields) {
    fields.Text(key);
    fields.Text(source);
    fields.Int32(stamps[Taken], stamps[Ended], stamps[HandedOut]);
    fields.Int8(stage, {Unknown, HandedOut});
    fields.Bool(isNews);
}

}  // namespace heron
