/*
 * Finds which rows of the tables a game can bring, by growing a set of reached rows until nothing
 * is added. The constructor starts with the events that the game posts itself, then repeats
 * ReachWhatComes, which adds rows that are there from the start or whose conditions can hold.
 * Reach records a row and follows its scripts through ReachScriptsOf and Run, which call Reach
 * again. Conditions look at the reached rows and at the features switched on so far, so each pass
 * can make more of them possible. FindUnreachable then reports the rows that are left, and marks
 * them as reached while doing so.
 */
#include "tests/game/data/reachable_content.h"

#include <algorithm>

#include "game/data/campaign_record.h"
#include "game/data/character_record.h"
#include "game/data/contest_record.h"
#include "game/data/data_record_base.h"
#include "game/data/furniture_type.h"
#include "game/data/game_calendar.h"
#include "game/data/game_event.h"
#include "game/data/growth_record.h"
#include "game/data/item_record.h"
#include "game/data/script_forms.h"
#include "game/data/small_records.h"

using namespace heron;

namespace {

// Whether the conditions about one part of the date allow this value of it.
bool Allows(const Script& conditions, int32_t kind, int32_t value) {
    // A condition is laid out as negation, kind, lowest and an optional highest value. Conditions
    // of other kinds do not matter here and pass.
    return std::ranges::all_of(conditions, [&](const std::vector<int32_t>& condition) {
        if (condition[1] != kind) {
            return true;
        }
        const int32_t lowest = condition[2];
        // Without an upper bound the range is open: using the value itself makes the second
        // comparison true.
        const int32_t highest = condition.size() > 3 ? condition[3] : value;
        // The comparison with 1 turns the result round for negated conditions. For the range 3 to
        // 5, the value 4 passes plainly and fails negated, while 6 fails plainly and passes
        // negated.
        return (value >= lowest && value <= highest) != (condition[0] == 1);
    });
}

bool AllowsAny(const Script& conditions, int32_t kind, int32_t first, int32_t last) {
    for (int32_t value = first; value <= last; value++) {
        if (Allows(conditions, kind, value)) {
            return true;
        }
    }
    return false;
}

// A game lasts from April of year 1 to March of year 16.
bool HasDate(const Script& conditions) {
    bool hasMonth = false;
    // Months are counted through from January of year 1 as 0. April of year 1 is 3, and the last
    // one tried is 182, which is 15 * 12 + 2, March of year 16.
    for (int32_t month = 3; month < 3 + 15 * 12; month++) {
        // Year, month and season have to fit in the same month, so they are tested together.
        // Testing them apart would accept a winter condition joined with a July one. Conditions
        // count months from 1, SeasonOfMonth from 0.
        hasMonth = hasMonth ||
                   (Allows(conditions, Condition::Year, month / 12 + 1) &&
                    Allows(conditions, Condition::Month, month % 12 + 1) &&
                    Allows(conditions, Condition::Season, GameCalendar::SeasonOfMonth(month % 12)));
    }
    // Week, hour and minute do not depend on the month, so it is enough that each has some value
    // that fits.
    return hasMonth && AllowsAny(conditions, Condition::Week, 1, 4) &&
           AllowsAny(conditions, Condition::Hour, 1, 24) &&
           AllowsAny(conditions, Condition::Minute, 0, 59);
}

}  // namespace

ReachableContent::ReachableContent(const RecordTables& all) : tables(all) {
    for (const auto& [first, last] : GameEvent::Rows) {
        for (int32_t event = first; event <= last; event++) {
            // Both ends of a range in Rows belong to it.
            if (event != GameEvent::OpenedItemIngredients) {  // only a spare menu posts it
                Reach(TableId::Events, event);
            }
        }
    }
    size_t before = 0;
    size_t now = 1;
    int32_t featuresBefore = -1;
    // One pass is not enough: a character checked early may need a campaign that is reached later
    // in the same pass. The starting values force a first pass. The loop ends because rows and
    // features are only added, so equal counts mean that nothing has changed.
    while (before != now || featuresBefore != features) {
        before = now;
        featuresBefore = features;
        ReachWhatComes();
        now = 0;
        for (const std::set<int32_t>& rows : reached) {
            now += rows.size();
        }
    }
}

bool ReachableContent::Has(TableId table, int32_t row) const {
    return reached[static_cast<size_t>(table)].contains(row);
}

void ReachableContent::Reach(TableId table, int32_t row) {
    // Negative rows stand for nothing and are skipped. The row is recorded before its scripts are
    // followed, so events that post each other in a circle end here at the second visit.
    if (row >= 0 && reached[static_cast<size_t>(table)].insert(row).second) {
        ReachScriptsOf(table, row);
    }
}

