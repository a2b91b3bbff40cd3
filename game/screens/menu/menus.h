#pragma once

#include <array>
#include <string>
#include <utility>
#include <vector>

#include "game/data/play_mode.h"
#include "game/screens/menu/menu_screen.h"
#include "game/simulation/market.h"
#include "game/simulation/speech.h"

namespace heron {

class Agent;
class Facility;
struct ItemUses;
struct ScreenRequest;

// All menus of the shop, ready to be opened:
//
//     Open(MakeMarket(Context()));
//     OpenChild<MenuScreen>(MakePickWorker(Context(), station), [](MenuScreen& menu) { ... });
//
// Behind some stands what `result` and the other fields of the answer hold. A menu whose subject
// has gone closes by itself.

// The window that the rules ask for. It tells them when it has closed.
MenuPtr MakeRequested(const ScreenContext& context, const ScreenRequest& request);

// --- Talks and messages ---

MenuPtr MakeConversation(const ScreenContext& context, std::vector<Speech> speeches);
// `result`: the choice. Without choices there is one, "OK". Several lines are divided by \n. A
// question has the title of the menu that asks it, or else the game's name.
MenuPtr MakeMessage(const ScreenContext& context, const std::string& text,
                    std::vector<std::string> choices = {}, int cursor = 0,
                    const std::string& asker = "");
MenuPtr MakePicturePages(const ScreenContext& context, int32_t row);  // of RecordTables::pages
MenuPtr MakePagedText(const ScreenContext& context, const std::string& text);
MenuPtr MakePause(const ScreenContext& context, int frames);
MenuPtr MakeNewGuest(const ScreenContext& context, CharacterId character);
MenuPtr MakeNewThing(const ScreenContext& context, int32_t furnitureType, bool hasMore);
MenuPtr MakeNewIngredient(const ScreenContext& context, IngredientId ingredient);
MenuPtr MakeNewContainer(const ScreenContext& context, ContainerId container);
MenuPtr MakeDishOnMenu(const ScreenContext& context, DishPtr dish);
MenuPtr MakeInfo(const ScreenContext& context, const MenuInfo& info);

// Old and new values, each list under the name of what has changed.
struct ChangeBlock {
    struct Change {
        std::string name, before, after;
        bool isWorse = false;
    };
    std::string heading;
    std::vector<Change> changes;
};
MenuPtr MakeChanges(const ScreenContext& context, std::vector<ChangeBlock> blocks);

// --- The main menu and what belongs to the system ---

// The cursor begins on the entry that `chosenId` told when it was closed before.
MenuPtr MakeMainMenu(const ScreenContext& context, int entry = 0);
// The commands beside one of its rows: ManageMenu, InfoMenu, SystemMenu or CampaignMenu.
MenuPtr MakeSubMenu(const ScreenContext& context, MenuMode mode, const MenuPtr& mainMenu, int row);
// Beside a slot of the title's list; `result`: 0 go on, 1 a new game, 2 delete. What would lose the
// `game` asks first, and names it.
MenuPtr MakeSlotMenu(const ScreenContext& context, IntPoint place, const std::string& game);
MenuPtr MakeSettings(const ScreenContext& context);
MenuPtr MakeHelp(const ScreenContext& context);
MenuPtr MakeSave(const ScreenContext& context);
MenuPtr MakeFinalScore(const ScreenContext& context);
// The best final score of all games, with its shop; empty when no game has come to its end.
std::string BestScoreText(const SaveIndex& index);
MenuPtr MakeReview(const ScreenContext& context);

// --- Reports ---

MenuPtr MakePersonPage(const ScreenContext& context, const Agent& person);
MenuPtr MakeShopReport(const ScreenContext& context);
MenuPtr MakeUpkeep(const ScreenContext& context);
// An amount without what the player doesn't read of it, so that a sum agrees with its parts.
int64_t AsRead(const World& world, int64_t amount);
MenuPtr MakeGuestBook(const ScreenContext& context);

// --- Things and goods ---

MenuPtr MakeBuild(const ScreenContext& context);
// After building in this mode: the cursor is on what was built last, a type or what moves or
// clears.
MenuPtr MakeBuildAgain(const ScreenContext& context, PlayMode lastMode, int32_t lastType);
MenuPtr MakeThingPage(const ScreenContext& context, Facility& piece);  // changes who works there
MenuPtr MakeThingPage(const ScreenContext& context, int32_t furnitureType);
MenuPtr MakeBestThings(const ScreenContext& context);
MenuPtr MakeMarket(const ScreenContext& context);
MenuPtr MakeUseOnThing(const ScreenContext& context, int32_t furnitureType);
// Why no goods can be used on something with this name, on which these have been.
std::string NothingToUseText(const World& world, const std::string& name, const ItemUses& uses);
MenuPtr MakeThingResult(const ScreenContext& context, int32_t furnitureType, ItemId item,
                        const Market::ThingUse& use);

// --- Staff and campaigns ---

MenuPtr MakeStaffList(const ScreenContext& context);
MenuPtr MakeEmployeePage(const ScreenContext& context, std::vector<CharacterId> staff, int first);
MenuPtr MakeApplicants(const ScreenContext& context, std::vector<CharacterId> candidates);
MenuPtr MakeDismissal(const ScreenContext& context);  // `chosenId`: who is to go
MenuPtr MakePickWorker(const ScreenContext& context, const Facility& station);  // `chosenId`
MenuPtr MakePickHelper(const ScreenContext& context,
                       CampaignId campaign);  // `result` 0: `chosenId`
// His skills 0 to 3 and his wage, as they were before.
MenuPtr MakeStaffUp(const ScreenContext& context, CharacterId character,
                    std::vector<int32_t> before);
MenuPtr MakeCampaigns(const ScreenContext& context, int32_t group);

// --- Dishes ---

MenuPtr MakeDishes(const ScreenContext& context);
MenuPtr MakeDishPage(const ScreenContext& context, std::vector<DishPtr> dishes, int first);
MenuPtr MakeDishMenu(const ScreenContext& context);  // `result`: 0 rename, 1 discard
MenuPtr MakePlatePage(const ScreenContext& context, const DishPtr& dish);
MenuPtr MakeHouseDishes(const ScreenContext& context);
// For a place that holds `now`. `result` 1: `chosenDish`; none empties it.
MenuPtr MakePickDish(const ScreenContext& context, const DishPtr& now);

// --- A new dish, from the container to its name ---

// The first step, or a message that tells why it is not possible now.
MenuPtr MakeNewDishStart(const ScreenContext& context);
MenuPtr MakePickContainer(const ScreenContext& context);
MenuPtr MakeMainIngredient(const ScreenContext& context, ContainerId container);
MenuPtr MakeCheckIngredient(const ScreenContext& context, ContainerId container,
                            std::vector<IngredientId> ingredients, int first);
MenuPtr MakeStartDish(const ScreenContext& context, ContainerId container, IngredientId ingredient);
// Who invents it; `chosenIds`: who is marked in the end.
MenuPtr MakeDevelopers(const ScreenContext& context, ContainerId container, IngredientId ingredient,
                       std::vector<CharacterId> marked);
MenuPtr MakeInvest(const ScreenContext& context);
MenuPtr MakeAdditions(const ScreenContext& context);
// For one place of the dish as it is planned; `result` 0: `chosenId`, which is -1 for nothing.
MenuPtr MakePickAddition(const ScreenContext& context, const DishPtr& planned, int row, int column);
MenuPtr MakeTasting(const ScreenContext& context);
MenuPtr MakeNewDish(const ScreenContext& context);
MenuPtr MakeReplaceDish(const ScreenContext& context);  // `chosenDish`
MenuPtr MakeDishInWork(const ScreenContext& context);

// --- Ingredients ---

MenuPtr MakeIngredients(const ScreenContext& context);
MenuPtr MakeTrainIngredient(const ScreenContext& context, std::vector<IngredientId> ingredients,
                            int first);
MenuPtr MakeIngredientUp(const ScreenContext& context, const IngredientChange& change);
MenuPtr MakeUseOnFood(const ScreenContext& context, IngredientId ingredient, const DishPtr& dish);
// `dish`: on which it was used; null when it was on the ingredient alone.
MenuPtr MakeFoodResult(const ScreenContext& context, ItemId item, const Market::FoodUse& use,
                       const DishPtr& dish = nullptr);
MenuPtr MakeIngredientTable(const ScreenContext& context);

// --- Contests ---

MenuPtr MakeContests(const ScreenContext& context);
MenuPtr MakeContestDish(const ScreenContext& context, ContestId contest);  // `chosenDish`
// One of them, for a contest; `result` 1: `chosenDish`.
MenuPtr MakeConfirmDish(const ScreenContext& context, std::vector<DishPtr> dishes, int first);

// --- Spare: no program opens them ---

// One of three values, round and round. `result`: which; whoever goes back keeps the one he had.
MenuPtr MakeThreeWay(const ScreenContext& context, const std::string& text,
                     const std::array<std::string, 3>& values, int first);
// A message with a way to the help pages on the web.
MenuPtr MakeLinkMessage(const ScreenContext& context, const std::string& text);
// The ingredients on which goods can be used, and the page of one.
MenuPtr MakeItemIngredients(const ScreenContext& context);
MenuPtr MakeItemIngredient(const ScreenContext& context, std::vector<IngredientId> ingredients,
                           int first);

}  // namespace heron
