#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "framework/core/bytes/bytes.h"

namespace heron {

class FieldStream;

// What the player's account on the web hears of this game, once a day, and what it answers. For the
// main thread.
class ProgressRecord {
  public:
    // The account wants to hear of him again.
    bool IsExpired(int64_t now) const;  // ms since 1970

    struct Player {
        std::string name;      // among friends
        std::string shopName;  // as he typed it
        std::string bundleId;
        bool isKnown = false;  // at the server
        int launchCount = 0;
        std::vector<std::vector<int32_t>> lists{};  // whatever else the account is to know
    };
    Bytes BuildPayload(const Player& player, int64_t now) const;

    // The day on which it was told, a word and a number: 2025-01-31|ok|0. std::logic_error when it
    // makes no sense; then nothing has changed.
    void TakeAnswer(std::string_view answer, int64_t now);

    // Counters that the account hears of, each by its number.
    static constexpr int32_t MostCounted = 999;
    void SetCounter(int32_t number, int32_t count);

    // What the device itself knows of the account: a code, a text and maybe a record in Base64. The
    // code is -1 when it makes no sense.
    struct DeviceRecord {
        int32_t a = 0, b = 0;
        int64_t time = 0;
        int32_t c = 0, d = 0;
        std::vector<std::pair<int32_t, int32_t>> counters;
    };
    struct DeviceAnswer {
        int32_t code = -1;
        std::string text;
        std::optional<DeviceRecord> record;
    };
    static DeviceAnswer ReadDeviceAnswer(const std::vector<std::string>& items);

    Bytes Save() const;
    void Load(ByteView bytes);  // all or nothing

  private:
    struct Event {
        int32_t id = 0;
        int64_t time = 0;  // ms
    };
    struct State {
        bool flag = false;
        int64_t stamp = 0;  // ms; the start of the day on which it was told last
        int32_t counter = -1;
        std::vector<Event> events;

        void Fields(FieldStream& fields);
    };
    static void EventFields(FieldStream& fields, std::vector<Event>& events);

    State state;
    std::vector<std::pair<int32_t, int32_t>> counters;  // by number
    std::string word;                                   // of the last answer
};

}  // namespace heron
