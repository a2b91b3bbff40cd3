#include "tools/play/hands.h"

namespace heron {

// ---- The house ----

bool RuleHands::Place(int32_t type, int32_t direction, CellPos cell) {
    world.events.PostFirst(GameEvent::OpenedBuild);
    return world.building.Place(type, direction, cell);
}

bool RuleHands::LayLane(int32_t type, const IntRect& area) {
    world.events.PostFirst(GameEvent::OpenedBuild);
    return world.building.LayLane(type, area);
}

bool RuleHands::OpenLand(CellPos cell) {
    Facility* plot = world.map.cells.FacilityAt(cell);
    return plot != nullptr && world.building.OpenLand(*plot);
}

bool RuleHands::Assign(Facility& station, int32_t employee) {
    world.employees.AssignWorker(station, employee);
    return true;
}

// ---- Money and points ----

bool RuleHands::Buy(int32_t item) {
    world.events.PostFirst(GameEvent::OpenedMarket);
    world.events.PostFirst(GameEvent::LeftMarket);
    return world.market.Buy(item);
}

bool RuleHands::UseOnDish(int32_t item, const DishPtr& dish) {
    return world.market.UseOnIngredient(item, dish->FirstIngredient()).has_value();
}

bool RuleHands::UseOnThing(int32_t item, int32_t type) {
    return world.market.UseOnThing(item, type).has_value();
}

bool RuleHands::StartCampaign(int32_t campaign, int32_t helper) {
    const bool isStarted = world.campaigns.StartCampaign(campaign, helper);
    if (isStarted) {
        world.events.PostFirst(GameEvent::LeftCampaigns);
    }
    return isStarted;
}

bool RuleHands::Train(int32_t ingredient) {
    return RaiseIngredient(world.shop, ingredient).has_value();
}

bool RuleHands::EnterContest(int32_t contest, const DishPtr& dish) {
    world.events.PostFirst(GameEvent::OpenedContestDish);
    return world.contests.Enter(contest, dish);
}

// ---- Dishes ----

bool RuleHands::PutInHousePlace(size_t place, const DishPtr& dish) {
    world.events.PostFirst(GameEvent::OpenedHouseDishes);
    world.dishes.PutInHousePlace(place, dish);
    return true;
}

bool RuleHands::StartDish(int32_t container, int32_t ingredient,
                          const std::vector<int32_t>& developers) {
    world.events.PostFirst(GameEvent::OpenedMainIngredient);
    world.events.PostFirst(GameEvent::OpenedStartDish);
    return world.testKitchen.Start(container, ingredient, developers);
}

// ---- In the windows that ask for it ----

bool RuleHands::Hire(int32_t applicant, int32_t dismissed) {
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
    const bool isKept = world.testKitchen.Keep(world.testKitchen.ProposeName(*finished), replaced);
    if (!isKept) {
        world.testKitchen.ClearAltWorkplaces();
    }
    return isKept;
}

}  // namespace heron
