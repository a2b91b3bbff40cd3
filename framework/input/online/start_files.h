#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "framework/core/bytes/bytes.h"

namespace heron {

// What the game asks of its server before anybody has logged in: plain files below its address, as
// FrameworkConfig::serviceBaseUrl has it. For jobs; all of it throws RequestFailed, also when no
// server is named.
class StartFiles {
  public:
    // The newest version of the game, as a number like 225.
    static int32_t FetchNewestVersion();

    // The best score and the most money that the server knows of; 0 for none.
    static std::pair<int64_t, int64_t> FetchServerTimes();

    // The parts of a package of resources.
    static std::vector<Bytes> FetchPackage(std::string_view name);

    // The second field of such a text: `version,225`.
    static int32_t ReadVersion(std::string_view text);
    static std::pair<int64_t, int64_t> ReadTimes(std::string_view text);  // `times,a;b`
};

}  // namespace heron
