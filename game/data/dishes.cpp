/*
 * Runs the menu: it makes dishes from ingredients, puts them on sale, prices them and lets them
 * follow their ingredients. Own dishes come through Add with ids from 1 up, those of the tables
 * through Unlock with negative ids, and the sign tells Find which list to search. The lists share
 * their dishes by pointer, so a change to a dish shows wherever it is listed. In a save these
 * pointers become numbers into savedDishes, which LinkField gathers while the sections are
 * written. FinishLoad then brings the loaded menu into line with the records.
 */
#include "game/data/dishes.h"

#include <algorithm>
#include <numeric>
#include <ranges>
#include <stdexcept>

#include "framework/core/maths/math_util.h"
#include "framework/data/codec/data_format_exception.h"
#include "game/data/growth_record.h"
#include "game/data/notices.h"
#include "game/data/record_keeper.h"
#include "game/data/shop_text.h"
#include "game/data/small_records.h"

namespace heron {

namespace {

constexpr size_t FirstHousePlaces = 2;

// Compares pointers, not contents: two dishes made alike are still different dishes.
template <class List>
bool Contains(const List& list, const DishPtr& dish) {
    return std::ranges::find(list, dish) != list.end();
}

}  // namespace

Dishes::Dishes(RecordKeeper& recordKeeper, StateWords& stateWords, Notices& shopNotices)
    : records(recordKeeper.records), keeper(recordKeeper), words(stateWords), notices(shopNotices) {
    Reset();
}

void Dishes::Reset() {
    own.clear();
    builtIn.clear();
    houseDishes.assign(FirstHousePlaces, nullptr);
    marked.clear();
    contestDish.reset();
    leftOver.clear();
    stored.clear();
    savedDishes.clear();
    dishesMade = 0;
    pricesKnown = false;
    lowestPrice = 0;
    averagePrice = 0;
    // Comes last, as it fills the emptied menu. It passes over arrangements that are already
    // unlocked, so one left in that state would have no dish.
    UpdateArrangements(false);
}

std::vector<DishPtr> Dishes::All() const {
    std::vector<DishPtr> all = own;
    all.insert(all.end(), builtIn.begin(), builtIn.end());
    return all;
}

DishPtr Dishes::Find(int32_t id) const {
    const std::vector<DishPtr>& list = id < 0 ? builtIn : own;
    const auto found = std::ranges::find(list, id, [](const DishPtr& dish) { return dish->id; });
    return found == list.end() ? nullptr : *found;
}

// Additions and the first main ingredient count in full. In a later main place, a stat of 80 gives
// 24 if the first ingredient is repeated and 40 if it is another one.
int32_t Dishes::UsualShare(const Dish& dish, int row, size_t cell, IngredientId ingredient) {
    if (row != 0 || cell == 0) {
        return 100;
    }
    return ingredient == dish.FirstIngredient() ? 30 : 50;
}

// Only adds to the dish: points and popularity of an ingredient that stood here before are not
// taken back, so the place should be free. The ingredient must be a real one, since it indexes the
// records. Popularity counts in full whatever the share.
void Dishes::FillCell(Dish& dish, int row, size_t cell, IngredientId ingredient,
                      int32_t share) const {
    const GrowthRecord& record = records.growth[ingredient];
    Dish::Cell& target = dish.rows.at(row).at(cell);
    target = {ingredient, share, {}};
    for (int value = 0; value < DishValueCount; value++) {
        // The cut value is kept in the cell and also given as points, so that Refresh can later
        // add just the difference. A stat of 45 at 50 percent gives 22.
        target.values[value] = record.stats[value] * share / 100;
        dish.AddPoints(value, target.values[value]);
    }
    dish.popularity += record.popularity;
    if (row == 0 && cell == 0) {
        dish.likings = record.likings;
    }
}

// The order of the ingredients matters: the first of the main row takes place 0, which sets the
// likings and the share of those that follow.
DishPtr Dishes::Make(ContainerId container, const std::vector<IngredientId>& ingredients) const {
    auto dish = std::make_shared<Dish>();
    dish->container = container;
    for (size_t row = 0; row < dish->rows.size(); row++) {
        dish->rows[row].resize(records.containers[container].rowSizes[row]);
    }
    for (const IngredientId ingredient : ingredients) {
        if (ingredient == -1) {
            continue;  // in an arrangement: it only comes by a script
        }
        const int32_t row = records.growth[ingredient].row;
        const auto& cells = dish->rows[row];
        const auto free = std::ranges::find(cells, IngredientId(), &Dish::Cell::ingredient);
        // The row is full, or this container has no places in it.
        if (free == cells.end()) {
            notices.AppendLog("No place for " + records.growth[ingredient].name + " in a dish\n");
            continue;
        }
        const auto cell = static_cast<size_t>(free - cells.begin());
        FillCell(*dish, row, cell, ingredient, UsualShare(*dish, row, cell, ingredient));
    }
    return dish;
}

// Puts the dish before the first one with a smaller id, or at the end. With 7, 4 and 2 on the
// list, 5 goes between 7 and 4.
void Dishes::Insert(std::vector<DishPtr>& list, const DishPtr& dish) {
    const auto smaller = [&](const DishPtr& other) { return other->id < dish->id; };
    list.insert(std::ranges::find_if(list, smaller), dish);
}

void Dishes::Add(const DishPtr& dish) {
    // Checked before anything changes, so a refused dish keeps its id and the count stays as it
    // was.
    if (own.size() >= MostOwnDishes) {
        throw std::invalid_argument("the menu has no room for another dish");
    }
    // The count does not go back when a dish is discarded, so the id of a discarded dish is not
    // given to the next one.
    dish->id = ++dishesMade;
    dish->newTicks = TicksNew;
    Insert(own, dish);
}

void Dishes::Discard(const DishPtr& dish) {
    if (!Contains(own, dish)) {
        return;
    }
    for (std::vector<DishPtr>* list : {&own, &marked, &leftOver, &stored}) {
        std::erase(*list, dish);
    }
    // House places are emptied rather than erased, or the dishes behind would move up into other
    // places.
    std::ranges::replace(houseDishes, dish, DishPtr());
    // Called last, when none of these lists names the dish any more. Calling an empty
    // std::function would throw, hence the test.
    if (onDiscard) {
        onDiscard(dish);
    }
}

bool Dishes::Rename(const DishPtr& dish, const std::string& name) const {
    return Contains(own, dish) && dish->Rename(name);
}

bool Dishes::IsOnMenu(const DishPtr& dish) const {
    return Contains(own, dish) || Contains(builtIn, dish);
}

void Dishes::Update() {
    if (keeper.TakeFoodChange()) {
        UpdateArrangements(true);
    }
}

// Asks for the container and the first member; the other members may still be locked. Without a
// first member an arrangement is passed over here and needs a direct call of Unlock. The test for
// -1 has to stand before the lookup in the growth records.
void Dishes::UpdateArrangements(bool announce) {
    for (ArrangementRecord& record : records.arrangements) {
        const IngredientId first = record.members[0];
        if (record.state == ArrangementRecord::Locked &&
            records.containers[record.container].state == ContainerRecord::Unlocked &&
            first != -1 && records.growth[first].state == GrowthRecord::Unlocked) {
            Unlock(record, announce);
        }
    }
}

void Dishes::Unlock(ArrangementRecord& record, bool announce) {
    // Keeps a second call from putting the same dish on the menu twice.
    if (record.state == ArrangementRecord::Unlocked) {
        return;
    }
    record.isNew = true;
    record.state = ArrangementRecord::Unlocked;
    const DishPtr dish = Make(record.container, record.members);
    // Record 0 becomes -1 and record 4 becomes -5. The extra 1 keeps record 0 apart from own
    // dishes, and FinishLoad turns the id back the same way.
    dish->id = -record.id - 1;
    dish->name = record.name;
    Insert(builtIn, dish);
    if (announce) {
        notices.ShowFloatingText(Notices::General, PackText("New on the menu: {0}", {record.name}));
    }
}

bool Dishes::InSeason(const Dish& dish) const {
    const IngredientId first = dish.FirstIngredient();
    return first >= 0 && keeper.InSeason(records.growth[first]);
}

// It rises by 200 for each of the first levels, then by 150, 100 and 50.
int32_t Dishes::PriceOfLevel(int32_t level, bool inSeason) {
    // Each term covers its own five levels and then stays full, the last one being open. Level 1
    // costs 300, level 6 costs 1300, level 8 costs 1600 and level 20 costs 2750.
    const int32_t price = 300 + 200 * std::min(level - 1, 5) + 150 * std::clamp(level - 6, 0, 5) +
                          100 * std::clamp(level - 11, 0, 5) + 50 * std::max(level - 16, 0);
    return inSeason ? 2 * price / 50 * 50 : price;
}

int32_t Dishes::GetPrice(const Dish& dish) const {
    // Price levels of a dish start at 0 but the scale starts at 1, so a dish without any costs
    // 300, or 600 in season.
    return PriceOfLevel(dish.priceLevel + 1, InSeason(dish));
}

// Works each value out again as FillCell and Refresh do. The three must cut alike, or a dish
// nobody touched would seem changed. At 50 percent, a stat going from 44 to 45 makes no
// difference, as both give 22.
bool Dishes::IsOld(const Dish::Cell& cell) const {
    if (!cell.IsFilled()) {
        return false;
    }
    const DishValues& stats = records.growth[cell.ingredient].stats;
    return !std::ranges::equal(cell.values, stats, [&](int32_t value, int32_t stat) {
        return value == stat * cell.share / 100;
    });
}

bool Dishes::IsModified(const Dish& dish) const {
    const auto isOld = [this](const Dish::Cell& cell) { return IsOld(cell); };
    const IngredientId first = dish.FirstIngredient();
    return std::ranges::any_of(dish.rows[0], isOld) || std::ranges::any_of(dish.rows[1], isOld) ||
           (first >= 0 && dish.likings != records.growth[first].likings);
}

std::vector<DishPtr> Dishes::CollectModified() const {
    std::vector<DishPtr> modified = All();
    // Discard leaves contestDish alone, so the dish entered may be off the menu and still has to
    // follow its ingredients.
    if (contestDish && !Contains(modified, contestDish)) {
        modified.push_back(contestDish);
    }
    std::erase_if(modified, [this](const DishPtr& dish) { return !IsModified(*dish); });
    return modified;
}

// Brings each cell up to the present stats and gives the dish the difference as points. Afterwards
// IsModified is false for it.
void Dishes::Refresh(Dish& dish) const {
    DishValues gains{};
    for (std::vector<Dish::Cell>& row : dish.rows) {
        for (Dish::Cell& cell : row) {
            for (int value = 0; cell.IsFilled() && value < DishValueCount; value++) {
                const int32_t now = records.growth[cell.ingredient].stats[value] * cell.share / 100;
                gains[value] += now - cell.values[value];
                cell.values[value] = now;
            }
        }
    }
    for (int value = 0; value < DishValueCount; value++) {
        // Added once for each value, after all cells are summed. AddPoints stops at 0 and keeps
        // levels, so with 3 points left a loss of 5 and then a gain of 5 would end at 5 instead of
        // 3.
        dish.AddPoints(value, gains[value]);
    }
    if (dish.FirstIngredient() >= 0) {
        dish.likings = records.growth[dish.FirstIngredient()].likings;
    }
}

void Dishes::RecomputeScores(Dish& dish) const {
    const auto sum = [](const DishValues& values) {
        return std::accumulate(values.begin(), values.end(), 0);
    };
    for (std::vector<Dish::Cell>& row : dish.rows) {
        for (Dish::Cell& cell : row) {
            if (IsOld(cell)) {
                // The values stay and the share is fitted to them: values that sum to 60 against
                // stats that now sum to 80 make 75 percent. One share stands for all four values,
                // so it is an average.
                cell.share =
                    SafeDiv(sum(cell.values) * 100, sum(records.growth[cell.ingredient].stats));
            }
        }
    }
}

int32_t Dishes::TotalValue(const Dish& dish) const {
    int32_t total = 0;
    // A dish with one ingredient, or with none, leaves nothing to add and gives 0.
    for (const IngredientId ingredient : dish.Ingredients() | std::views::drop(1)) {
        total += records.growth[ingredient].popularity;
    }
    return total;
}

void Dishes::UpdateBest() {
    // The words only go up here, so a best mark outlasts the dish that set it and the season that
    // doubled its price.
    const auto raise = [this](StateWord word, int32_t value) {
        words[word] = std::max(words[word], value);
    };
    for (const DishPtr& dish : All()) {
        raise(StateWord::BestDishA, dish->priceLevel);
        raise(StateWord::BestDishB, GetPrice(*dish));
        raise(StateWord::BestDishC, dish->bonusLevel);
    }
}

void Dishes::UpdatePrices() {
    constexpr int32_t Interval = 40;
    const int32_t tick = ++words[StateWord::RankingTick];
    // The tick is counted in the state words on every call, even when nothing is looked up. The
    // first lookup does not wait for a multiple of 40.
    if (pricesKnown && tick % Interval != 0) {
        return;
    }
    pricesKnown = true;
    std::vector<int32_t> prices;
    for (const DishPtr& dish : All()) {
        prices.push_back(GetPrice(*dish));
    }
    std::ranges::sort(prices);
    lowestPrice = prices.empty() ? 0 : prices[0];
    // Relies on the sorting above to keep the cheapest: 7 of 10 prices. At least one stays, since
    // 70 percent of 1 is cut to 0. An empty menu gets a single 0 here, which gives the division
    // below a divisor.
    prices.resize(std::max<size_t>(1, prices.size() * 70 / 100));
    int32_t sum = 0;
    for (const int32_t price : prices) {
        sum += price;
    }
    averagePrice = sum / static_cast<int32_t>(prices.size());
}

// A new dish loses one tick per call while the phase is BeforeOpening or Open, and stops at 0. In
// other phases it stays as new as it was.
void Dishes::AgeNewDishes() {
    const int32_t phase = words[StateWord::Phase];
    for (const DishPtr& dish : own) {
        if (phase == BeforeOpening || phase == Open) {
            dish->newTicks = std::max(0, dish->newTicks - 1);
        }
    }
}

void Dishes::BeginBusinessDay() {
    for (const DishPtr& dish : All()) {
        dish->dayPlates = 0;
        dish->dayMoney = 0;
    }
}

void Dishes::AddHousePlaces(int32_t count) {
    // A negative count is raised to 0 before the cast, which would otherwise make it a huge size.
    // New places are null.
    houseDishes.resize(houseDishes.size() + static_cast<size_t>(std::max(0, count)));
}

bool Dishes::IsHouseDish(const DishPtr& dish) const {
    return Contains(houseDishes, dish);
}
void Dishes::PutInHousePlace(size_t place, const DishPtr& dish) {
    if (place >= houseDishes.size() || (dish && !IsOnMenu(dish))) {
        return;
    }
    // Must come before the place is overwritten, or what stands there would be lost. With A, B and
    // a free place, putting B into place 0 gives B, A and free. Null is kept out because it would
    // match every free place and fill them all with the dish from here.
    if (dish) {  // from another place: what stands here goes there
        std::ranges::replace(houseDishes, dish, DishPtr(houseDishes[place]));
    }
    houseDishes[place] = dish;
}

bool Dishes::IsMarked(const DishPtr& dish) const {
    return Contains(marked, dish);
}
void Dishes::SetMarked(const DishPtr& dish, bool isMarked) {
    // Taken out first in either case, so that marking a dish twice does not list it twice.
    std::erase(marked, dish);
    if (isMarked && IsOnMenu(dish)) {  // its last plates may outlive a dish
        marked.push_back(dish);
    }
}

// What was stored before is replaced. A dish is listed once for each plate, so several places can
// go to the same dish.
void Dishes::StoreForMorning(size_t places) {
    stored = std::move(leftOver);
    leftOver.clear();
    std::ranges::stable_sort(stored, std::greater<>(),
                             [this](const DishPtr& dish) { return GetPrice(*dish); });
    // The smaller of the two sizes is used because growing the list would add null dishes.
    stored.resize(std::min(places, stored.size()));
}

// Saving turns a dish into its place in savedDishes, adding it when it is first met, so whatever
// names the same dish gets the same number. Loading goes the other way and needs savedDishes to be
// filled already. No dish is -1.
void Dishes::LinkField(FieldStream& fields, DishPtr& dish) {
    int32_t number = -1;
    if (!fields.IsLoading() && dish) {
        number = static_cast<int32_t>(std::ranges::find(savedDishes, dish) - savedDishes.begin());
        if (number == static_cast<int32_t>(savedDishes.size())) {
            savedDishes.push_back(dish);
        }
    }
    fields.Int32(number, {-1, static_cast<int64_t>(savedDishes.size()) - 1});
    if (fields.IsLoading()) {
        dish = number < 0 ? nullptr : savedDishes[number];
    }
}

// Only house dishes have places without a dish.
void Dishes::LinkList(FieldStream& fields, std::vector<DishPtr>& list) {
    fields.List(list, [&](DishPtr& dish) { LinkField(fields, dish); });
    if (&list != &houseDishes) {
        std::erase(list, nullptr);
    }
}

// FinishLoad uses the id of a table dish as an index, so it has to fit the table: with 12
// arrangements the ids go from -1 down to -12. LinkList has taken out nulls before this runs.
void Dishes::CheckIds() const {
    const auto lowest = -static_cast<int32_t>(records.arrangements.size());
    const auto isOwn = [](const DishPtr& dish) { return dish->IsOwn(); };
    const auto isBuiltIn = [&](const DishPtr& dish) {
        return !dish->IsOwn() && dish->id >= lowest;
    };
    if (!std::ranges::all_of(own, isOwn) || !std::ranges::all_of(builtIn, isBuiltIn)) {
        throw DataFormatException("the menu has a dish that cannot be on it");
    }
}

// Each function both writes and reads its section, so the order of calls in it is the layout.
// Section 27 holds the dishes themselves; when saving, every link has to be made before it is
// written, or a dish met later would be missing.
std::vector<SavedSection> Dishes::Sections() {
    return {{17,
             [this](FieldStream& fields) {
                 LinkList(fields, own);
                 LinkList(fields, builtIn);
                 CheckIds();
                 LinkField(fields, contestDish);
                 DishPtr unused;  // the dearest one, which earlier versions kept
                 LinkField(fields, unused);
             }},
            {18, [this](FieldStream& fields) { LinkList(fields, marked); }},
            {22, [this](FieldStream& fields) { LinkList(fields, houseDishes); }},
            {23,
             [this](FieldStream& fields) {
                 int32_t unused = 0;
                 // Of the 13 counts the ninth is dishesMade. The others hold their places and are
                 // dropped when read.
                 for (int i = 0; i < 13; i++) {
                     fields.Count(i == 8 ? dishesMade : unused);
                 }
             }},
            {26,
             [this](FieldStream& fields) {
                 LinkList(fields, leftOver);
                 LinkList(fields, stored);
             }},
            {27,
             [this](FieldStream& fields) {
                 fields.List(savedDishes, [&](DishPtr& dish) {
                     // When loading, a new entry is null and needs a dish to read into. When
                     // saving, the dish is already there.
                     dish = dish ? dish : std::make_shared<Dish>();
                     dish->Fields(fields, static_cast<int32_t>(records.growth.size()));
                 });
             }},
            {28,
             [](FieldStream& fields) {
                 int32_t links = 0;  // between dishes; there are none
                 fields.Int32(links, {0, 0});
             }},
            {SavedSection::Passing, [this](FieldStream& fields) {
                 if (!fields.AtEnd()) {
                     fields.Bool(pricesKnown);
                     fields.Count(lowestPrice, averagePrice);
                 }
             }}};
}

// Runs when all sections are read, as it needs the menu and the records together.
void Dishes::FinishLoad() {
    for (ArrangementRecord& record : records.arrangements) {
        // Rows that the table has got since are not on the saved menu yet.
        if (record.state == ArrangementRecord::Unlocked && !Find(-record.id - 1)) {
            // Locked again, so that UpdateArrangements at the end can give it a dish if its
            // conditions are met.
            record.state = ArrangementRecord::Locked;
        }
    }
    for (const DishPtr& dish : builtIn) {
        // The reverse of the id given in Unlock: -5 leads to record 4. Name and container follow
        // the table, not the save.
        const ArrangementRecord& record = records.arrangements[-dish->id - 1];
        dish->name = record.name;
        dish->container = record.container;
    }
    for (const DishPtr& dish : All()) {
        Refresh(*dish);
        // Keeps the next id above those of all loaded dishes, even if the saved count was lower.
        // Negative ids do not affect it.
        dishesMade = std::max(dishesMade, dish->id);
    }
    UpdateArrangements(false);
}

}  // namespace heron
