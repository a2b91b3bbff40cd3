/*
 * Keeps the working copy of all record tables for one game and carries the player's progress in
 * it. Reset copies the shipped tables in and opens what is there from the start; afterwards
 * changes go through the SetState overloads, which work out derived values such as prices and
 * grades from the old state before they store the new one. Unlock and Offer add the script that
 * tells the player. StoreDiscoveries and ApplyDiscoveries carry finds between games through the
 * save index, where stored values are merged and not replaced.
 */
#include "game/data/records.h"

#include <algorithm>
#include <stdexcept>

#include "game/data/discoveries.h"
#include "game/data/game_tables.h"
#include "game/data/shop_text.h"

namespace heron {

namespace {

// Campaigns cost more the more of their kind have been offered.
int32_t OfferPrice(const CampaignRecord& record, int32_t others) {
    // Each full group of four adds a further step. With rule 0 and 5 others, a money price rises
    // by 5 * 12000 + 1 * 6000 = 66000, a points price by (5 + 1) * 5 = 30.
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
            // Above 80 just half of the excess counts, and 999 is the limit. Starting at 60 points
            // with 8 others gives 60 + 56 + 10 = 126, then 46 / 2 + 80 = 103, which the rounding
            // below makes 100.
            price = std::min(price > 80 ? (price - 80) / 2 + 80 : price, 999);
            break;
        default:
            // Other rules keep the start price, without the rounding below.
            return price;
    }
    const int32_t unit = record.CostsMoney() ? 100 : 5;
    return price / unit * unit;
}

// `others` must be at least as long as `marks`, since the length of `marks` alone ends the loop.
void OrMarks(std::vector<bool>& marks, const std::vector<bool>& others) {
    for (size_t i = 0; i < marks.size(); i++) {
        marks[i] = marks[i] || others[i];
    }
}

}  // namespace

Records::Records(std::shared_ptr<const RecordTables> tables, StateWords& stateWords,
                 EventLog& eventLog, Notices& shopNotices, GameCalendar& gameCalendar,
                 SaveIndex& saveIndex)
    : shipped(std::move(tables)),
      state(stateWords),
      log(eventLog),
      notices(shopNotices),
      calendar(gameCalendar),
      index(saveIndex) {
    Reset();
}

void Records::Reset() {
    // Assigns the base part alone, so the references, the condition hook and the shared pointer
    // survive a reset. `shipped` itself stays untouched for the next one.
    static_cast<RecordTables&>(*this) = *shipped;
    for (CharacterRecord& record : characters) {
        record.Reset();
    }
    for (CampaignRecord& record : campaigns) {
        record.Reset();
    }
    for (std::optional<FurnitureType>& type : furniture) {
        if (type) {
            type->Reset(items.size());
        }
    }
    for (GrowthRecord& record : growth) {
        record.Reset(items.size());
    }
    const auto reset = [](auto& records) {
        for (auto& record : records) {
            record.Reset();
        }
    };
    reset(items);
    reset(contests);
    reset(containers);
    reset(arrangements);

    // Runs after all rows are reset, because SetState counts other rows and must not see states of
    // the previous game. Campaigns open in table order: the third one with the same price rule is
    // priced with 2 others.
    const auto open = [this](auto& records, auto opened) {
        for (auto& record : records) {
            if (record.HasFlag(DataRecordBase::FromStart)) {
                SetState(record, opened);
            }
        }
    };
    open(characters, CharacterRecord::Here);
    open(campaigns, CampaignRecord::Offered);
    open(growth, GrowthRecord::Unlocked);
    // Opening the growth records above has set this flag, though nothing has changed since the
    // start.
    foodChanged = false;
}

// Furniture rows may be empty, so the check has to come before the optional is opened.
FurnitureType& Records::Furniture(int32_t type) {
    if (!HasRow(TableId::Furniture, type)) {
        throw std::out_of_range("there is no furniture " + std::to_string(type));
    }
    return *furniture[type];
}

const FurnitureType& Records::Furniture(int32_t type) const {
    return const_cast<Records*>(this)->Furniture(type);
}

void Records::SetState(CharacterRecord& record, CharacterRecord::State value) {
    if (value == CharacterRecord::Here) {
        // The grade is set just on arrival, while the record still has its old state and so
        // doesn't count itself. With 5 late guests here it becomes startGrade + 5 / 4 = startGrade
        // + 1. Setting Here again leaves the grade alone.
        if (record.state != CharacterRecord::Here && record.HasFlag(CharacterRecord::LateGrade)) {
            const auto isLateGuest = [](const CharacterRecord& other) {
                return other.state == CharacterRecord::Here &&
                       other.HasFlag(CharacterRecord::Guest) &&
                       other.HasFlag(CharacterRecord::LateGrade);
            };
            record.gradePoints =
                record.startGrade +
                static_cast<int32_t>(std::ranges::count_if(characters, isLateGuest)) / 4;
        }
        record.isNew = true;
        // This marks the character in memory; it is stored with the next Write of the index.
        index.SetCharacterFound(record.id);
    }
    record.state = value;
}

