#include "game/simulation/final_score.h"

#include <algorithm>
#include <utility>

#include "game/characters/map/map_grid.h"
#include "game/data/contest_record.h"
#include "game/data/furniture_type.h"
#include "game/data/game_tables.h"
#include "game/data/record_keeper.h"
#include "game/data/shop_text.h"
#include "game/simulation/shop_title.h"

namespace heron {

namespace {

// Percent of the values. What lies in the till at the end counts so little that spending it well is
// always worth more.
constexpr std::array<int64_t, FinalScore::RowCount> Weights = {
    1, 100, 10000000, 500000, 100000, 0, 500000, 2000000, 1000000, 5000, 0};

// What the town hall leaves out.
const char* RemarkOn(int64_t cups) {
    return cups == 0   ? "They have no column for those who came in from the rain. I have."
           : cups < 12 ? "Each of our cups has had soup in it. That is what cups are for."
                       : "I have offered them one of the cups. We need the shelf for plates.";
}

// Of the shop's first morning.
const char* PromiseOf(bool wasFirst) {
    return wasFirst ? "On our first morning I promised the best shop in the harbour. I was "
                      "guessing. Don't tell anybody."
                    : "On our first morning I promised the best shop in the harbour. Their list "
                      "says no. Ask Greta, and she will shout yes.";
}

// Each is named for the number that counts. None when there is nothing.
const Facility* FindBestThing(const Shop& shop) {
    std::vector<Facility*> things = shop.map.FacilitiesWithFlag(FurnitureType::InReports);
    std::erase_if(things, [](const Facility* piece) { return piece->HeldValue() == 0; });
    const auto best = std::ranges::max_element(things, {}, [](const Facility* piece) {
        return std::pair(piece->HeldValue(), piece->Record().rank);
    });
    return best == things.end() ? nullptr : *best;
}
DishPtr FindBestDish(const Shop& shop) {
    const std::vector<DishPtr> dishes = shop.dishes.All();
    const auto best = std::ranges::max_element(dishes, {}, [](const DishPtr& dish) {
        return std::pair(dish->LevelSum(), dish->Progress());
    });
    return best == dishes.end() ? nullptr : *best;
}

}  // namespace

FinalScore FinalScore::Compute(const Shop& shop) {
    const RecordTables& records = shop.records;
    const auto isWon = [](const ContestRecord& contest) {
        return contest.state == ContestRecord::Won;
    };
    const auto isKnown = [&shop](const CampaignRecord& campaign) {
        return campaign.state != CampaignRecord::Locked || shop.keeper.HasGiftsOf(campaign);
    };
    const auto isGuest = [](const CharacterRecord& record) {
        return record.HasFlag(CharacterRecord::Guest) && record.state == CharacterRecord::Here;
    };
    const Facility* thing = FindBestThing(shop);

    FinalScore score;
    score.bestThing = thing ? thing->type : -1;
    score.bestDish = FindBestDish(shop);
    score.shopTitle = GameTables::ShopLevels.at(static_cast<size_t>(KnownShopLevel(shop))).title;
    score.values = {shop.accounts.Money(),
                    shop.accounts.Points(),
                    std::ranges::count_if(records.contests, isWon),
                    static_cast<int64_t>(shop.dishes.Own().size()),
                    std::ranges::count_if(records.campaigns, isKnown),
                    0,
                    thing ? thing->HeldValue() : 0,
                    score.bestDish ? score.bestDish->LevelSum() : 0,
                    std::ranges::count_if(records.characters, isGuest),
                    shop.accounts.GuestsEntered(),
                    0};
    for (size_t row = 0; row < Total; row++) {
        if (row == Sum) {
            score.scores[Sum] = score.scores[Total];
            continue;
        }
        score.scores[row] = Weights[row] * score.values[row] / 100;
        score.scores[Total] += score.scores[row];
    }
    return score;
}

bool FinalScore::Keep(Shop& shop, SaveIndex& index) const {
    index.OfferBest(SaveIndex::Score, scores[Total], shop.words.shopName);
    shop.keeper.StoreDiscoveries();
    // It may have been kept before, by a player who quit while it was told.
    return index.BestValue(SaveIndex::Score) == scores[Total] &&
           index.BestShop(SaveIndex::Score) == shop.words.shopName;
}

void FinalScore::Announce(EventLog& events, const SaveIndex& index, bool isRecord) const {
    const std::string total = GroupedNumber(scores[Total]);
    if (isRecord) {
        events.PostEvent(GameEvent::BestScore, total);
    } else {
        events.PostEvent(GameEvent::NoBestScore,
                         JoinValues({total, index.BestShop(SaveIndex::Score),
                                     GroupedNumber(index.BestValue(SaveIndex::Score))}));
    }
    events.PostEvent(GameEvent::LessonsKept, JoinValues({std::to_string(values[ContestsWon]),
                                                         shopTitle, RemarkOn(values[ContestsWon]),
                                                         PromiseOf(events.HasFeature(WasFirst))}));
    events.PostFirst(GameEvent::GameGoesOn);
}

}  // namespace heron
