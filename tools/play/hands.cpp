#include "tools/play/hands.h"

namespace heron {

// ---- The house ----

bool RuleHands::Place(int32_t type, int32_t frame, CellPos cell) {
    world.events.PostFirst(GameEvent::OpenedBuild);
    return world.building.Place(type, frame, cell);
}

bool RuleHands::LayLane(int32_t type, const IntRect& area) {
    world.events.PostFirst(GameEvent::OpenedBuild);
    return world.building.LayLane(type, area);
}

bool RuleHands::OpenLand(CellPos cell) {
    Facility* plot = world.map.cells.FacilityAt(cell);
    return plot != nullptr && world.building.OpenLand(*plot);
}

bool RuleHands::Assign(Facility& station, CharacterId employee) {
    world.employees.AssignWorker(station, employee);
    return true;
}

// ---- Money and points ----

bool RuleHands::Buy(ItemId item) {
    world.events.PostFirst(GameEvent::OpenedMarket);
    world.events.PostFirst(GameEvent::LeftMarket);
    return world.market.Buy(item);
}

bool RuleHands::UseOnDish(ItemId item, const DishPtr& dish) {
    return world.market.UseOnFood(item, dish->FirstIngredient()).has_value();
}

bool RuleHands::UseOnThing(ItemId item, int32_t type) {
    return world.market.UseOnThing(item, type).has_value();
}

bool RuleHands::StartCampaign(CampaignId campaign, CharacterId helper) {
    const bool isStarted = world.campaigns.StartCampaign(campaign, helper);
    if (isStarted) {
        world.events.PostFirst(GameEvent::LeftCampaigns);
    }
    return isStarted;
}

bool RuleHands::Train(IngredientId ingredient) {
    return RaiseIngredient(world.shop, ingredient).has_value();
}

bool RuleHands::EnterContest(ContestId contest, const DishPtr& dish) {
    world.events.PostFirst(GameEvent::OpenedContestDish);
    return world.contests.Enter(contest, dish);
}

// ---- Dishes ----

bool RuleHands::PutInHousePlace(size_t place, const DishPtr& dish) {
    world.events.PostFirst(GameEvent::OpenedHouseDishes);
    world.dishes.PutInHousePlace(place, dish);
    return true;
}

bool RuleHands::StartDish(ContainerId container, IngredientId ingredient,
                          const std::vector<CharacterId>& developers) {
    world.events.PostFirst(GameEvent::OpenedMainIngredient);
    world.events.PostFirst(GameEvent::OpenedStartDish);
    return world.testKitchen.Start(container, ingredient, developers);
}

// ---- In the windows that ask for it ----

bool RuleHands::Hire(CharacterId applicant, CharacterId dismissed) {
    return (dismissed == -1 || world.employees.DismissStaff(dismissed)) &&
           world.employees.HireStaff(applicant);
}

bool RuleHands::Invest(int32_t points) {
    return world.testKitchen.Invest(points).has_value();
}

bool RuleHands::AddIngredients(const std::vector<TestKitchen::Addition>& additions) {
    return world.testKitchen.AddIngredients(additions) || world.testKitchen.AddIngredients({});
}

bool RuleHands::KeepDish(const DishPtr& replaced) {
    const DishPtr finished = world.testKitchen.FinishedDish();
    const bool isKept = world.testKitchen.Keep(finished->name, replaced);
    if (!isKept) {
        world.testKitchen.EndDevelopment();
    }
    return isKept;
}

}  // namespace heron
