#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>

#include "framework/core/bytes/bytes.h"

namespace heron {

// The system's tables of clocks around the world.

// How far a zone's clocks are ahead of UTC at a moment (seconds since 1970), in seconds. A rule is
// a name too. None for any other that is no zone.
std::optional<int32_t> FindZoneOffset(const std::string& name, int64_t moment);

// The same from the bytes of a zone's file. Throws std::invalid_argument when they are damaged.
int32_t ReadZoneOffset(ByteView file, int64_t moment);

// The same from a rule such as "CET-1CEST,M3.5.0,M10.5.0/3": what holds after a file's last change.
// Throws std::invalid_argument when it is none.
int32_t ReadRuleOffset(std::string_view rule, int64_t moment);

}  // namespace heron
