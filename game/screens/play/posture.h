#pragma once

#include "game/characters/agent.h"

namespace heron {

// A pose and its frame, as DrawCharacter takes them.
struct Posture {
    int pose = 0;
    int frame = 0;

    bool operator==(const Posture&) const = default;
};

// What somebody looks like while he does what he does: walks, sits, eats, cooks, pays, sings.
Posture PostureOf(const Agent& person, const RecordTables& records);

}  // namespace heron
