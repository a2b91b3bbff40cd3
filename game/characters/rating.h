#pragma once

#include "framework/core/maths/random_source.h"
#include "game/characters/map/map_grid.h"

namespace heron {

// How famous the shop is, and how many guests that draws.
class Rating {
  public:
    Rating(RecordTables& allRecords, MapGrid& shopMap, StateWords& stateWords,
           GameCalendar& gameCalendar, RandomSource& randomSource);

    int32_t ComputeRating() const;  // 0 and up
    void Update();                  // what everybody sees of it

    // Won contests and campaigns draw a crowd, which comes until the shop closes.
    void AddCrowd(int32_t size) { words.Add(StateWord::Crowd, size); }
    void EndCrowd() { words[StateWord::Crowd] = 0; }

    // How many guests want to eat here at a time, as long as no crowd comes.
    int32_t UsualGuests() const { return ComputeRating() / RatingPerGuest; }

    // How many want to at this time of the day, and how many want to use an amusement. Fractions
    // are rounded by chance.
    int32_t DetourCapacity();
    int32_t SecondTargetCapacity();

  private:
    static constexpr int32_t RatingPerGuest = 6;

    int32_t LoyaltyTerm() const;
    int32_t QualityTerm(const FurnitureType& type, const std::vector<Facility*>& pieces) const;

    RecordTables& records;
    MapGrid& map;
    StateWords& words;
    GameCalendar& calendar;
    RandomSource& random;
};

}  // namespace heron
