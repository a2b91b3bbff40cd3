/*
 * Reads a contest with its judges, rivals and rewards, sets it up for a new game and streams the
 * player's progress in it. The rivals arrive as five parallel columns, which ParseRow checks
 * against each other before it joins them into entrants. Reset needs the parsed flags, as they
 * decide whether the contest is open from the start.
 */
#include "game/data/contest_record.h"

#include <algorithm>

#include "game/data/script_forms.h"

namespace heron {

namespace {

// Takes pairs of kind and value: {-1, 500} is 500 money, {-2, 20} is 20 points, and a kind from 0
// up is the row of an item. A group of the wrong size is refused but doesn't end the loop, so the
// groups after it are looked at as well.
std::vector<ContestRecord::Reward> ParseRewards(RowReader& row, const char* column) {
    IntLists groups;
    row.Groups(column, groups, {-2});
    std::vector<ContestRecord::Reward> rewards;
    for (const IntList& group : groups) {
        if (group.size() != 2) {
            row.Refuse(column, "needs {kind, value}");
            continue;
        }
        rewards.push_back({group[0], group[1]});
        // Points and money have negative kinds and no row to link to.
        if (group[0] >= 0) {
            row.Link(column, TableId::Items, group[0]);
        }
    }
    return rewards;
}

}  // namespace

void ContestRecord::ParseRow(RowReader& row) {
    std::vector<CharacterId> rivals;
    IntList totals;
    std::vector<std::string> dishes;
    std::vector<ContainerId> containers;
    std::vector<std::vector<IngredientId>> menus;
    row.Text("Name", name);
    row.Number("Level", level, {0, 12});
    row.Numbers("CategoryCodes", categoryCodes, {0, 3});
    consolationRewards = ParseRewards(row, "ConsolationRewards");
    row.Number("PrizeMoney", prizeMoney, {0});
    rewards = ParseRewards(row, "Rewards");
    row.Id("NeedContainer", needContainer);
    row.Id("NeedIngredient", needIngredient);
    row.Ids("Judges", judges);
    row.Ids("Entrants", rivals);
    row.Numbers("EntrantTotals", totals, {0});
    row.Texts("EntrantDishes", ',', dishes);
    row.Ids("EntrantContainers", containers);
    row.IdGroups("EntrantMenus", menus);
    row.Number("CheckTime", checkTime, {0, 5});
    row.Conditions("UnlockConditions", unlockConditions);
    row.Commands("UnlockCommands", unlockCommands);
    row.Commands("WinCommands", winCommands);
    unlockMessage.ParseColumns(row, "UnlockSpeaker", "UnlockLines");
    winMessage.ParseColumns(row, "WinSpeaker", "WinLines");
    row.Text("Description", description);
    row.Number("Flags", flags);

    row.Expect(categoryCodes.size() == DishValueCount, "CategoryCodes", "needs four values");
    row.Expect(!judges.empty() && judges.size() <= 5, "Judges", "needs one to five people");
    row.Expect(!rivals.empty() && rivals.size() <= 3, "Entrants", "needs one to three people");
    // The loop at the end indexes all five lists by the rival's place, so a shorter one would be
    // read past its end.
    row.Expect(totals.size() == rivals.size() && dishes.size() == rivals.size() &&
                   containers.size() == rivals.size() && menus.size() == rivals.size(),
               "Entrants", "needs a total, a dish, a container and ingredients for each");
    // Ten points from each judge: with three judges a rival's total may be 30 at most.
    const int32_t most = 10 * static_cast<int32_t>(judges.size());
    row.Expect(std::ranges::all_of(totals, [&](int32_t total) { return total <= most; }),
               "EntrantTotals", "has more than ten points from a judge");
    if (!row.IsGood()) {
        return;
    }
    // The entrants are appended to what is there, so parsing the same record twice would double
    // them.
    for (size_t i = 0; i < rivals.size(); i++) {
        entrants.push_back({rivals[i], totals[i], dishes[i], containers[i], menus[i]});
    }
    unlockMessage.PutInto(unlockCommands);
    winMessage.PutInto(winCommands);
}

void ContestRecord::Reset() {
    // A contest that is open from the first day also starts out marked as new.
    isNew = HasFlag(FromStart);
    state = isNew ? Unlocked : Locked;
    timesEntered = 0;
    // 0 would already be the first place, so -1 stands for none.
    bestPlace = -1;
    prizeTaken = false;
}

void ContestRecord::Fields(FieldStream& fields) {
    fields.Int16(state, {Locked, Won});
    fields.Bool(isNew);
    fields.Int16(timesEntered, {0, 10000, true});
    fields.Int16(bestPlace, {-1, 6});  // as many as Review::NameOf has names for
    fields.Bool(prizeTaken);
}

void ContestRecord::SetState(State value) {
    // Unlocking sets the mark, and no state takes it away: a contest won before its mark was
    // cleared stays new.
    isNew = isNew || value == Unlocked;
    state = value;
}

}  // namespace heron
