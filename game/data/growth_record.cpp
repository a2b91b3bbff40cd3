/*
 * Reads an ingredient's fixed data from its table row and keeps what one game makes of it.
 * ParseRow fills the fixed part and the growth table. Reset then copies the starting values into
 * the state of a game, so it needs a parsed row, and it must come before Fields, which relies on
 * the sizes set there. Raise moves the values along the growth table.
 */
#include "game/data/growth_record.h"

#include <algorithm>

#include "framework/core/maths/random_source.h"
#include "framework/data/codec/data_format_exception.h"

namespace heron {

// `id` is not read here and has to be set before, as it seeds the growth table.
void GrowthRecord::ParseRow(RowReader& reader) {
    IntLists variantRows;
    IntLists values;
    IntList liked;
    IntList best;
    reader.Text("Name", name);
    reader.OptionalText("ShortName", shortName);
    reader.OptionalText("MainWord", mainWord);
    reader.Number("MainPlace", mainPlace, {0, 9});
    reader.OptionalText("SideWord", sideWord);
    reader.Number("SidePlace", sidePlace, {0, 9});
    reader.Number("Row", row, {0, 1});
    reader.Groups("VariantDefs", variantRows, {0});
    reader.Number("Popularity", popularity, {0, 400});
    reader.Number("Difficulty", difficulty, {0, 5});
    reader.Groups("StatDefs", values, {0});
    reader.Numbers("BaseSecondary", liked, {0, 6});
    reader.Number("Icon", icon, {0});
    reader.Numbers("PairList", pairList, {-2, 2});
    reader.Numbers("Seasons", best, {0, 1});
    reader.Number("NeedIcon", needIcon, {0, 4});
    reader.Text("UnlockText", unlockText);
    reader.OptionalText("Description", description);
    reader.Number("Flags", flags);

    // The first number becomes an index into `variants`, so its limit is checked here.
    const auto isVariant = [](const IntList& variant) {
        return variant.size() == 4 && variant[0] < ContainerCount;
    };
    reader.Expect(std::ranges::all_of(variantRows, isVariant), "VariantDefs",
                  "needs {container, need, work, price}");
    const auto isPair = [](const IntList& value) { return value.size() == 2; };
    reader.Expect(values.size() == startStats.size() && std::ranges::all_of(values, isPair),
                  "StatDefs", "needs four pairs");
    reader.Expect(liked.size() == startLikings.size(), "BaseSecondary", "needs eight values");
    reader.Expect(best.size() == seasons.size(), "Seasons", "needs four values");
    // The loops below index by the sizes just checked, so a bad row must not get there.
    if (!reader.IsGood()) {
        return;
    }

    shortName = shortName.empty() ? name : shortName;
    for (const IntList& variant : variantRows) {
        // The table gives prices in hundreds: 3 becomes 300. A later row for the same container
        // replaces the earlier one.
        variants[static_cast<size_t>(variant[0])] = {variant[1], variant[2], variant[3] * 100};
    }
    for (size_t i = 0; i < values.size(); i++) {
        startStats[i] = values[i][0];
        softCaps[i] = values[i][1];
    }
    std::ranges::copy(liked, startLikings.begin());
    std::ranges::copy(best, seasons.begin());
    BuildGrowthTable();
}

// Each level adds 6 to 10 points in all, spread by chance. The seed is the ingredient's own, so
// they are the same in every game.
void GrowthRecord::BuildGrowthTable() {
    RandomSource random(id);
    // The index is the level, so entry 0 stays unused.
    growthTable[1] = startStats;
    for (size_t step = 2; step < growthTable.size(); step++) {
        growthTable[step] = growthTable[step - 1];
        // The number and order of the draws fix the table. One more draw would change the levels
        // after it, and saved values would no longer fit them.
        const int32_t points = 6 + random.NextInt(5);
        for (int32_t i = 0; i < points; i++) {
            growthTable[step][static_cast<size_t>(random.NextInt(DishValueCount))]++;
        }
    }
}

void GrowthRecord::Reset(size_t itemCount) {
    state = Locked;
    isNew = false;
    level = 1;
    lessons = 0;
    itemUses.Reset(itemCount);
    stats = startStats;
    likings = startLikings;
    pairMarks.assign(pairList.size(), false);
}

void GrowthRecord::Fields(FieldStream& fields, const std::vector<size_t>& markedPairs) {
    fields.UInt8(state, {Locked, Unlocked});
    fields.Bool(isNew);
    fields.UInt8(level, {1, HighestLevel});
    fields.Int16(lessons);
    IntList counts = itemUses.counts;  // a save may know fewer items
    fields.List<uint8_t>(counts, [&](int32_t& count) { fields.UInt8(count); });
    if (counts.size() > itemUses.counts.size()) {
        throw DataFormatException("an ingredient knows items that do not exist");
    }
    // Set one by one, so that items beyond the saved list are left alone.
    for (size_t item = 0; item < counts.size(); item++) {
        itemUses.SetCount(item, counts[item]);
    }
    for (int32_t& value : stats) {
        fields.Int16(value);
    }
    for (int32_t& liking : likings) {
        fields.UInt8(liking, {0, 6});
    }
    // Marks are kept with main ingredients alone. They are stored without their pair numbers, so
    // reading needs the same `markedPairs` in the same order as writing.
    if (row == 0) {
        for (const size_t pair : markedPairs) {
            // A vector<bool> has no bool& to give, so the mark goes through a local.
            bool marked = pairMarks.at(pair);
            fields.Bool(marked);
            pairMarks[pair] = marked;
        }
    }
}

ContainerId GrowthRecord::FirstVariant() const {
    const auto found =
        std::ranges::find_if(variants, [](const auto& variant) { return variant.has_value(); });
    // Without any variant this is container 0 too; HasVariant tells the two cases apart.
    return found == variants.end() ? ContainerId(0) : ContainerId::Of(found - variants.begin());
}

int GrowthRecord::StatTier(int value) const {
    // The tiers go by fifty times the value: 19 gives 950 and tier 0, 20 gives 1000 and tier 1,
    // 180 gives 9000 and tier 4.
    const int32_t shown = stats.at(static_cast<size_t>(value)) * 50;
    return shown < 999 ? 0 : shown < 2999 ? 1 : shown < 5999 ? 2 : shown < 8999 ? 3 : 4;
}

int GrowthRecord::NextLevelCost() const {
    return IsMaxLevel() ? -1 : level * 10 + 10;
}

int GrowthRecord::NextLevelNeed() const {
    // By level, which starts at 1: 20 uses at level 1, 50 at level 4, and -1 from level 5 on.
    constexpr std::array<int32_t, 5> Needs = {0, 20, 30, 40, 50};
    const auto now = static_cast<size_t>(level);
    return now < Needs.size() ? Needs[now] : -1;
}

ContainerId GrowthRecord::BestRow(int32_t Variant::*value) const {
    ContainerId best;
    for (ContainerId container = 0; container < ContainerCount; ++container) {
        // `best` is below 0 until a variant is found, and that test must come first, before it is
        // used as an index. On a tie the earlier container stays.
        if (HasVariant(container) &&
            (best < 0 || *variants[container.Index()].*value > *variants[best.Index()].*value)) {
            best = container;
        }
    }
    return best;
}

void GrowthRecord::Raise() {
    if (IsMaxLevel()) {
        return;
    }
    const auto now = static_cast<size_t>(level++);
    for (size_t i = 0; i < stats.size(); i++) {
        // Adds the difference between two levels instead of copying the new one, so other changes
        // to `stats` are kept: 15 with a table going from 10 to 12 becomes 17.
        stats[i] += growthTable[now + 1][i] - growthTable[now][i];
    }
    lessons++;
}

}  // namespace heron
