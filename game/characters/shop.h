#pragma once

#include "framework/core/maths/random_source.h"
#include "game/data/accounts.h"
#include "game/data/dishes.h"
#include "game/data/game_calendar.h"
#include "game/data/game_tables.h"

namespace heron {

class MapGrid;
class People;
class Rating;
class RecordKeeper;

// The parts of the shop that people have to do with, handed to whatever they do.
struct Shop {
    StateWords& words;
    EventLog& events;
    Notices& notices;
    GameCalendar& calendar;
    Accounts& accounts;
    RecordTables& records;
    RecordKeeper& keeper;
    Dishes& dishes;
    MapGrid& map;
    Rating& rating;
    RandomSource& random;
    People& people;
};

}  // namespace heron
