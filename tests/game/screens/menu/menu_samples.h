#pragma once

#include <array>
#include <functional>

#include <gtest/gtest.h>

#include "framework/data/text/text_service.h"
#include "game/characters/action.h"
#include "game/characters/agent.h"
#include "game/data/furniture_rating.h"
#include "game/screens/menu/menus.h"

namespace heron {

// Every menu with something to show, by its mode. The shop has been run for some years.
struct MenuSample {
    MenuMode mode;
    std::function<MenuPtr(const ScreenContext&)> make;  // none: no menu has this number
};

namespace samples {

// A menu that only needs the shop.
template <MenuPtr (*Make)(const ScreenContext&)>
MenuPtr Plain(const ScreenContext& context) {
    return Make(context);
}

template <MenuMode Mode>
MenuPtr Beside(const ScreenContext& context) {
    return MakeSubMenu(context, Mode, MakeMainMenu(context), 2);
}

inline std::vector<IngredientId> Ingredients(const World& world) {
    std::vector<IngredientId> known;
    for (const GrowthRecord& ingredient : world.records.growth) {
        if (ingredient.state == GrowthRecord::Unlocked) {
            known.push_back(ingredient.id);
        }
    }
    return known;
}

inline ItemId SomeItem(const World& world) {
    const auto held = std::ranges::max_element(world.records.items, {}, &ItemRecord::amount);
    return held->id;
}

inline Facility& SomePiece(const World& world, int32_t type) {
    return *world.map.FacilitiesOfKind(type).at(0);
}

// Goes on with a new dish until the kitchen opens this menu for it.
inline void WaitForKitchen(World& world, MenuMode wanted) {
    TestKitchen& kitchen = world.testKitchen;
    if (kitchen.InWork()) {
        kitchen.EndDevelopment();
    }
    world.accounts.AddMoney(100000, Account::Other);
    constexpr int32_t Plate = 3, Salmon = 1, SoySauce = 29;
    for (const CharacterId person : world.employees.List()) {
        kitchen.Start(Plate, Salmon, {person});  // the first who is at home
    }
    for (int ticks = 0; kitchen.InWork() && ticks < 20000; ++ticks) {
        const std::optional<ScreenRequest> request = world.notices.OpenRequest();
        const bool isWanted = request && request->mode == wanted;
        if (request && !isWanted && request->mode == MenuMode::Invest) {
            kitchen.Invest(10);
        } else if (request && !isWanted && request->mode == MenuMode::Additions) {
            kitchen.AddIngredients({{1, 0, SoySauce}});
        }
        if (request && request->what == ScreenRequest::Play) {
            world.CloseUnseen(*request);  // a contest that falls into these days
        } else if (request) {
            world.scripts.CloseRequest(request->number);
        }
        if (isWanted) {
            world.scripts.RunPosted();
            while (const auto talk = world.notices.OpenRequest()) {
                world.scripts.CloseRequest(talk->number);
            }
            return;
        }
        world.Tick();
    }
    ADD_FAILURE() << "the kitchen does not ask for it";
}

template <MenuMode Mode, MenuPtr (*Make)(const ScreenContext&)>
MenuPtr InKitchen(const ScreenContext& context) {
    WaitForKitchen(context.world, Mode);
    return Make(context);
}

inline std::vector<Speech> Talk(const World& world) {
    const std::vector<Conversation>& conversations = world.records.conversations;
    return {{3, conversations.at(0).lines}, {6, conversations.at(1).lines}};
}

}  // namespace samples

inline const auto& MenuSamples() {
    using namespace samples;
    using C = const ScreenContext&;
    static const auto All = std::to_array<MenuSample>({
        {MenuMode::Conversation, [](C c) { return MakeConversation(c, Talk(c.world)); }},
        {MenuMode::Message,
         [](C c) {
             return MakeMessage(c, "Quit the game?", {"Yes", "No"}, 1);
         }},
        {MenuMode::MainMenu, [](C c) { return MakeMainMenu(c); }},
        {MenuMode::ManageMenu, Beside<MenuMode::ManageMenu>},
        {MenuMode::InfoMenu, Beside<MenuMode::InfoMenu>},
        {MenuMode::SystemMenu, Beside<MenuMode::SystemMenu>},
        {MenuMode::CampaignMenu, Beside<MenuMode::CampaignMenu>},
        {MenuMode::PicturePages, [](C c) { return MakePicturePages(c, 0); }},
        {MenuMode::Settings, Plain<MakeSettings>},
        {MenuMode::Help, Plain<MakeHelp>},
        {MenuMode::Save, Plain<MakeSave>},
        {MenuMode::PagedText, [](C c) { return MakePagedText(c, c.world.records.messages.at(0)); }},
        {MenuMode::Pause, [](C c) { return MakePause(c, 100); }},
        {MenuMode::FinalScore, Plain<MakeFinalScore>},
        {MenuMode::Spare14, {}},
        {MenuMode::LinkMessage, [](C c) { return MakeLinkMessage(c, "It did not work."); }},
        {MenuMode::SlotMenu,
         [](C c) {
             return MakeSlotMenu(c, {136, 120},
                                 TextService::Lookup("Game 1") + ": " +
                                     TextService::Lookup("The Grey Heron"));
         }},
        {MenuMode::ThreeWay,
         [](C c) {
             return MakeThreeWay(c, "How fast time goes by in the shop.",
                                 {"Normal", "Double", "Full"}, 1);
         }},
        {MenuMode::Build, Plain<MakeBuild>},
        {MenuMode::StaffList, Plain<MakeStaffList>},
        {MenuMode::Applicants,
         [](C c) { return MakeApplicants(c, c.world.employees.PickCandidates(3, 3)); }},
        {MenuMode::Dismissal, Plain<MakeDismissal>},
        {MenuMode::ThingPage,
         [](C c) { return MakeThingPage(c, SomePiece(c.world, FurnitureType::Door)); }},
        {MenuMode::Tasting, InKitchen<MenuMode::Tasting, MakeTasting>},
        {MenuMode::DishPage, [](C c) { return MakeDishPage(c, c.world.dishes.All(), 0); }},
        {MenuMode::PlatePage, [](C c) { return MakePlatePage(c, c.world.dishes.Find(-1)); }},
        {MenuMode::ConfirmDish, [](C c) { return MakeConfirmDish(c, c.world.dishes.All(), 0); }},
        {MenuMode::TrainIngredient,
         [](C c) { return MakeTrainIngredient(c, Ingredients(c.world), 0); }},
        {MenuMode::Developers,
         [](C c) {
             c.world.words[StateWord::DevelopersExplained] = 1;
             return MakeDevelopers(c, 3, Ingredients(c.world).at(0), {c.world.employees.List()[0]});
         }},
        {MenuMode::NewDish, InKitchen<MenuMode::Tasting, MakeNewDish>},
        {MenuMode::ReplaceDish, Plain<MakeReplaceDish>},
        {MenuMode::NewGuest, [](C c) { return MakeNewGuest(c, 10); }},
        {MenuMode::NewThing, [](C c) { return MakeNewThing(c, FurnitureType::Door, false); }},
        {MenuMode::NewIngredient, [](C c) { return MakeNewIngredient(c, 0); }},
        {MenuMode::NewContainer, [](C c) { return MakeNewContainer(c, 1); }},
        {MenuMode::PersonPage,
         [](C c) {
             Agent& guest = c.world.people.SpawnAgent(Agent::Guest, 0);
             guest.SetFlag(Agent::GoesToPay);
             guest.QueueAction(act::Pay{});
             return MakePersonPage(c, guest);
         }},
        {MenuMode::ShopReport, Plain<MakeShopReport>},
        {MenuMode::MainIngredient, [](C c) { return MakeMainIngredient(c, 3); }},
        {MenuMode::CheckIngredient,
         [](C c) { return MakeCheckIngredient(c, 3, Ingredients(c.world), 0); }},
        {MenuMode::StartDish, [](C c) { return MakeStartDish(c, 3, Ingredients(c.world).at(0)); }},
        {MenuMode::PickAddition,
         [](C c) { return MakePickAddition(c, c.world.dishes.Find(-1), 1, 0); }},
        {MenuMode::IngredientTable, Plain<MakeIngredientTable>},
        {MenuMode::Market, Plain<MakeMarket>},
        {MenuMode::ItemIngredients, Plain<MakeItemIngredients>},
        {MenuMode::ItemIngredient,
         [](C c) { return MakeItemIngredient(c, Ingredients(c.world), 0); }},
        {MenuMode::UseOnFood,
         [](C c) { return MakeUseOnFood(c, Ingredients(c.world).at(0), nullptr); }},
        {MenuMode::FoodResult,
         [](C c) {
             Market::FoodUse use;
             use.grade = 2;
             use.change.ingredient = Ingredients(c.world).at(0);
             return MakeFoodResult(c, SomeItem(c.world), use);
         }},
        {MenuMode::UseOnThing, [](C c) { return MakeUseOnThing(c, FurnitureType::Door); }},
        {MenuMode::ThingResult,
         [](C c) {
             return MakeThingResult(c, FurnitureType::Door, SomeItem(c.world),
                                    {.grade = ItemResult::Better, .gainsBefore = {}});
         }},
        {MenuMode::PickWorker,
         [](C c) { return MakePickWorker(c, SomePiece(c.world, FurnitureType::KitchenStation)); }},
        {MenuMode::Contests, Plain<MakeContests>},
        {MenuMode::Online, {}},
        {MenuMode::PickHelper, [](C c) { return MakePickHelper(c, 0); }},
        {MenuMode::StaffUp,
         [](C c) {
             return MakeStaffUp(c, c.world.employees.List().at(0), {100, 10, 10, 10, 500});
         }},
        {MenuMode::IngredientUp,
         [](C c) {
             IngredientChange change;
             change.ingredient = Ingredients(c.world).at(0);
             return MakeIngredientUp(c, change);
         }},
        {MenuMode::HouseDishes, Plain<MakeHouseDishes>},
        {MenuMode::PickDish, [](C c) { return MakePickDish(c, nullptr); }},
        {MenuMode::Dishes, Plain<MakeDishes>},
        {MenuMode::Review, Plain<MakeReview>},
        {MenuMode::PickContainer, Plain<MakePickContainer>},
        {MenuMode::Invest, InKitchen<MenuMode::Invest, MakeInvest>},
        {MenuMode::Additions, InKitchen<MenuMode::Additions, MakeAdditions>},
        {MenuMode::Campaigns, [](C c) { return MakeCampaigns(c, 1); }},
        {MenuMode::EmployeePage,
         [](C c) { return MakeEmployeePage(c, c.world.employees.List(), 0); }},
        {MenuMode::Changes,
         [](C c) {
             return MakeChanges(c, {{"Salmon", {{"Taste", "12", "17"}, {"Looks", "8", "9"}}},
                                    {"Salmon box", {{"Price", "900", "1,100"}}}});
         }},
        {MenuMode::Ingredients, Plain<MakeIngredients>},
        {MenuMode::GuestBook, Plain<MakeGuestBook>},
        {MenuMode::Upkeep, Plain<MakeUpkeep>},
        {MenuMode::ContestDish, [](C c) { return MakeContestDish(c, 0); }},
        {MenuMode::DishMenu, Plain<MakeDishMenu>},
        {MenuMode::BestThings, Plain<MakeBestThings>},
        {MenuMode::DishInWork, InKitchen<MenuMode::Additions, MakeDishInWork>},
        {MenuMode::Info,
         [](C c) {
             const ItemRecord& item = c.world.records.items[0];
             return MakeInfo(c, {item.name, item.description, {}});
         }},
    });
    static_assert(std::tuple_size_v<decltype(All)> == MenuModeCount, "a menu has no sample");
    return All;
}

}  // namespace heron
