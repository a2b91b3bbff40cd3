#include "game/screens/online/progress_record.h"

#include <algorithm>
#include <chrono>
#include <stdexcept>
#include <utility>

#include "framework/core/bytes/byte_writer.h"
#include "framework/core/program/debug_log.h"
#include "framework/core/text/text_util.h"
#include "framework/core/values/boxed_value.h"
#include "framework/data/codec/base64_util.h"
#include "framework/data/codec/data_table.h"
#include "framework/data/codec/field_stream.h"
#include "game/data/game_version.h"

namespace heron {

namespace {

constexpr int64_t Day = 86400000;  // ms
constexpr size_t MostEvents = 1000;

// Where the stored table has its parts.
enum Blob { StateBlob = 2, CountersBlob = 3, BlobCount };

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

using Counters = std::vector<std::pair<int32_t, int32_t>>;

void CounterFields(FieldStream& fields, Counters& counters) {
    fields.List(counters, [&](auto& counter) { fields.Int32(counter.first, counter.second); });
}

// Reads a part of the stored table when it is there.
template <class Read>
void ReadBlob(const DataTable& table, Blob blob, Read read) {
    if (const std::optional<Bytes>& bytes = table.blobs[blob]; bytes && !bytes->empty()) {
        ByteReader in{ByteView(*bytes)};
        FieldStream fields(in);
        read(fields);
    }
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
    int version = GameVersion, waiting = 0, launchCount = player.launchCount;
    bool isExpired = IsExpired(now), isKnown = player.isKnown;
    State told = state;
    Counters toldCounters = counters;
    ByteWriter out;
    FieldStream fields(out);
    fields.Text(name);
    fields.Int32(version);
    fields.Text(bundleId);
    if (auto lists = player.lists; !lists.empty()) {
        bool isEnd = false;
        fields.Bool(isEnd);
        fields.List(lists, [&](std::vector<int32_t>& list) {
            fields.List(list, [&](int32_t& number) { fields.Int32(number); });
        });
        isEnd = true;
        fields.Bool(isEnd);
    }
    fields.Text(shopName);
    fields.Bool(isExpired);
    fields.Int64(told.stamp);
    fields.Int32(waiting);
    fields.Bool(isKnown);
    fields.Int32(told.counter, launchCount);
    EventFields(fields, told.events);
    CounterFields(fields, toldCounters);
    DebugLog::Log("the account hears " + std::to_string(out.Size()) + " bytes", "ProgressRecord");
    return std::move(out).ToArray();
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

void ProgressRecord::SetCounter(int32_t number, int32_t count) {
    const auto place = std::ranges::lower_bound(counters, number, {}, &Counters::value_type::first);
    if (place != counters.end() && place->first == number) {
        place->second = std::min(count, MostCounted);
    } else {
        counters.insert(place, {number, std::min(count, MostCounted)});
    }
}

ProgressRecord::DeviceAnswer ProgressRecord::ReadDeviceAnswer(
    const std::vector<std::string>& items) {
    try {
        DeviceAnswer answer{IntValue::Parse(items.at(0)), items.at(1), std::nullopt};
        if (items.size() > 2) {
            const std::optional<Bytes> bytes = Base64Util::Decode(items[2]);
            ByteReader in{ByteView(bytes.value())};
            FieldStream fields(in);
            DeviceRecord record;
            fields.Int32(record.a, record.b);
            fields.Int64(record.time);
            fields.Int32(record.c, record.d);
            CounterFields(fields, record.counters);
            answer.record = std::move(record);
        }
        return answer;
    } catch (const std::exception& error) {
        DebugLog::Log(error.what(), "ProgressRecord");
        return {};
    }
}

Bytes ProgressRecord::Save() const {
    const auto write = [](auto fill) {
        ByteWriter out;
        FieldStream fields(out);
        fill(fields);
        return std::move(out).ToArray();
    };
    State stored = state;
    Counters storedCounters = counters;
    DataTable table = EmptyTable();
    table.texts[0] = word;
    table.blobs[StateBlob] = write([&](FieldStream& fields) { stored.Fields(fields); });
    table.blobs[CountersBlob] =
        write([&](FieldStream& fields) { CounterFields(fields, storedCounters); });
    return table.ToBytes();
}

void ProgressRecord::Load(ByteView bytes) {
    DataTable table = EmptyTable();
    table.Load(bytes);
    State stored;
    Counters storedCounters;
    ReadBlob(table, StateBlob, [&](FieldStream& fields) { stored.Fields(fields); });
    ReadBlob(table, CountersBlob,
             [&](FieldStream& fields) { CounterFields(fields, storedCounters); });
    state = std::move(stored);
    counters = std::move(storedCounters);
    word = table.texts[0];
}

}  // namespace heron