void ReachableContent::ReachScriptsOf(TableId table, int32_t row) {
    if (table == TableId::Events) {
        Run(tables.events[row].commands);
    } else if (table == TableId::Characters) {
        Run(tables.characters.at(row).unlockCommands);
        Run(tables.characters.at(row).hireCommands);
        Run(tables.characters.at(row).leaveCommands);
    } else if (table == TableId::Items) {
        const ItemRecord& item = tables.items.at(row);
        Run(item.unlockCommands);
        Run(item.buyCommands);
        Run(item.useCommands);
        // The kind of the item decides which table givenId points into.
        Reach(item.kind == ItemRecord::Ingredient ? TableId::Growth : TableId::Furniture,
              item.givenId);
    } else if (table == TableId::Contests) {
        const ContestRecord& contest = tables.contests.at(row);
        Run(contest.unlockCommands);
        Run(contest.winCommands);
        for (const auto& rewards : {contest.rewards, contest.consolationRewards}) {
            for (const ContestRecord::Reward& reward : rewards) {
                // The kind of a reward is a row of the items table. Consolation rewards count as
                // much as the main ones.
                Reach(TableId::Items, reward.kind);
            }
        }
    } else if (table == TableId::Campaigns) {
        Run(tables.campaigns.at(row).offerCommands);
        Run(tables.campaigns.at(row).runCommands);
        Run(tables.campaigns.at(row).endCommands);
    } else if (table == TableId::Conversations) {
        // This follows a whole chain of conversations, until next is negative or leads to one that
        // is already reached.
        Reach(TableId::Conversations, tables.conversations[row].next);
    }
}

void ReachableContent::Run(const Script& script) {
    for (const std::vector<int32_t>& command : script) {
        // A parameter gets its value when the script is called, so it names no row here. It
        // becomes -1, as a missing operand does, and Reach ignores that.
        const int32_t first = command.size() > 1 && !IsParameter(command[1]) ? command[1] : -1;
        switch (command[0]) {
            case Command::PostEvent:
                Reach(TableId::Events, first);
                break;
            case Command::Talk:
            case Command::Teach:
                Reach(TableId::Conversations, first);
                break;
            case Command::ShowMessage:
            case Command::ShowPages:
                Reach(TableId::Messages, first);
                break;
            case Command::ShowPictures:
                Reach(TableId::Pages, first);
                break;
            case Command::SetFeatures:
                // Features are never taken away again, since it is enough that they were on at
                // some time.
                features |= first;
                break;
            case Command::GiveItem:
            case Command::BringToMarket:
                Reach(TableId::Items, first);
                break;
            case Command::WelcomePerson:
                Reach(TableId::Characters, first);
                break;
            case Command::GiveIngredient:
                Reach(TableId::Growth, first);
                break;
            case Command::GiveFurniture:
                Reach(TableId::Furniture, first);
                break;
            case Command::GiveContainer:
                Reach(TableId::Containers, first);
                break;
            case Command::GiveDish:
                Reach(TableId::Arrangements, first);
                break;
            case Command::OfferCampaign:
                Reach(TableId::Campaigns, first);
                break;
            case Command::SayOwnLines:
                Reach(TableId::Words, first);
                break;
            default:
                break;
        }
        // For these commands the operands from the third number on are rows of Words. ShowPages
        // with 5, 12 and 13 reaches message 5 and the words 12 and 13. For other commands the loop
        // ends before its first step.
        for (size_t i = 2; (Command::IsTalk(command[0]) || command[0] == Command::ShowPages ||
                            command[0] == Command::SayOwnLines) &&
                           i < command.size();
             i++) {
            Reach(TableId::Words, command[i]);
        }
    }
}

// Leans towards yes: a condition is refused only when what it asks for has not been reached. An
// answer of no may therefore become yes in a later pass.
bool ReachableContent::CanHold(const Script& conditions) const {
    return std::ranges::all_of(conditions, [this](const std::vector<int32_t>& condition) {
        const int32_t first = condition.size() > 2 ? condition[2] : 0;
        // A negated condition is taken as possible, for instance before the person in question has
        // come.
        if (condition[0] == 1) {
            return true;
        }
        switch (condition[1]) {
            case Condition::Never:
                return false;
            case Condition::HasFeature:
                return (features & first) != 0;
            case Condition::PersonIsHere:
            case Condition::Visits:
                return Has(TableId::Characters, first);
            case Condition::Furniture:
                return Has(TableId::Furniture, first);
            case Condition::CampaignRests:
            case Condition::CampaignRuns:
                return Has(TableId::Campaigns, first);
            case Condition::ContestIsWon:
                return Has(TableId::Contests, first);
            // Conditions about the date end up here too; HasDate judges those.
            default:
                return true;
        }
    });
}

