#pragma once

#include <functional>
#include <memory>
#include <vector>

#include "game/data/campaign_record.h"
#include "game/data/character_record.h"
#include "game/data/event_log.h"
#include "game/data/furniture_type.h"
#include "game/data/game_calendar.h"
#include "game/data/growth_record.h"
#include "game/data/record_tables.h"
#include "game/data/save_index.h"
#include "game/data/saved_section.h"
#include "game/data/small_records.h"

namespace heron {

class Notices;

// Keeps the records of one game: what the player can have and has come to know, and what of it is
// saved. Everybody reads the records; whoever changes how far the player has come does it here.
class RecordKeeper {
  public:
    // Makes `gameRecords` those of a new game, as the shipped tables have them.
    RecordKeeper(RecordTables& gameRecords, std::shared_ptr<const RecordTables> shippedTables,
                 StateWords& stateWords, EventLog& eventLog, Notices& shopNotices,
                 GameCalendar& gameCalendar, SaveIndex& saveIndex);

    RecordTables& records;

    // Everything as on the first day of a new game.
    void Reset();

    // Changes what the player can have. An unlocked record is marked as new; people
    // and some things are then known to all later games too. An offered campaign gets its price.
    void SetState(CharacterRecord& record, CharacterRecord::State state);
    void SetState(FurnitureType& record, FurnitureType::State state);
    void SetState(GrowthRecord& record, GrowthRecord::State state);
    void SetState(ContainerRecord& record, ContainerRecord::State state);
    void SetState(CampaignRecord& record, CampaignRecord::State state);

    // The same, and the record's script is posted with its name.
    void Unlock(CharacterRecord& record);
    void Unlock(ItemRecord& record);
    void Unlock(ContestRecord& record);
    void Offer(CampaignRecord& record, bool announce);

    // The player has seen all that a list of these holds, or a campaign: it is new no more.
    // std::invalid_argument for a table without such a list.
    void ForgetNews(TableId table);
    void ForgetNews(CampaignId campaign);

    // All that it would bring is there already, such as the right to build a thing that an earlier
    // shop had. Nobody is asked to pay for it then.
    bool HasGiftsOf(const ItemRecord& item) const;
    bool HasGiftsOf(const CampaignRecord& campaign) const;

    int32_t CountFlaggedStock() const;  // ingredients that are known

    // An ingredient or a container may have become known since the last call.
    bool TakeFoodChange();

    // Nothing can be built over pieces of this type now. Whoever can check conditions sets the
    // hook.
    bool IsFixed(const FurnitureType& type) const;
    std::function<bool(const Script&)> checkConditions;

    bool InSeason(const GrowthRecord& ingredient) const;

    bool IsAtLevelCap(const CharacterRecord& employee) const;
    int32_t NextLevelNeed(const CharacterRecord& employee) const;  // points; -1 at the cap

    // An hour has gone by in the open shop.
    void CountHoursAway();

    // Finished games leave something to later ones. Storing adds what this game has found; a new
    // game gets all of it, a loaded one only what was learned about tastes and goods.
    void StoreDiscoveries();
    void ApplyDiscoveries();
    void ApplyLearnedMarks();

    std::vector<SavedSection> Sections();

    // How many rows the tables of the save had that was loaded last. Lists in it are as long.
    struct SavedCounts {
        size_t furniture = 0;  // the highest type + 1
        size_t items = 0;
        size_t growth = 0;
    };
    const SavedCounts& LoadedCounts() const { return savedCounts; }

  private:
    void CharacterFields(FieldStream& fields);
    void FurnitureFields(FieldStream& fields);
    void GrowthFields(FieldStream& fields);

    const std::shared_ptr<const RecordTables> shipped;
    StateWords& state;
    EventLog& log;
    Notices& notices;
    GameCalendar& calendar;
    SaveIndex& index;
    bool foodChanged = false;
    SavedCounts savedCounts;
};

}  // namespace heron
