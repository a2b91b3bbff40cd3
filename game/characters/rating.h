#pragma once

#include "framework/core/maths/random_source.h"
#include "game/characters/map/map_grid.h"

namespace heron {

// The shop's name in town, and how many guests that draws.
class Rating {
  public:
    Rating(RecordTables& allRecords, MapGrid& shopMap, StateWords& stateWords,
           GameCalendar& gameCalendar, RandomSource& randomSource);

    int32_t ComputeRating() const;  // 0 and up
    void Update();                  // what everybody sees of it

    // Contests that the shop has won draw guests until it closes.
    void AddWins(int32_t wins) { words.Add(StateWord::SeasonWins, wins); }
    void ForgetWins() { words[StateWord::SeasonWins] = 0; }

    // How many guests want to eat here at this time of the day, and how many want to use an
    // amusement. Fractions are rounded by chance.
    int32_t DetourCapacity();
    int32_t SecondTargetCapacity();

  private:
    int32_t LoyaltyTerm() const;
    int32_t QualityTerm(const FurnitureType& type, const std::vector<Facility*>& pieces) const;

    RecordTables& records;
    MapGrid& map;
    StateWords& words;
    GameCalendar& calendar;
    RandomSource& random;
};

}  // namespace heron
