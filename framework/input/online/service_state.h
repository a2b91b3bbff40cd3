#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace heron {

class FieldStream;

// Who the player is at the game's server, and what his client remembers from run to run.
struct ServiceState {
    std::string userCode;    // the key to his data there; secret
    std::string userNumber;  // by which others find him
    int serverChoice = -1;
    int launchCount = 0;
    int64_t reserved = 0;
    int flags = 0;  // the upper half is stored with the player's own data

    static constexpr int StoredFlags = 0xFFFF;

    void Fields(FieldStream& fields);
};

// What the server answers to a login.
struct LoginAnswer {
    int requiredVersion = 0;  // of the game; 0 when any will do
    int64_t serverTime = 0;   // ms since 1970 UTC
    std::string userCode;
    std::string userNumber;
    int reserved = -1;
    std::optional<bool> serviceFlag;
    std::optional<std::vector<std::string>> names;

    // std::invalid_argument or std::out_of_range when a line is missing or makes no sense.
    static LoginAnswer Parse(std::string_view text);
    static int64_t ParseTime(std::string_view text);

    // 12 and 0x1F are numbers, every other name counts as 0.
    static int NumberOf(std::string_view name);
};

}  // namespace heron
