#include "game/screens/online/progress_record.h"

#include <chrono>
#include <stdexcept>

#include "framework/core/bytes/byte_writer.h"
#include "framework/core/program/framework_config.h"
#include "framework/core/text/text_util.h"
#include "framework/core/values/boxed_value.h"
#include "framework/data/codec/data_table.h"
#include "framework/data/codec/field_stream.h"

namespace heron {

namespace {

constexpr int64_t Day = 86400000;  // ms
constexpr size_t MostEvents = 1000;

// Where the stored table has its parts.
enum Blob { StateBlob = 2, PairsBlob = 3, BlobCount };

DataTable EmptyTable() {
    return {.ints = {0}, .texts = {""}, .blobs = std::vector<std::optional<Bytes>>(BlobCount)};
}

int64_t ParseDay(std::string_view text) {
    const std::vector<std::string> parts = TextUtil::SplitPlain(text, "-");
    const std::chrono::year_month_day date(
        std::chrono::year(IntValue::Parse(parts.at(0))),
        std::chrono::month(static_cast<unsigned>(IntValue::Parse(parts.at(1)))),
        std::chrono::day(static_cast<unsigned>(IntValue::Parse(parts.at(2)))));
    if (!date.ok()) {
        throw std::invalid_argument("there is no such day");
    }
    return std::chrono::sys_days(date).time_since_epoch().count() * Day;
}

}  // namespace

void ProgressRecord::EventFields(FieldStream& fields, std::vector<Event>& events) {
    fields.List<int16_t>(events, [&](Event& event) {
        fields.Int32(event.id);
        fields.Int64(event.time);
    });
}

void ProgressRecord::State::Fields(FieldStream& fields) {
    fields.Bool(flag);
    fields.Int64(stamp);
    fields.Int32(counter);
    EventFields(fields, events);
}

bool ProgressRecord::IsExpired(int64_t now) const {
    return state.stamp == 0 || (state.stamp > 0 && state.stamp / Day * Day + Day <= now);
}

Bytes ProgressRecord::BuildPayload(const Player& player, int64_t now) const {
    std::string name = player.name, bundleId = player.bundleId, shopName = player.shopName;
    int gameNumber = FrameworkConfig::gameNumber, waiting = 0, pairs = 0;
    int launchCount = player.launchCount;
    bool isExpired = IsExpired(now), isKnown = player.isKnown;
    State told = state;
    ByteWriter out;
    FieldStream fields(out);
    fields.Text(name);
    fields.Int32(gameNumber);
    fields.Text(bundleId);
    fields.Text(shopName);
    fields.Bool(isExpired);
    fields.Int64(told.stamp);
    fields.Int32(waiting);
    fields.Bool(isKnown);
    fields.Int32(told.counter, launchCount);
    EventFields(fields, told.events);
    fields.Int32(pairs);
    return out.ToArray();
}

void ProgressRecord::TakeAnswer(std::string_view answer, int64_t now) {
    const std::vector<std::string> parts = TextUtil::SplitPlain(answer, "|");
    if (parts.size() != 3) {
        throw std::invalid_argument("the answer has not three parts");
    }
    const int64_t day = ParseDay(parts[0]);
    const int32_t number = IntValue::Parse(parts[2]);
    state.stamp = day;
    word = parts[1];
    state.events.push_back({number, now});
    if (state.events.size() > MostEvents) {
        state.events.erase(state.events.begin());
    }
}

Bytes ProgressRecord::Save() const {
    State stored = state;
    ByteWriter out;
    FieldStream fields(out);
    stored.Fields(fields);
    DataTable table = EmptyTable();
    table.texts[0] = word;
    table.blobs[StateBlob] = out.ToArray();
    return table.ToBytes();
}

void ProgressRecord::Load(ByteView bytes) {
    DataTable table = EmptyTable();
    table.Load(bytes);
    State stored;
    if (const std::optional<Bytes>& blob = table.blobs[StateBlob]; blob && !blob->empty()) {
        ByteReader in{ByteView(*blob)};
        FieldStream fields(in);
        stored.Fields(fields);
    }
    state = std::move(stored);
    word = table.texts[0];
}

}  // namespace heron