void Records::SetState(FurnitureType& record, FurnitureType::State value) {
    // News is kept until ForgetNews: a later change of state doesn't clear it.
    record.isNew =
        record.isNew || (value == FurnitureType::Unlocked && record.state == FurnitureType::Locked);
    record.state = value;
    // Writes the index the first time only, so repeated calls for the same piece cost no further
    // write. The find is kept even when this game never gets to StoreDiscoveries.
    const auto remember = [this](IndexWord word) {
        if (index[word] == 0) {
            index[word] = 1;
            index.Write();
        }
    };
    if (record.id == FurnitureType::StoneHeron) {
        remember(IndexWord::StoneHeronFound);
    } else if (record.id == FurnitureType::Fountain) {
        remember(IndexWord::FountainFound);
    } else if (record.id == FurnitureType::SingingStage) {
        remember(IndexWord::SingingStageFound);
    }
}

void Records::SetState(GrowthRecord& record, GrowthRecord::State value) {
    record.isNew = record.isNew ||
                   (value == DataRecordBase::Unlocked && record.state == DataRecordBase::Locked);
    record.state = value;
    // Locking sets this too, since it also changes which food there is.
    foodChanged = true;
}

void Records::SetState(ContainerRecord& record, ContainerRecord::State value) {
    record.isNew = record.isNew ||
                   (value == DataRecordBase::Unlocked && record.state == DataRecordBase::Locked);
    record.state = value;
    foodChanged = true;
}

void Records::SetState(CampaignRecord& record, CampaignRecord::State value) {
    if (value == CampaignRecord::Offered) {
        // A campaign that has run before is not news when it is offered again.
        record.isNew = record.isNew || (record.state == CampaignRecord::Locked && record.runs == 0);
        // The record still has its old state here. Coming from Locked it is not among the others;
        // offered again from another state it counts itself. With rule 1 and 4 open ones the price
        // rises by 4 * 7000 + 4000 = 32000 before rounding.
        const auto isOpen = [&](const CampaignRecord& other) {
            return other.priceRule == record.priceRule && other.state != CampaignRecord::Locked;
        };
        record.price =
            OfferPrice(record, static_cast<int32_t>(std::ranges::count_if(campaigns, isOpen)));
    }
    record.state = value;
}

void Records::Unlock(CharacterRecord& record) {
    SetState(record, CharacterRecord::Here);
    log.PostScript(ScriptCode(ScriptKind::CharacterUnlock, record.id), record.name);
}

void Records::Unlock(ItemRecord& record) {
    record.SetState(ItemRecord::Unlocked);
    log.PostScript(ScriptCode(ScriptKind::ItemUnlock, record.id), record.name);
}

void Records::Unlock(ContestRecord& record) {
    record.SetState(ContestRecord::Unlocked);
    log.PostScript(ScriptCode(ScriptKind::ContestUnlock, record.id), record.name);
}

void Records::Offer(CampaignRecord& record, bool announce) {
    SetState(record, CampaignRecord::Offered);
    // The campaign is offered and priced by now in either case; without the feature the player
    // just isn't told.
    if (!log.HasFeature(CampaignsFeature)) {
        return;
    }
    log.SetSubject(CharacterRecord::Assistant);
    log.PostScript(ScriptCode(ScriptKind::CampaignOffer, record.id), record.name);
    if (announce) {
        notices.ShowFloatingText(Notices::Campaign, PackText("New campaign: {0}", {record.name}));
    }
}

void Records::ForgetNews(TableId table) {
    const auto forget = [](auto& list) {
        for (auto& record : list) {
            record.isNew = false;
        }
    };
    switch (table) {
        case TableId::Characters:
            return forget(characters);
        case TableId::Items:
            return forget(items);
        case TableId::Contests:
            return forget(contests);
        case TableId::Growth:
            return forget(growth);
        case TableId::Furniture:
            // Needs its own loop because empty furniture rows have to be passed over.
            for (std::optional<FurnitureType>& type : furniture) {
                if (type) {
                    type->isNew = false;
                }
            }
            return;
        default:
            throw std::invalid_argument("no list shows what is new in this table");
    }
}

void Records::ForgetNews(CampaignId campaign) {
    campaigns[campaign].isNew = false;
}

// Reading clears the flag, so one change is reported to one caller, and several changes between
// two calls count as one.
bool Records::TakeFoodChange() {
    return std::exchange(foodChanged, false);
}

