/*
 * Leads one new dish from the first ingredient to the menu. Start takes the money and sets the
 * developers to work, and Tick counts the work and says which menu is to open. Invest and
 * AddIngredients answer two of these and move the stage from Beginning to Invested to Complete;
 * Keep then adds the finished dish. What ingredients give travels as sparks: they queue here, a
 * developer makes each one fly, and only when it comes back does it count in `points`. Without a
 * `dish` nothing is in work.
 */
#include "game/simulation/test_kitchen.h"

#include <algorithm>
#include <numeric>

#include "framework/data/codec/data_format_exception.h"
#include "game/characters/action.h"
#include "game/characters/map/map_grid.h"
#include "game/characters/people.h"
#include "game/data/furniture_type.h"
#include "game/data/ingredient_rating.h"
#include "game/data/notices.h"
#include "game/data/record_keeper.h"
#include "game/simulation/dish_name.h"

namespace heron {

namespace {

// Both the wait before a queued spark is due and the time for which a value that has just grown is
// marked.
constexpr int32_t SparkTicks = 20;

int32_t NewDishPrice(const ContainerRecord& container, const GrowthRecord::Variant& variant) {
    return container.price + variant.price;
}

// All that is in a dish besides its first ingredient.
std::vector<TestKitchen::Addition> AdditionsIn(const Dish& dish) {
    std::vector<TestKitchen::Addition> additions;
    for (int32_t row = 0; row < 2; row++) {
        const std::vector<Dish::Cell>& cells = dish.rows[row];
        // Cell 0 of row 0 holds the first ingredient and is passed over; row 1 is taken from its
        // beginning.
        for (int32_t cell = row == 0 ? 1 : 0; cell < static_cast<int32_t>(cells.size()); cell++) {
            if (cells[cell].IsFilled()) {
                additions.push_back({row, cell, cells[cell].ingredient});
            }
        }
    }
    return additions;
}

}  // namespace

Facility* TestKitchen::FindKitchen() const {
    const std::vector<Facility*> kitchens = shop.map.FacilitiesOfKind(FurnitureType::TestKitchen);
    // One that is still being built counts as none here; TryOpenEventEntry tells the two cases
    // apart.
    const auto finished = std::ranges::find_if(kitchens, &Facility::IsFinished);
    return finished == kitchens.end() ? nullptr : *finished;
}

size_t TestKitchen::MostDevelopers() const {
    const std::vector<Facility*> desks = shop.map.FacilitiesOfKind(FurnitureType::NoteDesk);
    // One person can work without any desk, and each finished desk adds one: two desks make three.
    return 1 + static_cast<size_t>(std::ranges::count_if(desks, &Facility::IsFinished));
}

bool TestKitchen::TakeDeskHint() {
    // A reference into the shop's words, so that setting it below makes this a hint given once.
    int32_t& isExplained = shop.words[StateWord::DevelopersExplained];
    const size_t atHome = employees.List().size() - employees.Lent().size();
    // The hint is pointless when a desk already stands, or when there aren't two people at home
    // who could work together.
    if (isExplained != 0 || MostDevelopers() > 1 || atHome < 2) {
        return false;
    }
    isExplained = 1;
    return true;
}

// ---- Beginning ----

bool TestKitchen::CanUse(ContainerId container, IngredientId id) const {
    const GrowthRecord& ingredient = shop.records.growth[id];
    // The variant is part of the test, so Start and VariantOf may dereference it once this has
    // returned true.
    return shop.records.containers[container].state == ContainerRecord::Unlocked &&
           ingredient.state == GrowthRecord::Unlocked && ingredient.HasVariant(container);
}

bool TestKitchen::TryOpenEventEntry() {
    // Returns false so that a refusal can post its event and end the method in one step. The
    // checks run in order and only the first reason is posted.
    const auto refuse = [this](int event, const std::string& text = {}) {
        shop.events.PostEvent(event, text);
        return false;
    };
    const std::vector<CharacterId>& staff = employees.List();
    const auto isAway = [this](CharacterId character) {
        return shop.records.characters[character].state != CharacterRecord::Here;
    };
    // Only an ingredient of row 0 can begin a dish, and one unlocked container that it goes with
    // is enough.
    const auto canBeFirst = [this](const GrowthRecord& ingredient) {
        bool fits = false;
        for (ContainerId container = 0; container < ContainerCount; ++container) {
            fits = fits || (ingredient.row == 0 && CanUse(container, ingredient.id));
        }
        return fits;
    };
    if (dish) {
        return refuse(GameEvent::DishInWork, std::to_string(ProgressPercent()));
    }
    if (FindKitchen() == nullptr) {
        const bool isThere = !shop.map.FacilitiesOfKind(FurnitureType::TestKitchen).empty();
        const bool isAllowed =
            shop.records.Furniture(FurnitureType::TestKitchen).state != FurnitureType::Locked;
        // Three cases: a kitchen is there but unfinished, none is there but it may be bought, or
        // it is still locked.
        return refuse(isThere     ? GameEvent::KitchenNotReady
                      : isAllowed ? GameEvent::KitchenAllowed
                                  : GameEvent::NoKitchen);
    }
    if (staff.empty()) {
        return refuse(GameEvent::NobodyInvents);
    }
    if (std::ranges::all_of(staff, isAway)) {
        return refuse(GameEvent::AllAway);
    }
    return std::ranges::any_of(shop.records.growth, canBeFirst) || refuse(GameEvent::EmptyLarder);
}

int32_t TestKitchen::PriceOf(ContainerId container, IngredientId ingredient) const {
    const auto& variant = shop.records.growth[ingredient].variants.at(container);
    // -1 means that the ingredient doesn't go with the container. Otherwise a container at 300 and
    // a variant at 50 make 350.
    return variant ? NewDishPrice(shop.records.containers[container], *variant) : -1;
}

int32_t TestKitchen::WorkOn(ContainerId container, IngredientId ingredient) const {
    const auto& variant = shop.records.growth[ingredient].variants.at(container);
    return shop.records.containers[container].work + (variant ? variant->work : 0);
}

bool TestKitchen::Start(ContainerId container, IngredientId ingredient,
                        const std::vector<CharacterId>& chosen) {
    if (!TryOpenEventEntry()) {
        return false;
    }
    // TryOpenEventEntry has only found that some ingredient can be used, so the one chosen is
    // tested by itself.
    if (shop.records.growth[ingredient].row != 0 || !CanUse(container, ingredient)) {
        shop.events.PostEvent(GameEvent::NothingToCookWith);
        return false;
    }
    const GrowthRecord::Variant& variant = *shop.records.growth[ingredient].variants[container];
    if (variant.need > shop.words[StateWord::LevelCap]) {
        shop.events.PostEvent(GameEvent::TooHard);
        return false;
    }
    // The count must be exactly 1, so that nobody takes up two places by being named twice.
    const auto isFree = [&](CharacterId character) {
        return employees.IsEmployed(character) &&
               shop.records.characters[character].state == CharacterRecord::Here &&
               std::ranges::count(chosen, character) == 1;
    };
    const int32_t price = PriceOf(container, ingredient);
    // Buy comes last in the chain, so money is taken only when nothing else stands against it.
    if (chosen.empty() || chosen.size() > MostDevelopers() ||
        !std::ranges::all_of(chosen, isFree) || !shop.accounts.Buy(price, Account::Kitchen)) {
        return false;
    }

    // Clears what an earlier dish has left, before the new one is set up.
    Reset();
    const ContainerRecord& record = shop.records.containers[container];
    dish = std::make_shared<Dish>();
    dish->container = container;
    dish->rows[0].resize(record.rowSizes[0]);
    dish->rows[1].resize(record.rowSizes[1]);
    // Only the ingredient is set for now; what it gives is settled in Invest. The name needs it,
    // so it comes before ProposeName.
    dish->rows[0][0].ingredient = ingredient;
    dish->name = ProposeName(*dish);
    workNeeded = WorkOn(container, ingredient);
    developers = chosen;
    SetInventing(true);
    for (const CharacterId character : developers) {
        // The place in the kitchen marks somebody as a developer: whoever loses it is dropped by
        // DropLostDevelopers.
        employees.CallAgent(character).seatPart = FindKitchen();
    }
    shop.events.SetSubject(BestDeveloper());
    shop.events.PostEvent(GameEvent::DishBegun, shop.records.growth[ingredient].name);
    return true;
}

// Doesn't release the people who work on the dish. EndDevelopment does that first, because the
// list of them is emptied here.
void TestKitchen::Reset() {
    SetInventing(false);
    dish.reset();
    developers.clear();
    sparks.clear();
    points = {};
    showTicks = {};
    stage = Beginning;
    invested = 0;
    knowsPoints = false;
    workDone = 0;
    workNeeded = 0;
    shop.words[StateWord::DevelopWait] = 0;
}

void TestKitchen::SetInventing(bool value) {
    shop.people.isInventing = value;
    shop.map.isInventing = value;
}

CharacterId TestKitchen::BestDeveloper() const {
    const auto skill = [this](CharacterId character) {
        const IntList& skills = shop.records.characters[character].skills;
        // The first skill is left out: 9, 2 and 3 count as 5. Of equals, the one chosen first
        // wins.
        return std::reduce(skills.begin() + 1, skills.end());
    };
    const auto best = std::ranges::max_element(developers, {}, skill);
    return best == developers.end() ? CharacterId() : *best;
}

// ---- The work ----

void TestKitchen::DropLostDevelopers() {
    if (!dish) {
        return;
    }
    std::erase_if(developers, [this](CharacterId character) {
        const Agent* person = employees.FindAgent(character);
        // Lost is whoever has no agent in the shop any more or has been taken from the place that
        // Start gave him.
        return person == nullptr || !person->seatPart;
    });
    if (developers.empty()) {
        shop.notices.ShowFloatingText(Notices::General, "Nobody works on the new dish any more.");
        // Nothing is paid back: the price and any invested points are gone with the dish.
        EndDevelopment();
    }
}

std::optional<MenuMode> TestKitchen::Tick() {
    if (!dish) {
        return std::nullopt;
    }
    StepSparks();
    // Stops at the goal. Additions raise the goal, and the work then goes on from where it stood.
    workDone = std::min(workDone + 1, workNeeded);
    if (stage == Beginning) {
        // With 200 needed, the question comes at 150. It is asked again at every tick until Invest
        // moves the stage on.
        if (workDone < workNeeded * 75 / 100) {
            return std::nullopt;
        }
        // Noted before the question is put, so that Invest can tell a player who knew about points
        // before from one who is just learning of them.
        knowsPoints = shop.events.EventSeen(GameEvent::FirstPoints);
        return MenuMode::Invest;
    }
    constexpr int32_t Rest = 10;
    int32_t& wait = shop.words[StateWord::DevelopWait];
    // The rest counts only ticks at which all is ready, and the tenth of them lets the menu open.
    if (!IsReady() || ++wait < Rest) {
        return std::nullopt;
    }
    // Starting over means that an unanswered menu comes again after another ten such ticks.
    wait = 0;
    const bool isComplete = stage == Complete;
    shop.events.PostEvent(isComplete ? GameEvent::DishReady : GameEvent::AdditionsWanted,
                          dish->name);
    return isComplete ? MenuMode::Tasting : MenuMode::Additions;
}

// While somebody works on the dish one spark after the other becomes due. Whoever has his hands
// free makes it fly, and hands it over when it has.
void TestKitchen::StepSparks() {
    std::vector<Agent*> working;
    for (const CharacterId character : developers) {
        Agent* person = employees.FindAgent(character);
        if (person != nullptr && person->activity == Agent::Inventing) {
            working.push_back(person);
        }
    }
    // Only the first spark counts down, and only while somebody is at work. If all have their
    // hands full when it is due, it stays first and goes to the next one who is free.
    if (!sparks.empty() && !working.empty() && --sparks.front().wait <= 0) {
        std::erase_if(working, [](const Agent* person) { return !person->actions.empty(); });
        if (!working.empty()) {
            const auto choice = shop.random.NextInt(static_cast<int32_t>(working.size()));
            const Spark& spark = sparks.front();
            working[static_cast<size_t>(choice)]->QueueAction(
                act::Sparkle{.value = spark.value, .amount = spark.amount});
            sparks.erase(sparks.begin());
        }
    }
    for (int32_t& ticks : showTicks) {
        ticks = std::max(0, ticks - 1);
    }
    // Takes the sparks out of the shared list while reading it, so that none is counted twice. It
    // comes after the countdown above, so a new mark gets its full time.
    for (const People::Spark& spark : std::exchange(shop.people.sparks, {})) {
        points.at(spark.value) += spark.amount;
        showTicks[spark.value] = SparkTicks;
    }
}

bool TestKitchen::IsReady() const {
    const auto isBusy = [this](CharacterId character) {
        const Agent* person = employees.FindAgent(character);
        return person != nullptr && person->activity == Agent::Inventing &&
               !person->actions.empty();
    };
    // The work alone isn't enough: no spark may be queued or in somebody's hands, and the last
    // mark must have run out, or the menu would open before all points have arrived.
    return workDone >= workNeeded && sparks.empty() && std::ranges::none_of(developers, isBusy) &&
           showTicks == DishValues{};
}

int32_t TestKitchen::ProgressPercent() const {
    // Stays at 99 even when the work is done, as the dish isn't finished by that. 50 of 200 give
    // 24. The 1 keeps the division from failing when no work is needed.
    return dish ? workDone * 99 / std::max(1, workNeeded) : 0;
}

// The cell knows what it will give; the dish gets it as sparks.
void TestKitchen::PutIn(int32_t row, int32_t cell, IngredientId ingredient, int32_t share) {
    // FillCell works on a copy and only the cell is taken back. Anything else that it changes in
    // the dish stays out, since the points come through the sparks.
    Dish filled = *dish;
    shop.dishes.FillCell(filled, row, cell, ingredient, share);
    dish->rows[row][cell] = filled.rows[row][cell];
    for (int32_t value = 0; value < DishValueCount; value++) {
        AddSpark(value, dish->rows[row][cell].values[value]);
    }
}

void TestKitchen::AddSpark(int32_t value, int32_t amount) {
    // A value that gives nothing or takes something away makes no spark.
    if (amount > 0) {
        sparks.push_back({value, amount, SparkTicks});
    }
}

// ---- Points and additions ----

std::optional<Development> TestKitchen::Invest(int32_t amount) {
    // Refused before anything is changed or paid. An amount of 0 is allowed and still moves the
    // stage on.
    if (!dish || stage != Beginning || amount < 0 || amount > shop.accounts.Points()) {
        return std::nullopt;
    }
    const IngredientId first = dish->FirstIngredient();
    const GrowthRecord& ingredient = shop.records.growth[first];
    const bool inSeason = shop.keeper.InSeason(ingredient);
    const int32_t ideas = employees.TeamScore(developers, CharacterRecord::Ideas);
    const Development result = ComputeDevelopment(shop.random, ingredient, inSeason, ideas, amount);
    const DishForecast forecast =
        ForecastDish(ingredient.variants[dish->container]->need, ideas, inSeason);
    // Places the grade between the two ends of the forecast: from 60 to 120, grade 50 gives 90.
    // Grades above 100 count as 100.
    const int32_t share =
        forecast.lowest + (forecast.highest - forecast.lowest) * std::min(result.grade, 100) / 100;

    shop.accounts.AddPoints(-amount);
    invested = amount;
    stage = Invested;
    PutIn(0, 0, first, share);
    // Ranks the values by how strong the ingredient is in them. If its two highest stats are 8 at
    // index 1 and 5 at index 2, mainGain goes to value 1 and secondGain to value 2; of equals, the
    // lower index comes first.
    std::array<int32_t, DishValueCount> order{};
    std::iota(order.begin(), order.end(), 0);
    std::ranges::stable_sort(order, std::greater<>(),
                             [&](int32_t value) { return ingredient.stats[value]; });
    AddSpark(order[0], result.mainGain);
    AddSpark(order[1], result.secondGain);

    // One lesson for each dish. The first one may have come with the question.
    if (amount > 0 && !shop.events.PostFirst(GameEvent::FirstPoints) && knowsPoints) {
        shop.events.PostFirst(GameEvent::MorePoints);
    }
    return result;
}

// Tells the grade for an amount without spending it. There must be a dish in work.
int32_t TestKitchen::GradeOf(int32_t amount) const {
    const GrowthRecord& ingredient = shop.records.growth[dish->FirstIngredient()];
    return DevelopmentGrade(ingredient, shop.keeper.InSeason(ingredient),
                            employees.TeamScore(developers, CharacterRecord::Ideas), amount);
}

const GrowthRecord::Variant* TestKitchen::VariantOf(const Addition& addition) const {
    const RecordList<GrowthRecord>& all = shop.records.growth;
    // The order matters: the dish and the ingredient's row are tested before either is used as an
    // index. A row that matches the ingredient's own is also one that the dish has.
    const bool exists = dish && shop.records.HasRow(TableId::Growth, addition.ingredient) &&
                        addition.row == all[addition.ingredient].row && addition.cell >= 0 &&
                        addition.cell < static_cast<int32_t>(dish->rows[addition.row].size());
    // A filled cell is refused, so neither the first ingredient nor an earlier addition can be
    // replaced.
    return exists && !dish->rows[addition.row][addition.cell].IsFilled() &&
                   CanUse(dish->container, addition.ingredient)
               ? &*all[addition.ingredient].variants[dish->container]
               : nullptr;
}

int32_t TestKitchen::PriceOf(const std::vector<Addition>& chosen) const {
    int32_t price = 0;
    for (const Addition& addition : chosen) {
        const GrowthRecord::Variant* variant = VariantOf(addition);
        // What can't be added costs nothing here; AddIngredients has refused such a choice before
        // it asks for the price.
        price += variant == nullptr ? 0 : variant->price;
    }
    return price;
}

bool TestKitchen::AddIngredients(const std::vector<Addition>& chosen) {
    int32_t need = 0;
    for (const Addition& addition : chosen) {
        const GrowthRecord::Variant* variant = VariantOf(addition);
        const auto isSamePlace = [&](const Addition& other) {
            return other.row == addition.row && other.cell == addition.cell;
        };
        // The addition finds itself too, so more than 1 means that two are meant for the same
        // cell.
        if (variant == nullptr || std::ranges::count_if(chosen, isSamePlace) > 1) {
            return false;
        }
        need += variant->need;
    }
    // Asked for before the cells are filled, because VariantOf finds nothing for a filled one.
    const int32_t price = PriceOf(chosen);
    // The needs are added up: 3 and 4 ask for a level cap of 7. Choosing nothing is allowed and
    // costs nothing; it only completes the stage.
    if (!dish || stage != Invested || need > shop.words[StateWord::LevelCap] ||
        (!chosen.empty() && !shop.accounts.Buy(price, Account::Kitchen))) {
        return false;
    }
    stage = Complete;
    if (chosen.empty()) {
        return true;
    }
    for (const Addition& addition : chosen) {
        // The variant has to be read before PutIn fills its cell. The added work puts off the
        // tasting.
        workNeeded += VariantOf(addition)->work;
        PutIn(addition.row, addition.cell, addition.ingredient, ShareOf(addition));
    }
    // Proposed anew, now that all additions are in.
    dish->name = ProposeName(*dish);
    shop.events.SetSubject(BestDeveloper());
    shop.events.PostEvent(GameEvent::AdditionsMade, dish->name);
    return true;
}

// How well an addition goes with the first ingredient decides what it gives; the player then knows.
int32_t TestKitchen::ShareOf(const Addition& addition) {
    // Pairings run from -2 to 2 and are moved up by 2 to make an index: a pairing of 1 is entry 3,
    // so 125 percent.
    constexpr std::array<int32_t, 5> AffinityPercent = {50, 75, 100, 125, 150};
    if (addition.row == 0) {
        return Dishes::UsualShare(*dish, addition.row, addition.cell, addition.ingredient);
    }
    GrowthRecord& first = shop.records.growth[dish->FirstIngredient()];
    // Marks the pairing as known in the records, so this is not a mere question and must be called
    // only for additions that are really made.
    first.pairMarks.at(addition.ingredient) = true;
    return AffinityPercent.at(first.pairList[addition.ingredient] + 2);
}

// ---- The result ----

DishPtr TestKitchen::FinishedDish() const {
    if (!dish) {
        return nullptr;
    }
    // A copy, so that the result can be looked at as often as wanted without the points being
    // added to the dish in work.
    auto finished = std::make_shared<Dish>(*dish);
    const GrowthRecord& first = shop.records.growth[dish->FirstIngredient()];
    finished->likings = first.likings;
    // The total is that of the dish in work, before the developers' points are added to the copy.
    finished->popularity += first.popularity + shop.dishes.TotalValue(*dish);
    for (int value = 0; value < DishValueCount; value++) {
        finished->AddPoints(value, points[value]);
    }
    shop.dishes.Refresh(*finished);  // an ingredient may have got better meanwhile
    finished->name = ProposeName(*finished);
    return finished;
}

std::string TestKitchen::ProposeName(const Dish& invented) const {
    return ProposeDishName(invented, shop.records, shop.dishes);
}

bool TestKitchen::Keep(const std::string& name, const DishPtr& replaced) {
    // A dish that is to be replaced must be one of the shop's own and on the menu. Without one,
    // there must be room for one more.
    const bool hasRoom = replaced ? replaced->IsOwn() && shop.dishes.IsOnMenu(replaced)
                                  : shop.dishes.Own().size() < Dishes::MostOwnDishes;
    if (!dish || stage != Complete || !hasRoom) {
        return false;
    }
    if (replaced) {
        // Thrown away only after all checks, so a refusal costs the player nothing.
        shop.dishes.Discard(replaced);
    }
    // Has to be made before EndDevelopment, which drops the dish and its points.
    const DishPtr finished = FinishedDish();
    finished->name = name;
    shop.dishes.Add(finished);
    EndDevelopment();
    return true;
}

void TestKitchen::EndDevelopment() {
    for (const CharacterId character : developers) {
        if (Agent* person = employees.FindAgent(character)) {
            person->seatPart = nullptr;
            person->ClearActions();
        }
    }
    // Sparks that have come back but weren't counted yet would otherwise go to the next dish.
    shop.people.sparks.clear();
    Reset();
}

std::vector<SavedSection> TestKitchen::Sections() {
    return {{14, [this](FieldStream& fields) {
                 bool isInWork = dish != nullptr;
                 fields.Bool(isInWork);
                 if (fields.IsLoading()) {
                     // The dish must exist before Fields, which reads into it.
                     dish = isInWork ? std::make_shared<Dish>() : nullptr;
                     SetInventing(isInWork);
                 }
                 if (isInWork) {
                     Fields(fields);
                 }
             }}};
}

void TestKitchen::Fields(FieldStream& fields) {
    constexpr FieldStream::Range Values{0, DishValueCount - 1};
    const auto ingredients = static_cast<int32_t>(shop.records.growth.size());
    dish->Fields(fields, ingredients);
    // Checked as soon as the dish is read, because Invest dereferences this variant without
    // asking.
    if (dish->FirstIngredient() < 0 ||
        !shop.records.growth[dish->FirstIngredient()].HasVariant(dish->container)) {
        throw DataFormatException("the dish in work has no main ingredient");
    }
    fields.List(developers, [&](CharacterId& character) {
        fields.Int32(character, {0, static_cast<int64_t>(shop.records.characters.size()) - 1});
    });
    // On loading, what is read into this list is dropped, as the dish has brought its cells
    // already. It still has to be read to reach the fields behind it.
    std::vector<Addition> additions = AdditionsIn(*dish);  // the dish has them too
    fields.List(additions, [&](Addition& addition) {
        int32_t length = 3;
        // Each addition is written with its length in front, and any other length than 3 is
        // refused on loading.
        fields.Int32(length, {length, length});
        fields.Int32(addition.row, addition.cell, addition.ingredient);
    });
    // A third row of values that the format has; it is written as zeros and not kept on loading.
    DishValues unused{};
    for (DishValues* row : {&points, &showTicks, &unused}) {
        for (int32_t& value : *row) {
            fields.Count(value);
        }
    }
    for (const std::vector<Dish::Cell>& row : dish->rows) {
        for (int value = 0; value < DishValueCount; value++) {
            // Worked out from the cells for writing; on loading the number read is not kept.
            int32_t sum = 0;  // what the row gives
            for (const Dish::Cell& cell : row) {
                sum += cell.values[value];
            }
            fields.Int32(sum);
        }
    }
    fields.List(sparks, [&](Spark& spark) {
        // The value is used as an index into `points` when the spark has flown, so its range is
        // checked here.
        fields.Int32(spark.value, Values);
        fields.Int32(spark.amount, {0, 1000000, true});
        fields.Count(spark.wait);
    });
    fields.Int32(stage, {Beginning, Complete});
    fields.Int32(invested);
    fields.Int32(workDone, {0, 1000000, true});
    fields.Int32(workNeeded, {0, 1000000, true});
}

}  // namespace heron
