/*
 * Works out the shop's rating from stored points, loyal guests and furniture, and from it how many
 * people want to come. Update stores the result as RatingShown, while DetourCapacity computes it
 * afresh and so does not depend on Update. Both capacity methods round by a random draw, so
 * repeated calls may differ. SecondTargetCapacity leaves the rating aside and goes by finished
 * furniture for guests.
 */
#include "game/characters/rating.h"

#include <algorithm>

#include "game/characters/half_above.h"
#include "game/data/character_record.h"
#include "game/data/furniture_type.h"

namespace heron {

Rating::Rating(RecordTables& allRecords, MapGrid& shopMap, StateWords& stateWords,
               GameCalendar& gameCalendar, RandomSource& randomSource)
    : records(allRecords),
      map(shopMap),
      words(stateWords),
      calendar(gameCalendar),
      random(randomSource) {}

// Loyal guests talk about the shop. Each level that they pass counts less than the one before.
int32_t Rating::LoyaltyTerm() const {
    int32_t levels = 0;
    for (const CharacterRecord& record : records.characters) {
        if (!record.HasFlag(CharacterRecord::Guest) || record.IsLocked()) {
            continue;
        }
        // The first level takes 4 points, the next 14, then 24, and the comparison is strict: a
        // loyalty of 20 passes two levels with 2 left over.
        int32_t step = 4;
        for (int32_t loyalty = record.loyalty; loyalty > step; step += 10) {
            loyalty -= step;
            levels++;
        }
    }
    // Without this, no levels at all would still earn 6 points, as steps starts at 1.
    if (levels == 0) {
        return 0;
    }
    constexpr int32_t PointsPerStep = 6;
    int32_t rest = levels * 100;
    int32_t steps = 1;  // the first costs nothing
    int32_t cost = 70;
    for (; rest >= cost; cost += 70) {
        rest -= cost;
        steps++;
    }
    // The step that could not be paid counts by its share. Two levels give 200, of which 70 is
    // paid and 130 of the next 140 is left: 12 + 92 * 6 / 100 = 17.
    return steps * PointsPerStep + rest * 100 / cost * PointsPerStep / 100;
}

int32_t Rating::QualityTerm(const FurnitureType& type, const std::vector<Facility*>& pieces) const {
    const bool isOpen = std::ranges::any_of(pieces, &Facility::IsFinished);
    if (!type.HasFlag(FurnitureType::ForGuests) || !isOpen) {
        return 0;
    }
    // Rank 2 takes the quality as it is, each rank above adds 25 percent. One finished piece is
    // enough, more do not raise this term.
    const int32_t term = (type.rank * 25 + 50) * type.StatTotal(FurnitureType::Quality) / 100;
    return HalfAbove(HalfAbove(HalfAbove(term, 5), 20), 40);
}

int32_t Rating::ComputeRating() const {
    constexpr int32_t Start = 20;
    int32_t rating = words[StateWord::RatingBase] + LoyaltyTerm() + Start;
    for (const std::optional<FurnitureType>& type : records.furniture) {
        if (!type || (type->appeal == 0 && !type->HasFlag(FurnitureType::ForGuests))) {
            continue;
        }
        const std::vector<Facility*> pieces = map.FacilitiesOfKind(type->id);
        int32_t appeal = type->appeal;
        // Each further piece adds half of the one before: an appeal of 10 gives 10, 5, 2 and 1,
        // and a fifth piece nothing.
        for (size_t i = 0; i < pieces.size() && appeal > 0; i++) {
            rating += appeal;
            appeal /= 2;
        }
        rating += QualityTerm(*type, pieces);
    }
    return std::max(0, rating);
}

void Rating::Update() {
    words[StateWord::RatingShown] = ComputeRating();
}

int32_t Rating::DetourCapacity() {
    const int32_t rating = ComputeRating();
    // A rating of 20 gives 3 guests, and a fourth in 2 of 6 cases.
    int32_t capacity = rating / RatingPerGuest +
                       (random.NextInt(RatingPerGuest) < rating % RatingPerGuest ? 1 : 0);
    const int32_t crowd = std::min(words[StateWord::Crowd], 1000);
    if (crowd > 0) {
        // Needs 64 bits, as the crowd's factor reaches 10120. The cut to a million comes before
        // the cast back to 32 bits.
        const int64_t drawn = int64_t{capacity} * (10 * crowd + 120) / 100;
        capacity =
            HalfAbove(static_cast<int32_t>(std::min<int64_t>(drawn, 1000000)), 10) + crowd + 2;
    }
    const int32_t hour = calendar.GetClockTime() / 3600;
    if (InWrappedRange(hour, 22, 8)) {
        return capacity * 80 / 100;
    }
    return hour >= 14 && hour < 20 ? capacity * 105 / 100 + 2 : capacity;
}

int32_t Rating::SecondTargetCapacity() {
    int32_t percent = 100;
    for (const std::optional<FurnitureType>& type : records.furniture) {
        if (!type || !type->HasFlag(FurnitureType::ForGuests)) {
            continue;
        }
        const std::vector<Facility*> pieces = map.FacilitiesOfKind(type->id);
        const auto count =
            static_cast<int32_t>(std::ranges::count_if(pieces, &Facility::IsFinished));
        if (count > 0) {
            // The first finished piece adds 50, the second and third 20 each, later ones 10 each:
            // five make 110.
            percent += 50 + 20 * std::min(count - 1, 2) + 10 * std::max(count - 3, 0);
            percent += PercentOfSteps(type->StatTotal(FurnitureType::Quality),
                                      [](int32_t step) { return 20 + 10 * step; });
        }
    }
    const int32_t hour = calendar.GetClockTime() / 3600;
    if (InWrappedRange(hour, 22, 10)) {
        percent /= 2;
    }
    // 250 percent means 2, or 3 in half the cases. The minimum of 2 also holds at night and
    // without any amusement.
    return std::max(2, percent / 100 + (random.NextInt(100) < percent % 100 ? 1 : 0));
}

}  // namespace heron