bool ReachableContent::ComesByItself(int32_t checkTime, const Script& conditions) const {
    // With a checkTime of 0 the conditions are not looked at, so even an empty list brings
    // nothing. Such a record needs a script or the FromStart flag.
    return checkTime != 0 && HasDate(conditions) && CanHold(conditions);
}

void ReachableContent::ReachWhatComes() {
    const auto check = [this](TableId table, const auto& records) {
        for (const auto& record : records) {
            if (record.HasFlag(DataRecordBase::FromStart) ||
                ComesByItself(record.checkTime, record.unlockConditions)) {
                Reach(table, record.id);
            }
        }
    };
    check(TableId::Characters, tables.characters);
    check(TableId::Items, tables.items);
    check(TableId::Contests, tables.contests);
    check(TableId::Campaigns, tables.campaigns);
    for (const EventRecord& record : tables.events) {
        if (ComesByItself(record.checkTime, record.conditions)) {
            Reach(TableId::Events, record.id);
        }
    }
    const auto checkStart = [this](TableId table, const auto& record) {
        if (record.HasFlag(DataRecordBase::FromStart)) {
            Reach(table, record.id);
        }
    };
    // The furniture table has gaps, hence the optional entries.
    for (const std::optional<FurnitureType>& type : tables.furniture) {
        if (type) {
            checkStart(TableId::Furniture, *type);
        }
    }
    // This visitor comes with a piece of furniture, not by conditions of his own.
    if (Has(TableId::Furniture, FurnitureType::StoneHeron)) {
        Reach(TableId::Characters, tables.nightVisitor);
    }
    for (const ContainerRecord& record : tables.containers) {
        checkStart(TableId::Containers, record);
    }
    for (const GrowthRecord& record : tables.growth) {
        checkStart(TableId::Growth, record);
    }
    for (const ArrangementRecord& record : tables.arrangements) {
        // The container and the first member decide; further members are not asked for. Standing
        // last, this already sees the containers and ingredients of the same pass.
        if (Has(TableId::Containers, record.container) && Has(TableId::Growth, record.members[0])) {
            Reach(TableId::Arrangements, record.id);
        }
    }
}

std::vector<TableFault> ReachableContent::FindUnreachable() {
    std::vector<TableFault> faults;
    const auto check = [&](TableId table, int32_t row, const char* column) {
        if (!Has(table, row)) {
            faults.push_back({table, row, column, "never comes"});
            // Marking the row after reporting it also reaches what its scripts would bring, so one
            // cause gives one fault. If conversation 10 leads to 11 and that to 12, only 10 is
            // reported. The order of the checks below matters for this: rows with scripts come
            // before the texts they show. A second call finds nothing.
            Reach(table, row);
        }
    };
    for (const EventRecord& record : tables.events) {
        const Script& commands = record.commands;
        const bool isTalk = record.checkTime == 0 && commands.size() == 1 &&
                            Command::IsTalk(commands[0][0]);  // others say it without its event
        // Events without commands have nothing to show and are not expected to come.
        if (!commands.empty() && !isTalk) {
            check(TableId::Events, record.id, "Conditions");
        }
    }
    for (const CharacterRecord& record : tables.characters) {
        if (record.HasFlag(CharacterRecord::Guest | CharacterRecord::Applicant)) {
            check(TableId::Characters, record.id, "UnlockConditions");
        }
    }
    for (const GrowthRecord& record : tables.growth) {
        if (!record.HasFlag(GrowthRecord::RivalsOnly)) {
            check(TableId::Growth, record.id, "Name");
        }
    }
    for (const std::optional<FurnitureType>& type : tables.furniture) {
        // Land is opened where it lies.
        if (type && type->HasFlag(FurnitureType::Movable) && type->id != FurnitureType::Plot) {
            check(TableId::Furniture, type->id, "Kind");
        }
    }
    // For tables without exceptions; the position in the table serves as the row number.
    const auto checkAll = [&](TableId table, size_t rows, const char* column) {
        for (size_t row = 0; row < rows; row++) {
            check(table, static_cast<int32_t>(row), column);
        }
    };
    checkAll(TableId::Items, tables.items.size(), "UnlockConditions");
    checkAll(TableId::Contests, tables.contests.size(), "UnlockConditions");
    checkAll(TableId::Containers, tables.containers.size(), "Name");
    checkAll(TableId::Arrangements, tables.arrangements.size(), "Members");
    checkAll(TableId::Campaigns, tables.campaigns.size(), "UnlockConditions");
    checkAll(TableId::Conversations, tables.conversations.size(), "Lines");
    checkAll(TableId::Messages, tables.messages.size(), "Text");
    checkAll(TableId::Pages, tables.pages.size(), "Pages");
    checkAll(TableId::Words, tables.words.size(), "Text");
    return faults;
}
