#pragma once

#include <functional>
#include <vector>

#include "game/data/dish.h"
#include "game/data/record_tables.h"
#include "game/data/saved_section.h"
#include "game/data/state_words.h"

namespace heron {

class Notices;

class RecordKeeper;

// The menu of the shop, and the dishes that lie in its cold store.
class Dishes {
  public:
    static constexpr size_t MostOwnDishes = 30;
    static constexpr int32_t TicksNew = 1200;

    Dishes(RecordKeeper& recordKeeper, StateWords& stateWords, Notices& shopNotices);

    // The menu of the first day. The records have to be reset before.
    void Reset();

    // The menu: dishes of the test kitchen and those of the tables, each by id from high to low.
    const std::vector<DishPtr>& Own() const { return own; }
    const std::vector<DishPtr>& BuiltIn() const { return builtIn; }
    std::vector<DishPtr> All() const;  // own dishes first
    DishPtr Find(int32_t id) const;    // none when it is not on the menu
    bool IsOnMenu(const DishPtr& dish) const;

    // A dish with these ingredients, each in the first free place of its row. It is not on the
    // menu. What finds no place is left out and logged.
    DishPtr Make(ContainerId container, const std::vector<IngredientId>& ingredients) const;
    // Puts an ingredient into a place; the dish gets this percentage of its values as points.
    void FillCell(Dish& dish, int row, size_t cell, IngredientId ingredient, int32_t share) const;
    // What an ingredient gives when it is added to a dish that is made by the usual rules.
    static int32_t UsualShare(const Dish& dish, int row, size_t cell, IngredientId ingredient);

    // Puts a new dish of the test kitchen on the menu and gives it its id. With MostOwnDishes
    // there, std::invalid_argument: another one has to go first.
    void Add(const DishPtr& dish);
    // Takes an own dish off the menu, out of the store and from the marked dishes.
    void Discard(const DishPtr& dish);
    std::function<void(const DishPtr&)> onDiscard;  // for those who wait for it

    // Gives an own dish of the menu another name, as Dish::Rename does.
    bool Rename(const DishPtr& dish, const std::string& name) const;

    // Dishes of the tables come by themselves as soon as their container and their first ingredient
    // are there. Call Update before each script and once a tick.
    void Update();
    void Unlock(ArrangementRecord& record, bool announce);

    // A dish is in season with its first ingredient, and then costs twice as much.
    bool InSeason(const Dish& dish) const;
    int32_t GetPrice(const Dish& dish) const;
    static int32_t PriceOfLevel(int32_t level, bool inSeason = false);  // `priceLevel` + 1

    // Ingredients get better. A dish follows when it is refreshed; its levels only rise.
    bool IsModified(const Dish& dish) const;
    std::vector<DishPtr> CollectModified() const;
    void Refresh(Dish& dish) const;
    // The other way round: what share of its ingredient each place that has changed holds now.
    void RecomputeScores(Dish& dish) const;

    // How popular its additions make a dish: all but the first ingredient.
    int32_t TotalValue(const Dish& dish) const;

    // Notes how far any dish has ever come; once a frame.
    void UpdateBest();

    // What dishes cost today; looked up on the first tick and on each 40th.
    void UpdatePrices();
    int32_t LowestPrice() const { return lowestPrice; }
    int32_t AveragePrice() const { return averagePrice; }  // of the cheaper 70 percent

    void AgeNewDishes();      // once a tick
    void BeginBusinessDay();  // nothing eaten yet

    // House dishes, which cooks prefer: a dish stands in one place at most, free places are null.
    const std::vector<DishPtr>& HouseDishes() const { return houseDishes; }
    void AddHousePlaces(int32_t count);
    bool IsHouseDish(const DishPtr& dish) const;
    // None frees the place. A dish that stands in another one changes places with what stands here.
    void PutInHousePlace(size_t place, const DishPtr& dish);

    // Dishes whose plates stand on a small stand.
    bool IsMarked(const DishPtr& dish) const;
    void SetMarked(const DishPtr& dish, bool isMarked);

    DishPtr contestDish;  // entered in a contest, or none

    // The dish of each plate that was left over today, and of those kept for the morning.
    std::vector<DishPtr> leftOver;
    std::vector<DishPtr> stored;
    void StoreForMorning(size_t places);  // the dearest of `leftOver`

    // A save holds each dish once, and everything that names one stores its number with LinkField.
    // BeginSave comes before the first section is written, FinishLoad when all have been read.
    void BeginSave() { savedDishes.clear(); }
    void LinkField(FieldStream& fields, DishPtr& dish);
    void FinishLoad();

    std::vector<SavedSection> Sections();

  private:
    void LinkList(FieldStream& fields, std::vector<DishPtr>& list);
    void CheckIds() const;
    bool IsOld(const Dish::Cell& cell) const;  // its ingredient has got better since
    void UpdateArrangements(bool announce);
    static void Insert(std::vector<DishPtr>& list, const DishPtr& dish);

    RecordTables& records;
    RecordKeeper& keeper;
    StateWords& words;
    Notices& notices;
    std::vector<DishPtr> own;
    std::vector<DishPtr> builtIn;
    std::vector<DishPtr> houseDishes;
    std::vector<DishPtr> marked;
    int32_t dishesMade = 0;
    int32_t lowestPrice = 0;
    int32_t averagePrice = 0;
    bool pricesKnown = false;
    std::vector<DishPtr> savedDishes;
};

}  // namespace heron
