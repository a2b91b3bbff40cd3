#pragma once

#include <array>
#include <functional>
#include <memory>
#include <vector>

#include "game/data/event_log.h"
#include "game/data/game_calendar.h"
#include "game/data/notices.h"
#include "game/data/record_tables.h"
#include "game/data/save_index.h"
#include "game/data/saved_section.h"
#include "game/data/time_step.h"

namespace heron {

// The records of one game, with how far the player has come in each.
class Records : public RecordTables {
  public:
    Records(std::shared_ptr<const RecordTables> tables, StateWords& words, EventLog& log,
            Notices& shopNotices, GameCalendar& gameCalendar, SaveIndex& saveIndex);

    void Reset();  // everything as on the first day

    // Types that must be there throw std::out_of_range when they are not.
    FurnitureType& Furniture(int32_t type);
    const FurnitureType& Furniture(int32_t type) const;

    // Changes what the player can have. 1 makes a record known, marks it new and remembers in the
    // save index what all games have found.
    void SetState(CharacterRecord& record, int32_t state);
    void SetState(FurnitureType& record, int32_t state);
    void SetState(GrowthRecord& record, int32_t state);
    void SetState(CampaignRecord& record, int32_t state);  // an offer gets its price

    // SetState (1), and the record's script is posted.
    void Unlock(CharacterRecord& record);
    void Unlock(ItemRecord& record);
    void Unlock(ContestRecord& record);
    void Offer(CampaignRecord& record, bool announce);

    // A piece of this type cannot be built over now. Whoever can check conditions sets the hook.
    bool IsFixed(const FurnitureType& type) const;
    std::function<bool(const Script&)> checkConditions;

    int32_t LevelNeed(const CharacterRecord& employee) const;  // points; -1 at the level cap
    bool InSeason(const GrowthRecord& ingredient) const;

    // An ingredient or a container has become known: Dishes looks for new dishes.
    bool TakeNewIngredients();

    // Hours since the last visit grow while the shop is open.
    void CountHoursAway();

    // What finished games found. Storing gathers it from this game.
    void StoreDiscoveries();
    void ApplyDiscoveries();

    std::vector<SavedSection> Sections();

    // While a save is read: how many rows its tables had. Lists in it are as long.
    struct SavedCounts {
        size_t furniture = 0;  // the highest type + 1
        size_t items = 0;
        size_t growth = 0;
    };
    const SavedCounts& LoadedCounts() const { return saved; }

  private:
    std::shared_ptr<const RecordTables> shipped;
    StateWords& stateWords;
    EventLog& eventLog;
    Notices& notices;
    GameCalendar& calendar;
    SaveIndex& index;
    bool newIngredients = false;
    SavedCounts saved;
};

}  // namespace heron
