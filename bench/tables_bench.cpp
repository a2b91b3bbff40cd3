#include <functional>
#include <map>

#include "bench/bench.h"
#include "framework/core/bytes/whole_file.h"
#include "game/data/dishes.h"
#include "game/data/notices.h"
#include "game/data/record_keeper.h"
#include "game/simulation/game_files.h"
#include "game/simulation/world.h"
#include "tests/folders.h"
#include "tests/game/data/source_tables.h"

// Reading all tables of the game, and beginning a new game with them.

using namespace heron;

namespace {

const bench::Measurement tables("tables", [] {
    std::map<std::string, std::vector<std::string>, std::less<>> lines;
    const auto source = [&](std::string_view name) {
        const auto found = lines.find(name);
        return found != lines.end() ? found->second
                                    : lines.emplace(name, ReadSourceTable(name)).first->second;
    };
    bench::Print("read", bench::Time([&] { RecordTables::Load(source); }) / 1e6, "ms");

    // As the program does at its start.
    const auto load = [] {
        const GameFiles files = GameFiles::LoadFrom([](const std::string& archive) {
            return WholeFile::Read(BUILD_DIR "/data/" + archive);
        });
        const World world(files.tables, files.map);
    };
    bench::Print("archives and World", bench::Time(load) / 1e6, "ms");

    StateWords words;
    SaveIndex index;
    EventLog events(words);
    Notices notices(index);
    GameCalendar calendar(words, events, index);
    RecordTables records;
    RecordKeeper keeper(records, SourceTables(), words, events, notices, calendar, index);
    Dishes dishes(keeper, words, notices);
    const double reset = bench::Time([&] {
        keeper.Reset();
        dishes.Reset();
    });
    bench::Print("new game", reset / 1e6, "ms");
});

}  // namespace
