// What one touches is what one gets: a thing is meant by its picture, which stands up over the
// cells behind it.

#include <set>

#include "framework/core/bytes/whole_file.h"
#include "framework/graphics/painting_record.h"
#include "game/screens/play/panels.h"
#include "game/simulation/saved_games.h"
#include "tests/folders.h"
#include "tests/game/screens/play/shop_floor_fixture.h"

namespace heron {
namespace {

using engine::KeyCode;
using Type = FurnitureType;

// A shop in its sixth year, with a finger and with the mouse.
class TouchTest : public ShopFloorTest, public testing::WithParamInterface<bool> {
  protected:
    explicit TouchTest(const char* language = LanguageList::English)
        : ShopFloorTest(720, 840, language) {
        const std::filesystem::path place = home.path / "share/save/0003";
        std::filesystem::create_directories(place.parent_path());
        WholeFile::Write(place, *WholeFile::Read(SOURCE_DIR "/tests/game/simulation/saves/year-6"));
        Context().savedGames.Load(0, true);
        std::fill_n(World().events.counts.begin(), World().records.events.size(), 1);
        CloseNews();
        World().accounts.AddMoney(1000000, Account::Other);
    }

    Facility& Only(int32_t type) const { return *World().map.FacilitiesOfKind(type).front(); }

    // On the middle of the screen before something, where it hides its lower part.
    Link<Facility> PlantTreeBefore(const Facility& piece) {
        const CellPos cell = piece.anchor.Moved({1, 1});
        EXPECT_TRUE(World().building.Place(Type::Tree, 0, cell));
        PassTime(60);  // it grows
        return World().map.cells.FacilityAt(cell);
    }
    static IntPoint CrownOf(const Facility& tree) {
        const IntPoint ground = CellCenter(tree.anchor);
        return {ground.x, ground.y - 28};
    }

    void Touch(IntPoint place) {
        const FloatPoint at = ToFloat(shop->Map().ToCanvas(place));
        if (GetParam()) {
            engine::Input::Hover(3 * at.x, 3 * at.y);
        }
        TapMap(place);
    }
    // What is marked, what the bar names and what then goes.
    void Remove(IntPoint touched, const Link<Facility>& meant) {
        const std::string name = meant->Record().name;
        const auto isNamed = [&] {
            const PaintingRecord painting;
            Frames(1);
            return painting.Find(name + ". Fame lost...").has_value();
        };
        const size_t before = World().map.PlacedObjects().size();
        StartBuilding(PlayMode::Clear);
        Touch(touched);
        EXPECT_EQ(shop->Tool()->Area(), meant->Footprint());
        EXPECT_TRUE(isNamed()) << name;
        Touch(touched);
        EXPECT_TRUE(isNamed()) << name;
        EXPECT_TRUE(meant) << "he is asked";
        Touch(touched);
        EXPECT_FALSE(meant) << name;
        EXPECT_EQ(World().map.PlacedObjects().size(), before - 1);
    }
};
INSTANTIATE_TEST_SUITE_P(ByMouse, TouchTest, testing::Bool());

TEST_P(TouchTest, WhoeverRemovesATreeByItsCrownKeepsWhatStandsBehindIt) {
    const Link<Facility> machine = &Only(Type::CapsuleMachine);
    const Link<Facility> tree = PlantTreeBefore(*machine);
    LookAt({CrownOf(*tree).x + 50, CrownOf(*tree).y + 20});
    const IntPoint crown = CrownOf(*tree);
    Remove(crown, tree);
    EXPECT_TRUE(machine);
    Touch(crown);
    EXPECT_EQ(shop->Tool()->Area(), machine->Footprint()) << "now that is seen there";
}

// It is four pixels wide, and no finger is so thin.
TEST_P(TouchTest, AFlagPoleIsNotTheNewspaperRackBesideIt) {
    const Link<Facility> rack = &Only(Type::NewspaperRack);
    const Link<Facility> pole = &Only(Type::FlagPole);
    const IntPoint ground = CellCenter(pole->anchor);
    LookAt({ground.x + 40, ground.y});
    engine::Input::Hover(360, 300);
    engine::Input::TurnWheel(1);
    Frames(10);
    Remove({ground.x + 4, ground.y - 30}, pole);
    EXPECT_TRUE(rack);
}

// Dust hides it, and time stands still.
TEST_P(TouchTest, WhatIsStillBeingBuiltGoes) {
    const CellPos cell = Only(Type::CapsuleMachine).anchor.Moved({1, 1});
    ASSERT_TRUE(World().building.Place(Type::Tree, 0, cell));
    LookAt({CellCenter(cell).x + 70, CellCenter(cell).y});
    StartBuilding(PlayMode::Clear);
    Touch({CellCenter(cell).x + 6, CellCenter(cell).y - 14});
    EXPECT_EQ(shop->Tool()->Pointed(), cell);
}

TEST_P(TouchTest, ACrownOpensThePageOfItsTreeAndSoDoesAKeyAfterwards) {
    const Link<Facility> tree = PlantTreeBefore(Only(Type::CapsuleMachine));
    const auto showsTree = [this] {
        const PaintingRecord painting;
        Frames(1);
        return TopMenu() && TopMenu()->mode == MenuMode::ThingPage && painting.Find("Tree");
    };
    LookAt({CrownOf(*tree).x + 50, CrownOf(*tree).y});
    Touch(CrownOf(*tree));
    EXPECT_TRUE(showsTree());
    CloseAll();
    Frames(10);
    Press(KeyCode::Return);
    EXPECT_FALSE(TopMenu()) << "first he sees where he is";
    Press(KeyCode::Return);
    Frames(2);
    EXPECT_TRUE(showsTree());
}

// Their heads are seen before the lane behind them, and the plates on it.
TEST_P(TouchTest, AHeadOpensThePageOfThePlaceWhereItsOwnerWorks) {
    ASSERT_TRUE(World().testKitchen.InWork());
    std::set<int32_t> places;
    for (const std::shared_ptr<Agent>& worker : World().people.Staff()) {
        if (worker->activity != Agent::AtStation && worker->activity != Agent::Inventing) {
            continue;
        }
        const IntPoint head{worker->display.x, worker->display.y - 22};
        LookAt({head.x + 50, head.y});
        Touch(head);
        Frames(2);
        ASSERT_TRUE(TopMenu()) << worker->target->Record().name;
        EXPECT_EQ(TopMenu()->mode, MenuMode::ThingPage);
        EXPECT_EQ(shop->Map().CursorCell(), worker->target->anchor);
        places.insert(worker->target->type);
        CloseAll();
        Frames(10);
    }
    EXPECT_TRUE(places.contains(Type::KitchenStation));
    EXPECT_TRUE(places.contains(Type::TestKitchen));
    EXPECT_TRUE(places.contains(Type::Reception));
}

TEST_P(TouchTest, ATreeMovesByItsCrown) {
    const Link<Facility> machine = &Only(Type::CapsuleMachine);
    const Link<Facility> tree = PlantTreeBefore(*machine);
    const CellPos start = tree->anchor;
    const CellPos machineStart = machine->anchor;
    const IntPoint crown = CrownOf(*tree);
    LookAt({crown.x + 50, crown.y + 40});
    StartBuilding(PlayMode::Move);
    for (const int side : {0, -8}) {  // whoever touches it once more has not changed his mind
        Touch({crown.x + side, crown.y});
        EXPECT_TRUE(shop->Tool()->HasHold());
        EXPECT_EQ(shop->Tool()->Area(), tree->Footprint());
    }
    const CellPos next = start.Moved({1, 1});
    Touch(CellCenter(next));
    Touch(CellCenter(next));
    EXPECT_EQ(World().map.cells.TypeAt(next), Type::Tree);

    DragMap({crown.x, crown.y + 30}, crown);  // and back, held by its crown again
    EXPECT_EQ(shop->Tool()->Area(), (IntRect{start.column, start.row, 1, 1}));
    EXPECT_EQ(machine->anchor, machineStart);
}

// A new thing may stand behind one that is there.
TEST_P(TouchTest, WhatIsNewGoesToTheCellThatIsTouched) {
    const Link<Facility> tree = PlantTreeBefore(Only(Type::CapsuleMachine));
    World().map.RemoveObject(Only(Type::CapsuleMachine).anchor);
    LookAt({CrownOf(*tree).x + 50, CrownOf(*tree).y + 20});
    StartBuilding(PlayMode::Place, Type::Tree);
    Touch(CrownOf(*tree));
    EXPECT_EQ(shop->Tool()->Pointed(), tree->anchor.Moved({-1, -1}));
}

class RemovalBarTest : public TouchTest {
  protected:
    RemovalBarTest() : TouchTest(GetParam() ? LanguageList::Japanese : LanguageList::English) {}
};
INSTANTIATE_TEST_SUITE_P(ByLanguage, RemovalBarTest, testing::Bool());

// Only the bar.
class Bar : public ScreenBase {
  public:
    explicit Bar(const ScreenContext& itsContext) : ScreenBase(itsContext, 9) {}

