#include <algorithm>
#include <optional>

#include "framework/core/values/keyed_table.h"
#include "game/characters/map/map_grid.h"
#include "game/characters/rating.h"
#include "game/data/campaign_record.h"
#include "game/data/contest_record.h"
#include "game/data/furniture_type.h"
#include "game/data/script_forms.h"
#include "game/simulation/scripts.h"

namespace heron {

namespace {

// A condition {1 to turn it round, kind, arguments..., lowest, highest}, with what it may ask.
struct Question {
    const std::vector<int32_t>& words;
    const Shop& shop;
    const Employees& employees;

    int32_t Argument() const { return words.at(2); }
    template <class Record>
    RecordId<Record> Id() const {
        return RecordId<Record>::Of(Argument());
    }
    const RecordTables& AllRecords() const { return shop.records; }
};

// The value that lies between the bounds; none when the condition does not hold whatever they are.
using Value = std::optional<int64_t>;

Value HoldsIf(bool condition) {
    return condition ? Value(0) : std::nullopt;
}

Value Never(const Question&) {
    return std::nullopt;
}
Value Money(const Question& question) {
    return question.shop.accounts.Money();
}
Value HasFeature(const Question& question) {
    return HoldsIf(question.shop.events.HasFeature(question.Argument()));
}

template <StateWord Word, int32_t First = 0>
Value WordValue(const Question& question) {
    return question.shop.words[Word] + First;
}

Value Hour(const Question& question) {
    return question.shop.calendar.GetClockTime() / 3600 + 1;
}
Value Minute(const Question& question) {
    return question.shop.calendar.GetClockTime() % 3600 / 60;
}
Value Season(const Question& question) {
    return question.shop.calendar.GetSeason();
}

Value PersonIsHere(const Question& question) {
    return HoldsIf(question.AllRecords().characters[question.Id<CharacterRecord>()].state ==
                   CharacterRecord::Here);
}
Value Visits(const Question& question) {
    return question.AllRecords().characters[question.Id<CharacterRecord>()].visits;
}
Value AllVisits(const Question& question) {
    int64_t sum = 0;
    for (const CharacterRecord& record : question.AllRecords().characters) {
        const bool isGuest =
            record.state == CharacterRecord::Here && record.HasFlag(CharacterRecord::Guest);
        sum += isGuest ? record.visits : 0;
    }
    return sum;
}
Value StaffLevel(const Question& question) {
    int32_t highest = 1;
    for (const CharacterId character : question.employees.List()) {
        highest = std::max(highest, question.AllRecords().characters[character].level + 1);
    }
    return highest;
}

// With bounds it is about how many there are, else only whether it can be built.
Value Furniture(const Question& question) {
    const FurnitureType& type = question.AllRecords().Furniture(question.Argument());
    if (question.words.size() < 4) {
        return HoldsIf(type.state == FurnitureType::Unlocked);
    }
    const size_t placed = question.shop.map.FacilitiesOfKind(type.id).size();
    const int32_t spare = type.HasFlag(FurnitureType::Counted) ? type.spareCount : 0;
    return spare + static_cast<int64_t>(placed);
}
Value BestQuality(const Question& question) {
    int32_t best = 0;
    for (const std::shared_ptr<Facility>& piece : question.shop.map.PlacedObjects()) {
        best = std::max(best, piece->Stat(FurnitureType::Quality));
    }
    return best / 100;
}

Value ShopLevel(const Question& question) {
    return GameTables::ShopLevelOf(question.shop.words[StateWord::RatingShown]);
}
Value ShopRating(const Question& question) {
    return question.shop.rating.ComputeRating();
}

Value CampaignRests(const Question& question) {
    return HoldsIf(question.AllRecords().campaigns[question.Id<CampaignRecord>()].state ==
                   CampaignRecord::Resting);
}
Value CampaignRuns(const Question& question) {
    return question.AllRecords().campaigns[question.Id<CampaignRecord>()].runs;
}
Value AllCampaignRuns(const Question& question) {
    int64_t sum = 0;
    for (const CampaignRecord& campaign : question.AllRecords().campaigns) {
        sum += campaign.runs;
    }
    return sum;
}
Value ContestIsWon(const Question& question) {
    return HoldsIf(question.AllRecords().contests[question.Id<ContestRecord>()].state ==
                   ContestRecord::Won);
}
Value DishCount(const Question& question) {
    return static_cast<int64_t>(question.shop.dishes.All().size());
}

struct Test {
    Value (*value)(const Question& question);
    size_t bounds = 2;  // where they begin
};

constexpr auto Tests = KeyedTable<Condition::Kind, Test, Condition::Count>({
    {Condition::Never, {Never}},
    {Condition::Money, {Money}},
    {Condition::HasFeature, {HasFeature, 3}},
    {Condition::Year, {WordValue<StateWord::Year, 1>}},
    {Condition::Month, {WordValue<StateWord::Month, 1>}},
    {Condition::Week, {WordValue<StateWord::Week, 1>}},
    {Condition::Hour, {Hour}},
    {Condition::Minute, {Minute}},
    {Condition::PersonIsHere, {PersonIsHere, 3}},
    {Condition::Visits, {Visits, 3}},
    {Condition::Plots, {WordValue<StateWord::Plots>}},
    {Condition::Furniture, {Furniture, 3}},
    {Condition::ShopLevel, {ShopLevel}},
    {Condition::Season, {Season}},
    {Condition::CampaignRests, {CampaignRests, 3}},
    {Condition::ShopRating, {ShopRating}},
    {Condition::AllVisits, {AllVisits}},
    {Condition::CampaignRuns, {CampaignRuns, 3}},
    {Condition::StaffLevel, {StaffLevel}},
    {Condition::ContestIsWon, {ContestIsWon, 3}},
    {Condition::BestQuality, {BestQuality}},
    {Condition::DishCount, {DishCount}},
    {Condition::AllCampaignRuns, {AllCampaignRuns}},
});

}  // namespace

bool Scripts::CheckConditions(const Script& conditions) const {
    return std::ranges::all_of(conditions, [this](const std::vector<int32_t>& condition) {
        return CheckCondition(condition);
    });
}

bool Scripts::CheckCondition(const std::vector<int32_t>& condition) const {
    const ScriptForm* form = condition.size() < 2 ? nullptr : FormOfCondition(condition[1]);
    if (form == nullptr) {
        return false;
    }
    const Test& test = Tests[condition[1]];
    const bool hasArgument = test.bounds == 3;
    if (hasArgument && (condition.size() < 3 ||
                        (form->first && !shop.records.HasRow(*form->first, condition[2])))) {
        return false;
    }
    const Value value = test.value({condition, shop, employees});
    const auto bound = [&](size_t number, int64_t otherwise) {
        const size_t place = test.bounds + number;
        return place < condition.size() ? condition[place] : otherwise;
    };
    const bool holds = value && *value >= bound(0, *value) && *value <= bound(1, *value);
    return holds != (condition[0] == 1);
}

}  // namespace heron
