#pragma once

#include <optional>
#include <vector>

#include "game/data/growth_record.h"
#include "game/data/menu_mode.h"
#include "game/simulation/development.h"
#include "game/simulation/employees.h"

namespace heron {

// The dish that is being invented. Employees work on it in the test kitchen, by day; what they find
// rises as sparks and makes the dish better. The player is asked three times: for points, for
// further ingredients, and for the dish's name.
class TestKitchen {
  public:
    TestKitchen(Shop& allParts, Employees& shopStaff) : shop(allParts), employees(shopStaff) {}

    void Reset();

    // ---- The player begins ----

    // Whether a dish can be begun now. If not, an event tells why.
    bool TryOpenEventEntry();
    size_t MostDevelopers() const;  // one more for each note desk
    bool TakeDeskHint();            // true once: others could help, but there is no desk for them
    int32_t PriceOf(ContainerId container,
                    IngredientId ingredient) const;  // -1 = does not go into it
    int32_t WorkOn(ContainerId container, IngredientId ingredient) const;  // ticks, at least
    // False, and nothing happens, when something is missing; an event or the price tells what.
    bool Start(ContainerId container, IngredientId ingredient,
               const std::vector<CharacterId>& developers);

    // ---- It goes on by itself ----

    // Whoever has lost his place leaves the development, and with the last one it ends.
    void DropLostDevelopers();
    // The window that it then needs, if any. It opens once whoever announces it has spoken.
    std::optional<MenuMode> Tick();

    const DishPtr& InWork() const { return dish; }       // none when nothing is being invented
    int32_t ProgressPercent() const;                     // 0 to 99
    const DishValues& Points() const { return points; }  // found so far
    const std::vector<CharacterId>& Developers() const { return developers; }

    // ---- The player is asked ----

    // What the dish waits for now or, while it is worked on, next.
    bool WantsPoints() const { return dish && stage == Beginning; }
    bool WantsAdditions() const { return dish && stage == Invested; }
    bool WantsName() const { return dish && stage == Complete; }

    // Points that he puts in, once.
    std::optional<Development> Invest(int32_t amount);
    int32_t GradeOf(int32_t amount) const;  // the grade that these would give

    // Further ingredients for free places. All are paid at once; with none the dish is soon ready.
    struct Addition {
        int32_t row = 0;
        int32_t cell = 0;
        IngredientId ingredient = -1;
    };
    int32_t PriceOf(const std::vector<Addition>& additions) const;
    bool AddIngredients(const std::vector<Addition>& additions);

    // The dish as it will be on the menu, under the name that its ingredients suggest.
    DishPtr FinishedDish() const;
    // Puts it on the menu. When that is full another dish has to go; else false, and nothing
    // happens.
    bool Keep(const std::string& name, const DishPtr& replaced = nullptr);
    void EndDevelopment();  // the dish is gone unless it was kept

    std::vector<SavedSection> Sections();

  private:
    enum Stage : int32_t { Beginning, Invested, Complete };

    struct Spark {
        int32_t value = 0;
        int32_t amount = 0;
        int32_t wait = 0;  // ticks
    };

    bool CanUse(ContainerId container, IngredientId ingredient) const;
    Facility* FindKitchen() const;
    void SetInventing(bool value);
    CharacterId BestDeveloper() const;
    std::string ProposeName(const Dish& invented) const;
    const GrowthRecord::Variant* VariantOf(const Addition& addition) const;
    int32_t ShareOf(const Addition& addition);
    void PutIn(int32_t row, int32_t cell, IngredientId ingredient, int32_t share);
    void AddSpark(int32_t value, int32_t amount);
    void StepSparks();
    bool IsReady() const;
    void Fields(FieldStream& fields);

    Shop& shop;
    Employees& employees;

    DishPtr dish;
    std::vector<CharacterId> developers;
    std::vector<Spark> sparks;  // still to come
    DishValues points{};
    DishValues showTicks{};  // since a value has grown
    int32_t stage = Beginning;
    int32_t invested = 0;      // only saved
    bool knowsPoints = false;  // the player did, when he was asked for them
    int32_t workDone = 0;      // ticks
    int32_t workNeeded = 0;
};

}  // namespace heron
