#pragma once

#include <vector>

#include "game/data/dish.h"
#include "game/data/records.h"

namespace heron {

// The menu of the shop, and the dishes that lie in its cold store.
class Dishes {
  public:
    static constexpr size_t MostOwnDishes = 30;
    static constexpr int32_t TicksNew = 1200;

    Dishes(Records& allRecords, StateWords& stateWords, GameCalendar& gameCalendar,
           Notices& shopNotices);

    // The menu of the first day. Call it when the records have been reset.
    void Reset();

    // The menu. Both lists go by id from high to low.
    const std::vector<DishPtr>& Own() const { return own; }
    const std::vector<DishPtr>& BuiltIn() const { return builtIn; }
    std::vector<DishPtr> All() const;  // own dishes first
    DishPtr Find(int32_t id) const;    // none when it is not on the menu

    // A dish of this container with the first places of its rows filled; it is not on the menu yet.
    // Ingredients that find no place are left out and logged.
    DishPtr Make(int32_t container, const std::vector<int32_t>& ingredients) const;

    // Puts a dish of the test kitchen on the menu. It gets the next free id.
    void Add(const DishPtr& dish);
    // Takes an own dish off the menu, the house dishes and the store.
    void Discard(const DishPtr& dish);

    // Built-in dishes whose container and first ingredient are there now. Runs by itself when
    // something has been unlocked, see Update.
    void UpdateArrangements(bool announce);
    void Unlock(ArrangementRecord& record, bool announce);
    // What follows from changed records. Call it before each script.
    void Update();

    // Prices hold for today: ingredients in season cost twice as much.
    bool InSeason(const Dish& dish) const;
    int32_t GetPrice(const Dish& dish) const;

    // Fills a cell with its ingredient's present values.
    void FillCell(Dish& dish, int row, size_t cell, int32_t ingredient, int32_t share) const;

    // Dishes whose ingredients have changed since. Refreshing takes the new values over.
    bool IsModified(const Dish& dish) const;
    std::vector<DishPtr> CollectModified() const;
    void Refresh(Dish& dish);

    // The dearest dish; there always is one.
    const DishPtr& Best() const { return best; }
    void UpdateBest();

    // Every 40 ticks, and on the first: what dishes cost today.
    void UpdatePrices();
    int32_t LowestPrice() const { return lowestPrice; }
    int32_t AveragePrice() const { return averagePrice; }

    void AgeNewDishes();      // one tick
    void BeginBusinessDay();  // nothing sold yet

    // Dishes that cooks prefer. A dish stands in one slot at most; free slots are empty.
    std::vector<DishPtr> houseDishes;
    void AddHouseSlots(int32_t count);
    bool IsHouseDish(const DishPtr& dish) const;

    // Dishes whose plates stand on a small stand.
    std::vector<DishPtr> marked;
    bool IsMarked(const DishPtr& dish) const;

    DishPtr contestDish;  // entered in a contest, or none

    // Dishes of plates that were left over today, and those kept for the morning.
    std::vector<DishPtr> leftOver;
    std::vector<DishPtr> stored;
    void StoreForMorning(size_t places);  // the dearest of `leftOver`, which is empty then

    // A save holds each dish once. Everything that names a dish stores its number with LinkField.
    // Call BeginSave before the first section is written.
    void BeginSave() { savedDishes.clear(); }
    void LinkField(FieldStream& fields, DishPtr& dish);

    std::vector<SavedSection> Sections();

  private:
    void LinkList(FieldStream& fields, std::vector<DishPtr>& list);
    void NoteBests();

    Records& records;
    StateWords& words;
    GameCalendar& calendar;
    Notices& notices;
    std::vector<DishPtr> own;
    std::vector<DishPtr> builtIn;
    DishPtr best;
    int32_t dishesMade = 0;
    int32_t lowestPrice = 0;
    int32_t averagePrice = 0;
    bool pricesKnown = false;
    std::vector<DishPtr> savedDishes;
};

}  // namespace heron