    BuildTool::Offer offer;
    int place = 0;

    void Draw(Graphics& g) const override {
        DrawOffer(g, GetWorld(), Pictures(), offer, Width(), Height() - 33, place);
    }
};

// All of it is read, also in the small letters for a place that is low in the picture.
TEST_P(RemovalBarTest, TheQuestionNamesWhatGoes) {
    const CellPos free = Only(Type::CapsuleMachine).anchor.Moved({1, 1});
    const auto bar = Show(std::make_shared<Bar>(Context()));
    const auto tool = BuildTool::ForClearing(World());
    std::set<std::string> named;
    for (const std::optional<Type>& type : World().records.furniture) {
        if (!type || !type->HasFlag(Type::Movable) || type->group == Type::Lane) {
            continue;
        }
        // The last one of a kind has the longest warnings.
        const std::vector<Facility*> pieces = World().map.FacilitiesOfKind(type->id);
        const Facility* piece =
            pieces.empty() ? World().map.PlaceObject(type->id, 0, free, true) : pieces.front();
        if (piece == nullptr || !World().building.CanTakeAway(*piece)) {
            continue;
        }
        tool->PointAt(piece->anchor);
        tool->Select();
        bar->offer = tool->GetOffer();
        EXPECT_TRUE(bar->offer.isHeard);
        const std::string name = TextService::Lookup(type->name);
        for (const int place : {100, 220}) {
            bar->place = place;
            const PaintingRecord painting;
            Frames(1);
            ASSERT_EQ(painting.parts.size(), 2U);
            EXPECT_NE(painting.parts[0].text.find(name), std::string::npos) << name;
            EXPECT_TRUE(painting.cutTexts.empty()) << painting.parts[0].text;
        }
        named.insert(type->name);
        if (pieces.empty()) {
            World().map.RemoveObject(free);
        }
    }
    EXPECT_GT(named.size(), 25U);
}

}  // namespace
}  // namespace heron