// A fixed type without a condition is fixed for good. One with a condition is fixed while the hook
// confirms it, and not at all as long as no hook is set.
bool Records::IsFixed(const FurnitureType& type) const {
    return type.HasFlag(FurnitureType::Fixed) &&
           (type.fixedWhile.empty() || (checkConditions && checkConditions(type.fixedWhile)));
}

bool Records::InSeason(const GrowthRecord& ingredient) const {
    return ingredient.seasons[calendar.GetSeason()];
}

bool Records::IsAtLevelCap(const CharacterRecord& employee) const {
    return employee.level >= state[StateWord::LevelCap];
}

int32_t Records::NextLevelNeed(const CharacterRecord& employee) const {
    // Checked before the table is read, so a level outside it gives -1, just as the level cap
    // does.
    const bool known =
        employee.level >= 0 && employee.level < static_cast<int32_t>(GameTables::LevelNeeds.size());
    return known && !IsAtLevelCap(employee) ? GameTables::LevelNeeds[employee.level] : -1;
}

void Records::CountHoursAway() {
    for (CharacterRecord& record : characters) {
        record.hoursAway++;
    }
}

// Reads the stored finds first and then only raises values and adds marks. A game that got less
// far therefore takes nothing away from what earlier ones found.
void Records::StoreDiscoveries() {
    Discoveries found(*this);
    found.Read(index, *this);
    const auto raise = [](int32_t& value, int32_t now) { value = std::max(value, now); };
    for (const std::optional<FurnitureType>& type : furniture) {
        if (type) {
            raise(found.furniture[type->id], type->state);
            OrMarks(found.thingItems[type->id], type->itemUses.known);
        }
    }
    for (const CharacterRecord& record : characters) {
        raise(found.loyalty[record.id], record.loyalty);
    }
    for (const GrowthRecord& record : growth) {
        // A locked record counts as level 0, which can't raise anything, whatever level it holds.
        raise(found.levels[record.id], record.state == GrowthRecord::Unlocked ? record.level : 0);
        OrMarks(found.pairs[record.id], record.pairMarks);
        OrMarks(found.dishItems[record.id], record.itemUses.known);
    }
    found.Write(index, *this);
    index.Write();
}

void Records::ApplyDiscoveries() {
    Discoveries found(*this);
    found.Read(index, *this);
    for (CharacterRecord& record : characters) {
        if (record.HasFlag(CharacterRecord::Guest)) {
            // Guests start with a fifth of the best loyalty: 47 stored gives 9. A higher value in
            // this game stays.
            record.loyalty = std::max(record.loyalty, found.loyalty[record.id] / 5);
        }
    }
    for (std::optional<FurnitureType>& type : furniture) {
        if (type && found.furniture[type->id] > 0) {
            SetState(*type, FurnitureType::Unlocked);
        }
    }
    for (GrowthRecord& record : growth) {
        if (found.levels[record.id] > 0) {
            // A third of the best level, but at least 1: 10 gives 3, and 2 gives 1. The level is
            // replaced, not raised, so this suits a game whose records have not grown yet. The
            // stats belong to the level and have to be fetched again; the state stays as it is.
            record.level = std::max(1, found.levels[record.id] / 3);
            record.stats = record.growthTable[record.level];
        }
    }
    ApplyLearnedMarks();

    // A negative nightVisitor means that the tables name none.
    if (index[IndexWord::VisitorFound] == 1 && nightVisitor >= 0) {
        SetState(characters[nightVisitor], CharacterRecord::Here);
    }
    // These finds have index words of their own, set by SetState at once, so they open the piece
    // even when the stored furniture states don't show it. Furniture throws if the tables lack the
    // type.
    const auto open = [this](IndexWord word, int32_t type) {
        if (index[word] == 1) {
            SetState(Furniture(type), FurnitureType::Unlocked);
        }
    };
    open(IndexWord::FountainFound, FurnitureType::Fountain);
    open(IndexWord::SingingStageFound, FurnitureType::SingingStage);
    open(IndexWord::StoneHeronFound, FurnitureType::StoneHeron);
}

// The way back from StoreDiscoveries for marks alone: it adds what was learned and leaves states,
// levels and loyalty untouched, so it can be called on its own.
void Records::ApplyLearnedMarks() {
    Discoveries found(*this);
    found.Read(index, *this);
    for (std::optional<FurnitureType>& type : furniture) {
        if (type) {
            OrMarks(type->itemUses.known, found.thingItems[type->id]);
        }
    }
    for (GrowthRecord& record : growth) {
        OrMarks(record.pairMarks, found.pairs[record.id]);
        OrMarks(record.itemUses.known, found.dishItems[record.id]);
    }
}

}  // namespace heron
