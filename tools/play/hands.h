#pragma once

#include <vector>

#include "game/simulation/world.h"

namespace heron {

// How somebody does in his shop what he has decided. Each operation answers whether it is done; it
// costs nothing when it is not possible.
class Hands {
  public:
    Hands() = default;
    virtual ~Hands() = default;
    Hands(const Hands&) = delete;
    Hands& operator=(const Hands&) = delete;

    // ---- The house ----

    virtual bool Place(int32_t type, int32_t direction, CellPos cell) = 0;
    virtual bool LayLane(int32_t type, const IntRect& area) = 0;  // or LanePlanner::TakeAway
    virtual bool OpenLand(CellPos plot) = 0;
    virtual bool Assign(Facility& station, int32_t employee) = 0;

    // ---- Money and points ----

    virtual bool Buy(int32_t item) = 0;
    virtual bool UseOnDish(int32_t item, const DishPtr& dish) = 0;  // on its first ingredient
    virtual bool UseOnThing(int32_t item, int32_t type) = 0;
    virtual bool StartCampaign(int32_t campaign, int32_t helper) = 0;  // -1: nobody is needed
    virtual bool Train(int32_t ingredient) = 0;
    virtual bool EnterContest(int32_t contest, const DishPtr& dish) = 0;

    // ---- Dishes ----

    virtual bool PutInHousePlace(size_t place, const DishPtr& dish) = 0;
    virtual bool StartDish(int32_t container, int32_t ingredient,
                           const std::vector<int32_t>& developers) = 0;

    // ---- In the windows that ask for it ----

    virtual bool Hire(int32_t applicant, int32_t dismissed) = 0;  // who makes room for him, or -1
    virtual bool Invest(int32_t points) = 0;
    virtual bool AddIngredients(const std::vector<TestKitchen::Addition>& additions) = 0;
    virtual bool KeepDish(const DishPtr& replaced) = 0;
};

// Calls the rules, as the menus of the game do.
class RuleHands : public Hands {
  public:
    explicit RuleHands(World& shopWorld) : world(shopWorld) {}

    bool Place(int32_t type, int32_t direction, CellPos cell) override;
    bool LayLane(int32_t type, const IntRect& area) override;
    bool OpenLand(CellPos plot) override;
    bool Assign(Facility& station, int32_t employee) override;

    bool Buy(int32_t item) override;
    bool UseOnDish(int32_t item, const DishPtr& dish) override;
    bool UseOnThing(int32_t item, int32_t type) override;
    bool StartCampaign(int32_t campaign, int32_t helper) override;
    bool Train(int32_t ingredient) override;
    bool EnterContest(int32_t contest, const DishPtr& dish) override;

    bool PutInHousePlace(size_t place, const DishPtr& dish) override;
    bool StartDish(int32_t container, int32_t ingredient,
                   const std::vector<int32_t>& developers) override;

    bool Hire(int32_t applicant, int32_t dismissed) override;
    bool Invest(int32_t points) override;
    bool AddIngredients(const std::vector<TestKitchen::Addition>& additions) override;
    bool KeepDish(const DishPtr& replaced) override;

  private:
    World& world;
};

}  // namespace heron
