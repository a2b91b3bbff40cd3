/*
 * Turns the points that ingredients give a dish into levels, and measures how far the dish has
 * come. AddPoints spends points on levels at the cost that LevelCost sets, and raises priceLevel
 * or bonusLevel along with each level. TotalPoints and Progress work back from the same costs, so
 * a change to LevelCost shifts all three. Fields serves both saving and loading, which makes the
 * order of its calls the layout of a saved dish.
 */
#include "game/data/dish.h"

#include <algorithm>

#include "game/data/game_tables.h"
#include "game/data/shop_text.h"

namespace heron {

namespace {

constexpr int32_t Filled = 2;  // as a save marks a cell

// Points that wait for the next level are always fewer.
constexpr int32_t MostPoints = 999;

// The bonus level at which each band begins.
constexpr std::array<int32_t, 7> Bands = {0, 3, 7, 12, 18, 25, 33};

}  // namespace

bool Dish::Holds(IngredientId ingredient) const {
    return std::ranges::any_of(rows, [ingredient](const std::vector<Cell>& row) {
        return std::ranges::find(row, ingredient, &Cell::ingredient) != row.end();
    });
}

std::vector<IngredientId> Dish::Ingredients() const {
    std::vector<IngredientId> all;
    for (const std::vector<Cell>& row : rows) {
        for (const Cell& cell : row) {
            if (cell.IsFilled()) {
                all.push_back(cell.ingredient);
            }
        }
    }
    return all;
}

// The first main place alone decides. While it is free the result is none, even if a later place
// is filled, and a dish whose rows have no places yet gives none too.
IngredientId Dish::FirstIngredient() const {
    return rows[0].empty() ? IngredientId() : rows[0][0].ingredient;
}

// Counts the steps of the ladder at or below `popularity`, so reaching a step exactly counts it.
// StandingWeight uses the result as an index, hence the cap.
int Dish::Standing() const {
    const auto& ladder = GameTables::DishLadder;
    const auto above = std::ranges::upper_bound(ladder, popularity);
    return std::min(static_cast<int>(above - ladder.begin()), 10);
}

int Dish::StandingWeight() const {
    return GameTables::DishPopularity[Standing()];
}
int Dish::Band() const {
    return IndexOfThreshold(Bands, bonusLevel);
}

bool Dish::Rename(const std::string& typed) {
    const std::string clean = CleanName(typed);
    if (IsBlankName(clean)) {
        return false;
    }
    name = clean;
    return true;
}

int32_t Dish::LevelCost(ContainerId container, int value, int32_t level) {
    constexpr int32_t Platter = 0;
    constexpr int32_t Tray = 2;
    if (level >= HighestLevel) {
        return -1;
    }
    // At level 5 this is 5 + 2 + 10 = 17. A slow value then costs 34 and a fast one 12, as 12.75
    // is cut.
    const int32_t cost = level + level / 2 + 10;
    const bool slow = container == Tray ? value < 2 : value >= 2;
    return container == Platter || container == Tray ? cost * (slow ? 200 : 75) / 100 : cost;
}

void Dish::AddPoints(int value, int32_t amount) {
    int32_t& level = levels.at(value);
    int32_t& rest = points[value];
    rest = std::max(0, rest + amount);
    // One call can raise several levels: 25 points for a new box dish pay 10 and 11, and leave 4
    // at level 2. The level is tested first because LevelCost is -1 at the highest, which any rest
    // would cover.
    while (level < HighestLevel && rest >= LevelCost(container, value, level)) {
        rest -= LevelCost(container, value, level);
        level++;
        (value < 2 ? priceLevel : bonusLevel)++;
    }
    if (level == HighestLevel) {
        rest = 0;
    }
}

int32_t Dish::TotalPoints(int value) const {
    int32_t total = points.at(value);
    for (int32_t level = 0; level < levels[value]; level++) {
        total += LevelCost(container, value, level);
    }
    return total;
}

int32_t Dish::Progress() const {
    constexpr int32_t Level = 100;
    int32_t sum = LevelSum() * Level;
    for (int value = 0; value < DishValueCount; value++) {
        // The highest level has no next one to be part of the way to, and its cost of -1 must not
        // become a divisor. Below it, 5 points of 10 add 50.
        if (levels[value] < HighestLevel) {
            sum += points[value] * Level / LevelCost(container, value, levels[value]);
        }
    }
    return sum;
}

void Dish::Fields(FieldStream& fields, int32_t ingredientCount) {
    fields.Count(id);
    fields.Text(name);
    fields.Int32(container, {0, ContainerCount - 1});
    fields.Count(priceLevel, bonusLevel, newTicks, popularity, dayPlates, dayMoney);
    for (std::vector<Cell>& row : rows) {
        fields.List(row, [&](Cell& cell) {
            int32_t state = cell.IsFilled() ? Filled : 0;
            fields.Int32(cell.ingredient, {-1, ingredientCount - 1});
            // Whether a place is filled follows from its ingredient, so a state that is read is
            // dropped.
            fields.Int32(state);
            fields.Int32(cell.share, {0, 1000});
            for (int32_t& value : cell.values) {
                fields.Int32(value, {-1000000, 1000000, true});
            }
        });
    }
    for (size_t value = 0; value < levels.size(); value++) {
        fields.Int32(points[value], {0, MostPoints, true});
        fields.Int32(levels[value], {0, HighestLevel});
    }
    for (int32_t& liking : likings) {
        fields.Int32(liking, {0, 6});
    }
    bool flag = true;  // always set
    fields.Bool(flag);
    if (fields.IsLoading()) {
        name = CleanName(name);
        // Both sums are built again from the levels, whatever the save said, so they agree with
        // what AddPoints keeps up.
        priceLevel = levels[0] + levels[1];
        bonusLevel = levels[2] + levels[3];
    }
}

std::vector<IngredientId> Merge(const Dish& one, const Dish& other) {
    std::vector<IngredientId> all = one.Ingredients();
    for (const IngredientId ingredient : other.Ingredients()) {
        if (!one.Holds(ingredient)) {
            all.push_back(ingredient);
        }
    }
    return all;
}

}  // namespace heron
