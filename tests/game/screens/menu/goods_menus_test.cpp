#include "framework/graphics/painting_record.h"
#include "tests/game/screens/menu/known_shop.h"

namespace heron {
namespace {

using engine::KeyCode;

// What the player buys and builds.
class GoodsMenusTest : public KnownShopTest {
  protected:
    static constexpr size_t PaintPot = 18;

    ItemRecord& Item(size_t item) const { return World().records.items.at(item); }
};

TEST_F(GoodsMenusTest, WhatHelpsNoMoreIsNotUsedUp) {
    Item(PaintPot).amount = 20;
    Show(MakeUseOnThing(Context(), FurnitureType::DrinksMachine));
    const FurnitureType& machine = World().records.Furniture(FurnitureType::DrinksMachine);
    for (int i = 0; i < 30; ++i) {
        Keys({KeyCode::Return});  // uses one, and reads what came of it
    }
    EXPECT_TRUE(Sees(MenuMode::UseOnThing));
    EXPECT_EQ(Item(PaintPot).amount, 16);
    EXPECT_EQ(machine.statGains[FurnitureType::Quality], 5 + 3 + 2 + 1);

    const auto why = [&](const FurnitureType& type) {
        return NothingToUseText(World(), type.name, type.itemUses);
    };
    EXPECT_EQ(why(machine), "Drinks machine can take no more of what we have.");
    const FurnitureType& door = World().records.Furniture(FurnitureType::Door);
    EXPECT_EQ(why(door), "Nothing that we have suits " + door.name + ".");
    for (ItemRecord& item : World().records.items) {
        item.amount = 0;
    }
    EXPECT_EQ(why(machine), "There is nothing to use.");
}

TEST_F(GoodsMenusTest, TheBooksAddUpAsTheyAreRead) {
    World().index[IndexWord::MoneyInHundreds] = 1;
    World().accounts.AddMoney(2660070, Account::Dishes);
    World().accounts.AddMoney(660, Account::Facilities);
    Show(MakeShopReport(Context()));
    Keys({KeyCode::RightArrow});
    EXPECT_TRUE(Reads("26,600"));
    EXPECT_TRUE(Reads("6"));
    EXPECT_TRUE(Reads("26,606"));

    // As many as the books have each month, however many rows there are.
    World().records.Furniture(FurnitureType::Reception).upkeep = 1050;
    World().records.Furniture(FurnitureType::KitchenStation).upkeep = 1050;
    Show(MakeUpkeep(Context()));
    EXPECT_EQ(World().businessDay.MonthlyUpkeep(), 3300);
    EXPECT_TRUE(Reads("10") && Reads("11") && Reads("33"));
}

TEST_F(GoodsMenusTest, OnlyWhatHelpsIsOffered) {
    constexpr IngredientId Omelette = 3;
    constexpr size_t BrownSugar = 1, SoftCushion = 20;
    for (ItemRecord& item : World().records.items) {
        item.amount = 0;
    }
    Item(SoftCushion).amount = 3;
    EXPECT_TRUE(World().market.ForFood(Omelette).empty());
    EXPECT_TRUE(World().market.ForThing(FurnitureType::DrinksMachine).empty());
    Item(BrownSugar).amount = 2;
    EXPECT_EQ(World().market.CountHeld(World().market.ForFood(Omelette)), 2);

    constexpr size_t SeaSalt = 0;
    Item(SeaSalt).amount = 1;
    Show(MakeUseOnFood(Context(), Omelette, nullptr));
    EXPECT_TRUE(Reads("Nobody has tried this yet."));
    World().records.growth[Omelette].state = GrowthRecord::Unlocked;
    Item(BrownSugar).amount = 200;
    Keys({KeyCode::DownArrow});  // below the salt, which stays
    for (int i = 0; i < 200 && !Reads("Brown sugar: more of it..."); ++i) {
        Keys({KeyCode::Return});
    }
    EXPECT_TRUE(Reads("Brown sugar: more of it..."));
    EXPECT_GT(Item(BrownSugar).amount, 0);
}

TEST_F(GoodsMenusTest, WhoeverPressesOnAndOnUsesNothingUp) {
    Item(PaintPot).amount = 1;
    World().records.Furniture(FurnitureType::DrinksMachine).state = FurnitureType::Unlocked;
    Facility& machine = *World().map.PlaceObject(FurnitureType::DrinksMachine, 0, {8, 12}, true);
    for (const int pause : {0, 1, 2}) {  // 100 to 200 ms from press to press
        Show(MakeThingPage(Context(), machine));
        for (int i = 0; i < 12; ++i) {
            Press(KeyCode::Return);
            Frames(pause);
        }
        EXPECT_TRUE(Sees(MenuMode::UseOnThing));
        EXPECT_EQ(Item(PaintPot).amount, 1);
    }
    Frames(8);
    Keys({KeyCode::Return, KeyCode::Return});
    EXPECT_EQ(Item(PaintPot).amount, 0) << "who looks means it";
}

TEST_F(GoodsMenusTest, NothingIsBoughtThatWasNotChosen) {
    for (ItemRecord& item : World().records.items) {
        item.stock = 0;
    }
    for (const size_t item : {0, 1}) {
        Item(item).state = ItemRecord::Unlocked;
        Item(item).stock = 3;
        Item(item).amount = 0;
    }
    World().accounts.AddMoney(1000000, Account::Other);
    Show(MakeMarket(Context()));
    Keys({KeyCode::Return});
    EXPECT_EQ(Item(0).amount, 0) << "it lay under the cursor when the market opened";
    for (int i = 0; i < 12; ++i) {
        Press(KeyCode::Return);  // on and on
    }
    EXPECT_EQ(Item(0).amount, 3);
    EXPECT_TRUE(IsPointedAt(Item(1).name));
    EXPECT_TRUE(Reads("Sea salt bought. Held: 3"));
    Shoot("menu-bought");
    Frames(60);
    Keys({KeyCode::Return});
    EXPECT_EQ(Item(1).amount, 0) << "it has come under the cursor by itself";
    Keys({KeyCode::Return});
    EXPECT_EQ(Item(1).amount, 1);
    EXPECT_TRUE(Reads("Brown sugar bought. Held: 1"));
    Show(MakeMarket(Context()));
    Frames(25);
    Keys({KeyCode::Return});
    EXPECT_EQ(Item(1).amount, 2) << "he has looked at it for a while";
}

TEST_F(GoodsMenusTest, WhoeverBuysOnAndOnIsAskedBeforeALargePartOfHisMoneyIsGone) {
    constexpr int32_t Purse = 228000;
    Item(0).state = ItemRecord::Unlocked;
    Item(0).stock = 99;
    Item(0).price = 9000;
    Accounts& accounts = World().accounts;
    accounts.AddMoney(Purse - accounts.Money(), Account::Other);
    const MenuPtr market = Show(MakeMarket(Context()));
    while (!IsPointedAt(Item(0).name)) {
        Keys({KeyCode::DownArrow});
    }
    for (int i = 0; i < 30; ++i) {
        Keys({KeyCode::Return});
    }
    EXPECT_LT(accounts.Money(), Purse);
    EXPECT_GT(accounts.Money(), Purse * 3 / 4);

    int questions = 0;
    while (accounts.CanAfford(Item(0).price)) {
        if (Sees(MenuMode::Message)) {
            Shoot("menu-large-bill");
            ++questions;
            Keys({KeyCode::LeftArrow});
        }
        Keys({KeyCode::Return});
    }
    EXPECT_LE(questions, 2) << "he means it";
}

TEST_F(GoodsMenusTest, GoodsThatHelpNothingAnyMoreSaySoBeforeTheyAreBought) {
    constexpr size_t SeaSalt = 0, StaffLocker = 70;
    RecordTables& records = World().records;
    for (ItemRecord& item : records.items) {
        item.stock = 0;
    }
    const auto says = [&](size_t item, const char* text) {
        Item(item).state = ItemRecord::Unlocked;
        Item(item).stock = 1;
        Show(MakeMarket(Context()));
        const bool isRead = Reads(text);
        Item(item).stock = 0;
        return isRead;
    };
    EXPECT_TRUE(says(SeaSalt, "More taste,..."));
    for (GrowthRecord& ingredient : records.growth) {
        ingredient.itemUses.counts[SeaSalt] = 9;
    }
    EXPECT_TRUE(says(SeaSalt, "Nothing of ours gets..."));
    records.growth[0].itemUses.counts[SeaSalt] = 0;
    EXPECT_TRUE(says(SeaSalt, "More taste,...")) << "the rice still takes it";

    FurnitureType& machine = records.Furniture(FurnitureType::DrinksMachine);
    machine.state = FurnitureType::Locked;
    EXPECT_TRUE(says(PaintPot, "Nothing of ours gets..."));
    Item(PaintPot).stock = 1;
    Keys({KeyCode::Return, KeyCode::Return});
    Shoot("menu-useless-goods");
    EXPECT_TRUE(Sees(MenuMode::Message)) << "nobody buys them by pressing on";
    machine.state = FurnitureType::Unlocked;
    EXPECT_TRUE(says(PaintPot, "Better quality..."));
    EXPECT_TRUE(says(StaffLocker, "Room for one more...")) << "nobody uses it on anything";
}

TEST_F(GoodsMenusTest, ATouchOnARowThatIsSoldOutFindsAnotherOne) {
    constexpr int Gone = 1 << 28;  // far behind the list, where no memory is
    const MenuPtr market = Show(MakeMarket(Context()));
    market->SetParam(ParamId::Cursor, Gone);
    Frames(1);
    EXPECT_LT(market->GetParam(ParamId::Cursor), Gone);
}

TEST_F(GoodsMenusTest, AnEmptyMarketIsToldOnce) {
    for (ItemRecord& item : World().records.items) {
        item.stock = 0;
    }
    Item(0).state = ItemRecord::Unlocked;
    Item(0).stock = 1;
    World().accounts.AddMoney(100000, Account::Other);
    Show(MakeMarket(Context()));
    const int32_t before = World().events.counts[GameEvent::SoldOut];
    Keys({KeyCode::Return, KeyCode::Return});
    EXPECT_EQ(World().events.counts[GameEvent::SoldOut], before + 1);
}

TEST_F(GoodsMenusTest, AThingTellsWhenNoWayLeadsThere) {
    MapGrid& map = World().map;
    Facility& stone = *map.PlaceObject(FurnitureType::WishingStone, 0, {8, 12}, true);
    const auto says = [&](Facility& thing, const char* text) {
        Show(MakeThingPage(Context(), thing));
        return Reads(text);
    };
    EXPECT_FALSE(says(stone, "Nobody can get here."));
    map.PlaceObject(FurnitureType::NoteDesk, 0, {9, 13}, true);  // before the corner that it faces
    EXPECT_TRUE(says(stone, "Nobody can get here."));

    Facility& reception = *map.FacilitiesOfKind(FurnitureType::Reception).front();
    const CellPos front = reception.anchor.Neighbour(reception.Facing());
    map.PlaceObject(FurnitureType::Bench, Direction::Down, front, true);
    EXPECT_TRUE(says(reception, "Nobody can get here. In the way: Bench"));
}

TEST_F(GoodsMenusTest, ASignTellsHowOneGetsTheLand) {
    Facility& sign = *World().map.FacilitiesOfKind(FurnitureType::Plot).front();
    const auto says = [&](const std::string& text) {
        Show(MakeThingPage(Context(), sign));
        return Reads(text);
    };
    ItemRecord& deed = Item(ItemRecord::LandDeed);
    deed.state = ItemRecord::Locked;
    EXPECT_TRUE(says("For sale, as soon as..."));
    deed.state = ItemRecord::Unlocked;
    deed.stock = 1;
    EXPECT_TRUE(says("...has a land deed..."));
    Shoot("menu-land-for-sale");
    World().words[StateWord::Plots] = 1;
    EXPECT_TRUE(says("We have a deed for it!..."));
    Shoot("menu-land-bought");
}

// A second touch that comes too late would land on the shop.
TEST_F(GoodsMenusTest, ACardIsAlwaysTakenByItsSecondTouch) {
    World().accounts.AddMoney(1'000'000, Account::Other);
    World().records.Furniture(FurnitureType::WindBell).state = FurnitureType::Unlocked;
    const MenuPtr build = Show(MakeBuild(Context()));
    Frames(5);
    const auto touch = [](float x, float y) {
        Tap(x, y);
        Frames(5);
    };
    Shoot("menu-cards");
    touch(80, 96);
    EXPECT_TRUE(build->IsActive()) << "the cursor lay there already";
    touch(120, 58);
    ASSERT_EQ(build->GetParam(ParamId::Tab), 1);
    touch(80, 96);
    EXPECT_TRUE(build->IsActive()) << "and there, on another tab";
    touch(80, 96);
    EXPECT_FALSE(build->IsActive());
}

TEST_F(GoodsMenusTest, TheCursorStaysOnCardsThatAreSeen) {
    int known = 0;
    for (std::optional<FurnitureType>& type : World().records.furniture) {
        if (type && type->HasFlag(FurnitureType::Movable) && type->tab == 0) {
            type->state = known++ < 10 ? FurnitureType::Unlocked : FurnitureType::Locked;
        }
    }
    const MenuPtr build = Show(MakeBuild(Context()));  // "Remove" and ten things, in six rows
    Frames(5);
    const auto cursor = [&] { return build->GetParam(ParamId::Cursor); };
    Keys({KeyCode::UpArrow});  // from the first thing, beside "Remove"
    EXPECT_EQ(cursor(), 9) << "the last card of its column";
    Keys({KeyCode::DownArrow});
    EXPECT_EQ(cursor(), 1);

    // The cards are dragged upwards until the finger lies on the tabs.
    Down(120, 215);
    for (float y = 211; y >= 58; y -= 4) {
        Move(120, y);
    }
    EXPECT_EQ(build->GetParam(ParamId::Tab), 0);
    EXPECT_GT(build->GetParam(ParamId::FirstRow), 0);
    EXPECT_GE(cursor() / 2, build->GetParam(ParamId::FirstRow));
    Up();
    EXPECT_EQ(build->GetParam(ParamId::Tab), 0);
    Tap(120, 58);
    EXPECT_EQ(build->GetParam(ParamId::Tab), 1);
}

}  // namespace
}  // namespace heron
