/*
 * Decides when records become open, offered or new, and carries finds from one game to the next by
 * way of the save index. Reset restores the shipped tables and opens what is there from the start;
 * Unlock and Offer change the state and then post the record's script. StoreDiscoveries merges the
 * present game into the index, and ApplyDiscoveries brings part of that back into the records. The
 * tables are shared by reference, so each change is seen at once by whoever else holds them.
 */
#include "game/data/record_keeper.h"

#include <algorithm>
#include <array>
#include <stdexcept>
#include <utility>

#include "game/data/campaign_record.h"
#include "game/data/character_record.h"
#include "game/data/contest_record.h"
#include "game/data/discoveries.h"
#include "game/data/furniture_type.h"
#include "game/data/game_tables.h"
#include "game/data/growth_record.h"
#include "game/data/item_record.h"
#include "game/data/notices.h"
#include "game/data/script_forms.h"
#include "game/data/shop_text.h"
#include "game/data/small_records.h"

namespace heron {

namespace {

// Furniture that later games have from the start, once it was found.
constexpr std::array<std::pair<int32_t, IndexWord>, 3> Finds{
    {{FurnitureType::Fountain, IndexWord::FountainFound},
     {FurnitureType::SingingStage, IndexWord::SingingStageFound},
     {FurnitureType::StoneHeron, IndexWord::StoneHeronFound}}};

// Campaigns cost more the more of their kind have been offered.
int32_t OfferPrice(const CampaignRecord& record, int32_t others) {
    // Each full four add a surcharge. By rule 0, with money, nine others add 9 * 12000 + 2 * 6000
    // = 120000.
    const int32_t fours = others / 4;
    int32_t price = record.CostsMoney() ? record.startMoney : record.startPoints;
    switch (record.priceRule) {
        case 0:
            price += record.CostsMoney() ? others * 12000 + fours * 6000 : (others + fours) * 5;
            break;
        case 1:
            price += others * 7000 + fours * 4000;
            break;
        case 2:
            price += fours * 5 + others * 30;
            break;
        case 3:
            price += fours * 5 + others * 20;
            break;
        case 4:
            price += others * 7 + fours * 5;
            // What goes beyond 80 counts half, so 120 becomes 100; 999 is the most before
            // rounding.
            price = std::min(price > 80 ? (price - 80) / 2 + 80 : price, 999);
            break;
        default:
            // A rule not listed here keeps the start price, without rounding.
            return price;
    }
    const int32_t unit = record.CostsMoney() ? 100 : 5;
    // Rounds down, to hundreds of money or to fives of points: 71 points become 70.
    return price / unit * unit;
}

// These commands would change nothing of what the player can have or do.
bool HasAll(const RecordTables& records, const Script& gifts) {
    // An empty script gives true, as there is nothing left to get from it.
    return std::ranges::all_of(gifts, [&](const std::vector<int32_t>& gift) {
        switch (gift[0]) {
            case Command::GiveIngredient:
                return records.growth[IngredientId::Of(gift[1])].state != GrowthRecord::Locked;
            case Command::GiveContainer:
                return records.containers[ContainerId::Of(gift[1])].state !=
                       ContainerRecord::Locked;
            case Command::GiveFurniture: {
                const FurnitureType& type = records.Furniture(gift[1]);
                // Of counted furniture one can have more, so a gift of it still changes something
                // even when the type is open.
                return type.state != FurnitureType::Locked && !type.HasFlag(FurnitureType::Counted);
            }
            default:
                // Commands that are no gifts do not matter here. A gift of a kind without a case
                // above counts as not yet had.
                return !Command::IsGift(gift[0]);
        }
    });
}

}  // namespace

// Overwrites the given records at once. All but the shipped tables are kept as references, so they
// must outlive the keeper.
RecordKeeper::RecordKeeper(RecordTables& gameRecords,
                           std::shared_ptr<const RecordTables> shippedTables,
                           StateWords& stateWords, EventLog& eventLog, Notices& shopNotices,
                           GameCalendar& gameCalendar, SaveIndex& saveIndex)
    : records(gameRecords),
      shipped(std::move(shippedTables)),
      state(stateWords),
      log(eventLog),
      notices(shopNotices),
      calendar(gameCalendar),
      index(saveIndex) {
    // Comes last because opening records uses the members set above, the index among them.
    Reset();
}

void RecordKeeper::Reset() {
    // Copies the content into the same object, so references to the tables as a whole stay good.
    // The shipped tables remain untouched for the next Reset.
    records = *shipped;
    for (CharacterRecord& record : records.characters) {
        record.Reset();
    }
    for (CampaignRecord& record : records.campaigns) {
        record.Reset();
    }
    for (std::optional<FurnitureType>& type : records.furniture) {
        if (type) {
            type->Reset(records.items.size());
        }
    }
    for (GrowthRecord& record : records.growth) {
        record.Reset(records.items.size());
    }
    const auto reset = [](auto& list) {
        for (auto& record : list) {
            record.Reset();
        }
    };
    reset(records.items);
    reset(records.contests);
    reset(records.containers);
    reset(records.arrangements);

    // Runs after all resets, because SetState counts records that are already open for grades and
    // prices. Each campaign is priced by those opened before it, so the order of the table
    // matters. Items are missing below, since their own Reset looks at the flag.
    const auto open = [this](auto& list, auto opened) {
        for (auto& record : list) {
            if (record.HasFlag(DataRecordBase::FromStart)) {
                SetState(record, opened);
            }
        }
    };
    open(records.characters, CharacterRecord::Here);
    open(records.campaigns, CampaignRecord::Offered);
    open(records.growth, GrowthRecord::Unlocked);
    // Opening the first ingredients has set this; a fresh game starts without a change to report.
    foodChanged = false;
}

void RecordKeeper::SetState(CharacterRecord& record, CharacterRecord::State value) {
    if (value == CharacterRecord::Here) {
        // The grade is set on arrival, not when someone who is here is set to Here again.
        if (record.state != CharacterRecord::Here && record.HasFlag(CharacterRecord::LateGrade)) {
            const auto isLateGuest = [](const CharacterRecord& other) {
                return other.state == CharacterRecord::Here &&
                       other.HasFlag(CharacterRecord::Guest) &&
                       other.HasFlag(CharacterRecord::LateGrade);
            };
            // Four late guests who are here add one point: a start grade of 2 with nine of them
            // gives 4. The newcomer does not count, because the state is assigned at the end.
            record.gradePoints =
                record.startGrade +
                static_cast<int32_t>(std::ranges::count_if(records.characters, isLateGuest)) / 4;
        }
        record.isNew = true;
        index.SetCharacterFound(record.id);
    }
    record.state = value;
}

void RecordKeeper::SetState(FurnitureType& record, FurnitureType::State value) {
    // Must read the old state before it is replaced. The mark stays until ForgetNews clears it.
    record.isNew =
        record.isNew || (value == FurnitureType::Unlocked && record.state == FurnitureType::Locked);
    record.state = value;
    for (const auto& [type, word] : Finds) {
        // The word is 0 until the first find, so the index is written once and not at each later
        // change.
        if (record.id == type && index[word] == 0) {
            index[word] = 1;
            index.Write();
        }
    }
}

void RecordKeeper::SetState(GrowthRecord& record, GrowthRecord::State value) {
    record.isNew = record.isNew ||
                   (value == DataRecordBase::Unlocked && record.state == DataRecordBase::Locked);
    record.state = value;
    // Set even if the state stays the same, so TakeFoodChange can report a change where there was
    // none.
    foodChanged = true;
}

void RecordKeeper::SetState(ContainerRecord& record, ContainerRecord::State value) {
    record.isNew = record.isNew ||
                   (value == DataRecordBase::Unlocked && record.state == DataRecordBase::Locked);
    record.state = value;
    foodChanged = true;
}

void RecordKeeper::SetState(CampaignRecord& record, CampaignRecord::State value) {
    if (value == CampaignRecord::Offered) {
        // A campaign that comes back after a run is not new again.
        record.isNew = record.isNew || (record.state == CampaignRecord::Locked && record.runs == 0);
        // Counts the open campaigns with the same price rule. As the state changes last, a locked
        // campaign leaves itself out, while one that is offered again from another state includes
        // itself.
        const auto isOpen = [&](const CampaignRecord& other) {
            return other.priceRule == record.priceRule && other.state != CampaignRecord::Locked;
        };
        record.price = OfferPrice(
            record, static_cast<int32_t>(std::ranges::count_if(records.campaigns, isOpen)));
    }
    record.state = value;
}

void RecordKeeper::Unlock(CharacterRecord& record) {
    // The state changes before the script is posted, so the script finds the character already
    // here.
    SetState(record, CharacterRecord::Here);
    log.PostScript(ScriptCode(ScriptKind::CharacterUnlock, record.id), record.name);
}

void RecordKeeper::Unlock(ItemRecord& record) {
    record.SetState(ItemRecord::Unlocked);
    log.PostScript(ScriptCode(ScriptKind::ItemUnlock, record.id), record.name);
}

void RecordKeeper::Unlock(ContestRecord& record) {
    record.SetState(ContestRecord::Unlocked);
    log.PostScript(ScriptCode(ScriptKind::ContestUnlock, record.id), record.name);
}

void RecordKeeper::Offer(CampaignRecord& record, bool announce) {
    // State and price are set even without the feature; the script and the strip of text are what
    // is left out then.
    SetState(record, CampaignRecord::Offered);
    if (!log.HasFeature(CampaignsFeature)) {
        return;
    }
    log.SetSubject(CharacterRecord::Assistant);
    log.PostScript(ScriptCode(ScriptKind::CampaignOffer, record.id), record.name);
    if (announce) {
        const char* text = record.runs == 0 ? "New campaign: {0}" : "Ready again: {0}";
        notices.ShowFloatingText(Notices::Campaign, PackText(text, {record.name}));
    }
}

void RecordKeeper::ForgetNews(TableId table) {
    const auto forget = [](auto& list) {
        for (auto& record : list) {
            record.isNew = false;
        }
    };
    switch (table) {
        case TableId::Characters:
            return forget(records.characters);
        case TableId::Items:  // what has not been for sale yet will be new then
            for (ItemRecord& item : records.items) {
                // A stock of -1 means any number, so such an item counts as for sale and loses the
                // mark.
                item.isNew = item.isNew && item.stock == 0 && item.uses == 0;
            }
            return;
        case TableId::Contests:
            return forget(records.contests);
        case TableId::Arrangements:
            return forget(records.arrangements);
        case TableId::Growth:
            return forget(records.growth);
        case TableId::Furniture:
            for (std::optional<FurnitureType>& type : records.furniture) {
                if (type) {
                    type->isNew = false;
                }
            }
            return;
        default:
            // Campaigns end up here too: their marks are cleared one by one through the other
            // ForgetNews.
            throw std::invalid_argument("no list shows what is new in this table");
    }
}

void RecordKeeper::ForgetNews(CampaignId campaign) {
    records.campaigns[campaign].isNew = false;
}

bool RecordKeeper::HasGiftsOf(const ItemRecord& item) const {
    switch (item.kind) {
        case ItemRecord::Ingredient:
            // Wraps the item's gift in a script of one command, so that the rules of HasAll hold
            // for purchases as well. Counted furniture is therefore not taken as had.
            return HasAll(records, {{Command::GiveIngredient, item.givenId}});
        case ItemRecord::Furniture:
            return HasAll(records, {{Command::GiveFurniture, item.givenId}});
        default:
            return false;
    }
}

bool RecordKeeper::HasGiftsOf(const CampaignRecord& campaign) const {
    // Both scripts must have nothing new to give. A campaign without gifts gives true.
    return HasAll(records, campaign.runCommands) && HasAll(records, campaign.endCommands);
}

int32_t RecordKeeper::CountFlaggedStock() const {
    // Goes by the state of the ingredients alone, not by a flag or an amount.
    return static_cast<int32_t>(
        std::ranges::count(records.growth, GrowthRecord::Unlocked, &GrowthRecord::state));
}

bool RecordKeeper::TakeFoodChange() {
    // Asking clears the mark, so a second caller would miss the change.
    return std::exchange(foodChanged, false);
}

bool RecordKeeper::IsFixed(const FurnitureType& type) const {
    // Without conditions the flag alone decides. With conditions but no checkConditions set, the
    // thing is not fixed.
    return type.HasFlag(FurnitureType::Fixed) &&
           (type.fixedWhile.empty() || (checkConditions && checkConditions(type.fixedWhile)));
}

bool RecordKeeper::InSeason(const GrowthRecord& ingredient) const {
    return ingredient.seasons[calendar.GetSeason()];
}

bool RecordKeeper::IsAtLevelCap(const CharacterRecord& employee) const {
    return employee.level >= state[StateWord::LevelCap];
}

int32_t RecordKeeper::NextLevelNeed(const CharacterRecord& employee) const {
    const bool known =
        employee.level >= 0 && employee.level < static_cast<int32_t>(GameTables::LevelNeeds.size());
    // -1 means that no further level can be reached, either because of the cap or because the
    // table ends. The level is checked against the table before it serves as an index.
    return known && !IsAtLevelCap(employee) ? GameTables::LevelNeeds[employee.level] : -1;
}

void RecordKeeper::CountHoursAway() {
    for (CharacterRecord& record : records.characters) {
        record.hoursAway++;
    }
}

void RecordKeeper::StoreDiscoveries() {
    Discoveries found(records);
    // Starts from what the index already holds. Below, values are raised and marks added but not
    // lowered or taken away, so a poorer game does not erase the finds of a better one.
    found.Read(index, records);
    const auto raise = [](int32_t& value, int32_t now) { value = std::max(value, now); };
    for (const std::optional<FurnitureType>& type : records.furniture) {
        if (type) {
            raise(found.furniture[type->id], type->state);
            OrMarks(found.thingItems[type->id], type->itemUses.known);
        }
    }
    for (const CharacterRecord& record : records.characters) {
        raise(found.loyalty[record.id], record.loyalty);
    }
    for (const GrowthRecord& record : records.growth) {
        // A locked ingredient counts as level 0, because ApplyDiscoveries takes any level above
        // that as found.
        raise(found.levels[record.id], record.state == GrowthRecord::Unlocked ? record.level : 0);
        OrMarks(found.pairs[record.id], record.pairMarks);
        OrMarks(found.dishItems[record.id], record.itemUses.known);
    }
    // Puts the finds into the index first; the index itself is written after that.
    found.Write(index, records);
    index.Write();
}

void RecordKeeper::ApplyDiscoveries() {
    Discoveries found(records);
    found.Read(index, records);
    if (std::ranges::count(found.furniture, 1) > 0) {
        log.SetFeature(HadShop);
    }
    for (CharacterRecord& record : records.characters) {
        if (record.HasFlag(CharacterRecord::Guest)) {
            // A fifth of the best loyalty carries over: 23 gives 4. A higher present value stays.
            record.loyalty = std::max(record.loyalty, found.loyalty[record.id] / 5);
        }
    }
    for (std::optional<FurnitureType>& type : records.furniture) {
        if (type && found.furniture[type->id] > 0) {
            SetState(*type, FurnitureType::Unlocked);
        }
    }
    for (GrowthRecord& record : records.growth) {
        if (found.levels[record.id] > 0) {
            // A third of the best level, but at least 1: level 2 gives 1, level 10 gives 3. The
            // state is left alone, so a locked ingredient stays locked and has the level ready.
            record.level = std::max(1, found.levels[record.id] / 3);
            // The stats belong to the level and have to follow it.
            record.stats = record.growthTable[record.level];
        }
    }
    ApplyLearnedMarks();

    // An id of -1 names nobody and must not be looked up.
    if (index[IndexWord::VisitorFound] == 1 && records.nightVisitor >= 0) {
        SetState(records.characters[records.nightVisitor], CharacterRecord::Here);
    }
    for (const auto& [type, word] : Finds) {
        if (index[word] == 1) {
            // The word is 1 already, so SetState does not write the index again here.
            SetState(records.Furniture(type), FurnitureType::Unlocked);
        }
    }
}

// Reads the index itself, so it does not depend on ApplyDiscoveries having run. Marks are added to
// those of the present game; states, levels and loyalty stay as they are.
void RecordKeeper::ApplyLearnedMarks() {
    Discoveries found(records);
    found.Read(index, records);
    for (std::optional<FurnitureType>& type : records.furniture) {
        if (type) {
            OrMarks(type->itemUses.known, found.thingItems[type->id]);
        }
    }
    for (GrowthRecord& record : records.growth) {
        OrMarks(record.pairMarks, found.pairs[record.id]);
        OrMarks(record.itemUses.known, found.dishItems[record.id]);
    }
}

}  // namespace heron
