#include "tests/fuzz/saved_game_readers.h"

#include "game/simulation/moved_games.h"
#include "tests/fuzz/expect.h"
#include "tests/game/characters/map/test_map.h"
#include "tests/game/simulation/managed_world.h"

namespace heron {

namespace {

World& SomeWorld() {
    static World world(SourceTables(), SourceMap());
    return world;
}

// A game that the World takes can be played and saved. Who cannot go on in it leaves the shop; that
// is no fault.
void GoOnWith(const DataTable& saved) {
    World& world = SomeWorld();
    world.random.SetSeed(1);
    world.index = SaveIndex();
    world.people.surviveError = [](const std::string&, const std::exception&) {};
    world.Unpack(saved);
    try {
        const DataTable again = world.Pack();
        world.Unpack(again);
        Expect(world.Pack() == again, "saved games read back");
        for (int tick = 0; tick < 100; tick++) {
            world.Tick();
        }
        world.Check(world.Pack());
    } catch (const std::exception& error) {
        Expect(false, error.what());
    }
}

// Games of a day, a season and half a year.
const DataTable& GoodSave(uint8_t number) {
    static const std::vector<DataTable> saves = [] {
        std::vector<DataTable> played;
        ManagedWorld world;
        for (const int ticks : {300, 2500, 9000}) {
            world.Play(ticks);
            played.push_back(world.Pack());
        }
        return played;
    }();
    return saves[number % saves.size()];
}

}  // namespace

void ReadSavedGame(ByteView data) {
    GoOnWith(ReadSavedTable(data));
}

void ReadMovedGames(ByteView data) {
    MovedGames(data, SomeWorld());
}

// One section of a good game is something else.
void ReadSavedSection(ByteView data) {
    if (data.size() > 2) {
        DataTable saved = GoodSave(data[0]);
        saved.blobs[data[1] % saved.blobs.size()] = Bytes(data.begin() + 2, data.end());
        GoOnWith(saved);
    }
}

// Changes a good game here and there: eight bytes tell where, how and what.
void ReadChangedGame(ByteView data) {
    if (data.empty()) {
        return;
    }
    DataTable saved = GoodSave(data[0]);
    for (data = data.subspan(1); data.size() >= 8; data = data.subspan(8)) {
        const size_t target = data[0] % (saved.blobs.size() + 3);
        const size_t place = data[1] * 256u + data[2];
        const int32_t value = data[4] << 24 | data[5] << 16 | data[6] << 8 | data[7];
        if (target == saved.blobs.size()) {
            saved.ints[place % saved.ints.size()] = value;
        } else if (target == saved.blobs.size() + 1) {
            saved.longs[place % saved.longs.size()] =
                data[3] % 2 == 0 ? value : value * int64_t{value};
        } else if (target == saved.blobs.size() + 2) {
            std::vector<int32_t>& events = saved.children[0].ints;
            events[place % events.size()] = value;
        } else if (Bytes& bytes = *saved.blobs[target]; !bytes.empty()) {
            const size_t offset = place % bytes.size();
            const size_t length = std::min<size_t>(data[3] % 2 == 0 ? 1 : 4, bytes.size() - offset);
            std::copy_n(data.begin() + 8 - length, length, bytes.begin() + offset);
        }
    }
    GoOnWith(saved);
}

}  // namespace heron
