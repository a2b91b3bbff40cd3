#pragma once

#include <cstdint>
#include <functional>
#include <optional>
#include <string>
#include <vector>

namespace heron {

class FieldStream;

// Something that has come up at the server, and whether the player has seen it.
struct ContentRecord {
    std::string name{};
    std::string file{};  // by which the server knows it
    int32_t doneCount = 0;
    int32_t number = 0;  // its kind; only kind 0 is ever done
    bool enabled = false;
    int64_t stamp = 0;

    void MarkDone();
    bool IsDone() const { return number == 0 && doneCount == 1; }

    // Whether it is there for him. `isThere` is asked once, until `isReady` is cleared.
    bool IsReady(const std::function<bool(const std::string& file)>& isThere);
    std::optional<bool> isReady{};  // not stored

    bool operator==(const ContentRecord& other) const {
        return name == other.name && file == other.file;
    }
    void Fields(FieldStream& fields);
};

// What the player's data hold of that.
struct ContentLists {
    std::vector<ContentRecord> primary, secondary;

    // Reads older versions, too; what a short one lacks stays as it is.
    void Fields(FieldStream& fields);

    // Whether older data had something new, as a preference; -1 while nobody knows.
    static int ReadPreferenceFlag();
    static void WritePreferenceFlag(int value);
};

}  // namespace heron
