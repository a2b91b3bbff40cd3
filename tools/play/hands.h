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

    virtual bool Place(int32_t type, int32_t frame, CellPos cell) = 0;
    virtual bool LayLane(int32_t type, const IntRect& area) = 0;  // or LanePlanner::TakeAway
    virtual bool OpenLand(CellPos plot) = 0;
    virtual bool Assign(Facility& station, CharacterId employee) = 0;

    // ---- Money and points ----

    virtual bool Buy(ItemId item) = 0;
    virtual bool UseOnDish(ItemId item, const DishPtr& dish) = 0;  // on its first ingredient
    virtual bool UseOnThing(ItemId item, int32_t type) = 0;
    virtual bool StartCampaign(CampaignId campaign,
                               CharacterId helper) = 0;  // -1: nobody is needed
    virtual bool Train(IngredientId ingredient) = 0;
    virtual bool EnterContest(ContestId contest, const DishPtr& dish) = 0;

    // ---- Dishes ----

    virtual bool PutInHousePlace(size_t place, const DishPtr& dish) = 0;
    virtual bool StartDish(ContainerId container, IngredientId ingredient,
                           const std::vector<CharacterId>& developers) = 0;

    // ---- In the windows that ask for it ----

    virtual bool Hire(CharacterId applicant,
                      CharacterId dismissed) = 0;  // who makes room for him, or -1
    virtual bool Invest(int32_t points) = 0;
    virtual bool AddIngredients(const std::vector<TestKitchen::Addition>& additions) = 0;
    virtual bool KeepDish(const DishPtr& replaced) = 0;
};

// Calls the rules, as the menus of the game do.
class RuleHands : public Hands {
  public:
    explicit RuleHands(World& shopWorld) : world(shopWorld) {}

    bool Place(int32_t type, int32_t frame, CellPos cell) override;
    bool LayLane(int32_t type, const IntRect& area) override;
    bool OpenLand(CellPos plot) override;
    bool Assign(Facility& station, CharacterId employee) override;

    bool Buy(ItemId item) override;
    bool UseOnDish(ItemId item, const DishPtr& dish) override;
    bool UseOnThing(ItemId item, int32_t type) override;
    bool StartCampaign(CampaignId campaign, CharacterId helper) override;
    bool Train(IngredientId ingredient) override;
    bool EnterContest(ContestId contest, const DishPtr& dish) override;

    bool PutInHousePlace(size_t place, const DishPtr& dish) override;
    bool StartDish(ContainerId container, IngredientId ingredient,
                   const std::vector<CharacterId>& developers) override;

    bool Hire(CharacterId applicant, CharacterId dismissed) override;
    bool Invest(int32_t points) override;
    bool AddIngredients(const std::vector<TestKitchen::Addition>& additions) override;
    bool KeepDish(const DishPtr& replaced) override;

  private:
    World& world;
};

}  // namespace heron
