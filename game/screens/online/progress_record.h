#pragma once

#include <cstdint>
#include <string>
#include <string_view>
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
    };
    Bytes BuildPayload(const Player& player, int64_t now) const;

    // The day on which it was told, a word and a number: 2025-01-31|ok|0. std::logic_error when it
    // makes no sense; then nothing has changed.
    void TakeAnswer(std::string_view answer, int64_t now);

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
    std::string word;  // of the last answer
};

}  // namespace heron
