#pragma once

#include "game/characters/map/map_grid.h"
#include "tests/game/data/test_shop.h"

inline heron::StartMap SourceMap() {
    return heron::StartMap::Parse(ReadSourceTable("map"), *SourceTables());
}

// A new game on the map of the game's own tables.
struct TestMap : TestShop {
    heron::MapGrid map{records, dishes, words, events, notices, calendar, random};

    TestMap() { map.Begin(SourceMap()); }
};
