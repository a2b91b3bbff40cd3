#include "framework/graphics/painting_record.h"
#include "tests/game/screens/menu/known_shop.h"

namespace heron {
namespace {

using engine::KeyCode;

class DishMenusTest : public KnownShopTest {};

TEST_F(DishMenusTest, AnOwnDishGetsAnotherNameOrGoes) {
    Dishes& dishes = World().dishes;
    const DishPtr dish = dishes.Make(3, {1});
    dish->name = "Salmon";
    dishes.Add(dish);
    const auto page = Show(MakeDishPage(Context(), dishes.All(), 0));

    uikit::Automation::Add({"Name", "Pink", std::nullopt, "OK"});
    Keys({KeyCode::LeftShift, KeyCode::Return});
    Frames(10);
    EXPECT_EQ(dish->name, "Pink\b");

    Keys({KeyCode::LeftShift, KeyCode::DownArrow, KeyCode::Return});
    ASSERT_TRUE(Sees(MenuMode::Message));
    Keys({KeyCode::Return});  // "No"
    EXPECT_EQ(dishes.Own().size(), 1u);
    Keys({KeyCode::LeftShift, KeyCode::DownArrow, KeyCode::Return, KeyCode::LeftArrow,
          KeyCode::Return});
    EXPECT_TRUE(dishes.Own().empty());
    Keys({KeyCode::Return});
    EXPECT_TRUE(Sees(MenuMode::DishPage));
    EXPECT_EQ(page->chosenDish, dishes.All().front());
    Keys({KeyCode::LeftShift});
    EXPECT_TRUE(Sees(MenuMode::DishPage));  // a dish that was always there stays

    Tap(120, 60);  // the title
    Frames(2);
    EXPECT_TRUE(Sees(MenuMode::Info));
}

TEST_F(DishMenusTest, NobodySpendsMostOfHisPointsByPressingOn) {
    GrowthRecord& rice = World().records.growth[0];
    Accounts& accounts = World().accounts;
    const auto pointsAfter = [&](int level, int points) {
        rice.level = level;
        accounts.AddPoints(points - accounts.Points());
        Show(MakeIngredients(Context()));
        Keys({KeyCode::Return, KeyCode::Return, KeyCode::Return});
        return accounts.Points();
    };
    EXPECT_EQ(pointsAfter(9, 200), 200);
    EXPECT_EQ(pointsAfter(9, 500), 400) << "a small part is soon spent";
    EXPECT_EQ(pointsAfter(1, 40), 20) << "and so is a small sum";
}

TEST_F(DishMenusTest, ADishMayBeNothingButItsPlate) {
    ArrangementRecord& record = World().records.arrangements.back();
    record.members = {-1};
    record.state = ArrangementRecord::Locked;
    World().dishes.Unlock(record, false);
    Show(MakeDishPage(Context(), {World().dishes.Find(-record.id - 1)}, 0));
    EXPECT_TRUE(Reads(record.name));
    Keys({KeyCode::DownArrow, KeyCode::DownArrow, KeyCode::Return});
    EXPECT_TRUE(Sees(MenuMode::Message));
}

TEST_F(DishMenusTest, AContainerTellsHowManyPlatesTheStationsHold) {
    constexpr ContainerId Tray = 2;
    World().records.containers[Tray].state = ContainerRecord::Unlocked;
    Show(MakePickContainer(Context()));
    Keys({KeyCode::RightArrow});
    ASSERT_TRUE(Reads("Tray"));
    EXPECT_TRUE(Reads("3"));
    World().map.PlaceObject(FurnitureType::FastStation, 0, {10, 8}, true);
    EXPECT_TRUE(Reads("3 - 4"));
}

TEST_F(DishMenusTest, AHouseDishIsChosenFromAll) {
    Show(MakeHouseDishes(Context()));
    Keys({KeyCode::DownArrow, KeyCode::Return, KeyCode::DownArrow, KeyCode::Return});
    const Dishes& dishes = World().dishes;
    EXPECT_TRUE(dishes.IsHouseDish(dishes.BuiltIn().front()));
    Keys({KeyCode::Return, KeyCode::Return});  // only a look
    EXPECT_TRUE(dishes.IsHouseDish(dishes.BuiltIn().front()));
    Keys({KeyCode::Return, KeyCode::UpArrow, KeyCode::Return});  // "None"
    EXPECT_FALSE(dishes.IsHouseDish(dishes.BuiltIn().front()));
}

TEST_F(DishMenusTest, AHeadingStandsAboveItsDishesAndIsPassedOver) {
    constexpr int OwnDishes = 4;  // the next row would be the last of its page
    for (int i = 0; i < OwnDishes; ++i) {
        World().dishes.Add(World().dishes.Make(3, {1}));
    }
    const MenuPtr list = Show(MakeDishes(Context()));
    EXPECT_FALSE(Reads("Always on the menu"));
    Keys({KeyCode::DownArrow});
    EXPECT_EQ(list->GetParam(ParamId::Cursor), 2);
    Keys({KeyCode::RightArrow});
    EXPECT_TRUE(Reads("Always on the menu"));
    EXPECT_EQ(list->GetParam(ParamId::Cursor), 9);
    Keys({KeyCode::UpArrow, KeyCode::UpArrow});
    EXPECT_GT(list->GetParam(ParamId::Cursor), 8) << "round to the end of the page";
    Tap(120, 87);  // the heading
    Frames(2);
    EXPECT_GT(list->GetParam(ParamId::Cursor), 8);
}

TEST_F(DishMenusTest, PointsAreSeenBeforeTheyMakeALevel) {
    const DishPtr dish = World().dishes.Make(3, {1});
    dish->levels = {0, 9, 10, Dish::HighestLevel};
    dish->points = {Dish::LevelCost(3, 0, 0) - 1, 0, 1, 0};
    World().dishes.Add(dish);
    Show(MakeContestDish(Context(), 0));
    EXPECT_TRUE(Reads("0.9") && Reads("9.0") && Reads("10") && Reads("30"));
    Show(MakeDishPage(Context(), {dish}, 0));  // where a bar leads on to the next one
    EXPECT_TRUE(Reads("0") && Reads("1") && Reads("11") && Reads("30"));
    EXPECT_FALSE(Reads("31"));
}

}  // namespace
}  // namespace heron
