#pragma once

#include "game/data/notices.h"
#include "game/simulation/world.h"
#include "tests/game/data/source_tables.h"

// A new shop on the game's own tables and map, before its first tick.
struct TestWorld : heron::World {
    explicit TestWorld(int64_t seed = 1)
        : World(SourceTables(), heron::StartMap::Parse(ReadSourceTable("map"), *SourceTables())) {
        random.SetSeed(seed);
        NewGame(0, "Grey Heron");
    }

    // Ticks until something is so; -1 when it does not happen.
    template <class Test>
    int TickUntil(Test test, int most = 20000) {
        for (int ticks = 0; ticks <= most; ticks++) {
            if (test()) {
                return ticks;
            }
            Tick();
        }
        return -1;
    }
    int TickToPhase(heron::BusinessPhase phase) {
        return TickUntil([&] { return words[heron::StateWord::Phase] == phase; });
    }

    // Nobody walks along the street any more.
    void KeepStreetEmpty() {
        for (heron::CharacterRecord& record : records.characters) {
            if (record.HasFlag(heron::CharacterRecord::Guest)) {
                record.state = heron::CharacterRecord::Unseen;
            }
            record.checkTime = 0;
        }
    }

    // Runs a command as a script would.
    bool Run(const std::vector<int32_t>& command, const std::vector<int32_t>& parameters = {}) {
        return scripts.RunCommand(command, {0, -1, "Hana", parameters});
    }

    // The window that was asked for last.
    std::optional<heron::MenuMode> AskedFor() const {
        return notices.Requests().empty() ? std::nullopt
                                          : std::optional(notices.Requests().back().mode);
    }

    heron::TimeStep StepTo(int32_t month, int32_t clockTime) {
        const heron::TimeStep::Date date{words[heron::StateWord::Year], month, clockTime / 21600,
                                         clockTime % 21600 * 4};
        const heron::TimeStep::Date before{date.year, date.month, date.week, date.ticks - 4};
        return {before, date, 4};
    }
};
