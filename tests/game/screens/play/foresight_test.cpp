#include <gtest/gtest.h>

#include <functional>
#include <set>

#include "framework/data/text/language_list.h"
#include "framework/data/text/text_service.h"
#include "game/characters/guest.h"
#include "game/data/notices.h"
#include "game/data/shop_text.h"
#include "game/screens/play/build_tool.h"
#include "tests/game/screens/grown_shop.h"
#include "tests/game/simulation/test_world.h"

namespace heron {
namespace {

// What can be used, found out as guests and cooks do: they look for a way, and for a lane.
struct Uses {
    int seats = 0;
    int seatsWithoutCook = 0;
    int fame = 0;
    std::multiset<std::string> useless;

    static Uses In(World& world) {
        while (!std::ranges::all_of(world.map.PlacedObjects(), &Facility::IsFinished)) {
            world.map.TickPieces({});
        }
        Uses uses;
        uses.fame = world.rating.ComputeRating();
        std::set<int32_t> lanesWithCook;
        for (const Facility* station : world.map.FacilitiesOfGroup(FurnitureType::Station)) {
            const Facility* lane = world.map.lanes.CounterOf(*station);
            lanesWithCook.insert(lane == nullptr ? -1 : lane->counter->chain);
        }
        bool hasReception = false;
        for (const std::shared_ptr<Facility>& piece : world.map.PlacedObjects()) {
            const FurnitureType& type = piece->Record();
            if (piece->IsLane()) {
                uses.seats += piece->HasSeat() && FindsWay(world, *piece) ? 1 : 0;
                const bool isIdle =
                    piece->HasSeat() && !lanesWithCook.contains(piece->counter->chain);
                uses.seatsWithoutCook += isIdle ? 1 : 0;
            } else if (type.group == FurnitureType::Station) {
                const Facility* lane = world.map.lanes.CounterOf(*piece);
                if (lane == nullptr || world.map.lanes.Next(*lane) == nullptr) {
                    uses.useless.insert(type.name);
                }
            } else if (type.id == FurnitureType::Door) {
                if (!LeadsIn(world, *piece)) {
                    uses.useless.insert(type.name);
                }
            } else if (type.useMode != -1 || type.id == FurnitureType::Reception ||
                       type.id == FurnitureType::Bench) {
                const bool isFound = FindsWay(world, *piece);
                hasReception = hasReception || (isFound && type.id == FurnitureType::Reception);
                if (!isFound) {
                    uses.useless.insert(type.name);
                }
            }
        }
        uses.seats = hasReception ? uses.seats : 0;
        return uses;
    }

    static bool LeadsIn(World& world, const Facility& door) {
        bool leadsIn = false;
        for (const CellPos part : CellsOf(door.Footprint())) {
            leadsIn = leadsIn || world.map.cells.At(part).IsOpen(Opposite(door.Facing()));
        }
        return leadsIn;
    }
    static bool FindsWay(World& world, const Facility& piece) {
        return std::ranges::any_of(world.map.AreaNodes(), [&](const AreaNode& entrance) {
            return world.map.ways.FindRoute(entrance.area.cell, piece.anchor, -1, true)
                .goal.IsSet();
        });
    }
};

// Builds, moves and takes away without sense, and listens to what he is told beforehand.
class Listener {
  public:
    Listener(World& shop, int64_t seed) : world(shop), random(seed) {}

    void Act() {
        const int choice = random.NextInt(4);
        tool = choice == 0   ? BuildTool::ForMoving(world)
               : choice == 1 ? BuildTool::ForClearing(world)
                             : BuildTool::ForType(world, AnyType());
        tool->PointAt(AnyCell());
        if (tool->mode == PlayMode::Lay || tool->mode != PlayMode::Place) {
            tool->PointAt(AnyPiece());
            tool->Select();  // takes hold of a corner or of a thing
            tool->PointAt(AnyCell());
        }
        if (tool->CanTurn() && random.NextInt(2) == 0) {
            tool->Turn();
        }
        if (tool->ChosenLand() == nullptr) {
            Compare();
        }
    }

    std::multiset<std::string> heard;  // without numbers and names

  private:
    CellPos AnyCell() {
        const MapGrid::Span& span = world.map.CellSpan();
        return {span.minColumn + random.NextInt(span.maxColumn - span.minColumn + 1),
                span.minRow + random.NextInt(span.maxRow - span.minRow + 1)};
    }
    CellPos AnyPiece() {
        const auto& pieces = world.map.PlacedObjects();
        return pieces[static_cast<size_t>(random.NextInt(static_cast<int32_t>(pieces.size())))]
            ->anchor;
    }
    int32_t AnyType() {
        int32_t type = -1;
        while (!world.building.CanBuild(type)) {
            type = random.NextInt(static_cast<int32_t>(world.records.furniture.size()));
        }
        return type;
    }

    void Compare() {
        while (!world.notices.FloatingTexts().empty()) {
            world.notices.TickFloatingTexts();
        }
        const Uses before = Uses::In(world);
        const BuildTool::Offer offer = tool->GetOffer();
        if (offer.question != nullptr) {
            return;  // he has come back to where he was
        }
        const int32_t revision = world.map.Revision();
        if (tool->Select() != nullptr || offer.isDoubtful) {
            ASSERT_EQ(world.map.Revision(), revision);
            for (int frame = 0; frame < 10; ++frame) {
                tool->PointAt(tool->Pointed());
            }
            tool->Select();  // once more, in spite of it
        }
        const Uses after = Uses::In(world);
        const auto& notices = world.notices.FloatingTexts();
        const std::string told = notices.empty() ? "" : FillText(notices.back().text);
        ASSERT_TRUE(offer.name.ends_with(told) || told.empty())
            << offer.name << " / " << told << ": the same before and afterwards";
        heard.insert(told.substr(0, told.find_first_of(":0123456789")));

        const bool isUseless = told.starts_with("Faces no lane: ") ||
                               told.starts_with("Out of reach: ") ||
                               told.starts_with("Front blocked: ");
        if (told == "None left.") {
            ASSERT_EQ(after.seats, 0) << told;
            return;
        }
        if (told.starts_with("Seats without a cook: ")) {
            ASSERT_EQ(std::stoi(told.substr(told.find(": ") + 2)),
                      after.seatsWithoutCook - before.seatsWithoutCook);
            return;
        }
        // Where guests still get to a seat, no smaller loss may hide that of a cook or a reception.
        const auto stops = [&](const std::string& name) {
            return after.useless.count(name) > before.useless.count(name);
        };
        if (after.seats > 0 && (stops("Kitchen station") || stops("Reception"))) {
            ASSERT_TRUE(told == "Faces no lane: Kitchen station" ||
                        told == "Out of reach: Reception")
                << told;
            return;
        }
        const int seats = after.seats - before.seats;
        const int fame = after.fame - before.fame;
        const auto isTold = [&](const std::string& text) { return told == text; };
        const bool isAboutSeats = told.starts_with("Seats lost: ") ||
                                  told.starts_with("Way to seats blocked: ") ||
                                  told.starts_with("Takes up seats: ");
        if (seats < 0 && told != "Out of reach: Reception") {
            ASSERT_TRUE(isAboutSeats && told.ends_with(": " + std::to_string(-seats))) << told;
        } else if (told.starts_with("Things out of use: ")) {
            const auto number = static_cast<size_t>(std::stoi(told.substr(told.find(": ") + 2)));
            ASSERT_GE(number + before.useless.size(), after.useless.size()) << told;
            ASSERT_GT(std::min(number, after.useless.size()), 1U) << told;
        } else if (std::ranges::any_of(after.useless, stops)) {
            const std::string name = told.substr(told.find(": ") + 2);
            ASSERT_TRUE(isUseless) << told;
            ASSERT_GT(after.useless.count(name), 0U) << told;
        } else if (isUseless) {
            ASSERT_EQ(tool->mode, PlayMode::Move) << "from one such place to another: " << told;
        }
        if (told.starts_with("Too far from a door: ")) {
            ASSERT_TRUE(HasPassedBy(told.substr(told.find(": ") + 2))) << told;
        }
        if (isAboutSeats) {
            ASSERT_LT(seats, 0) << told;
        } else if (told.ends_with("more seats.")) {
            ASSERT_EQ(std::stoi(told), seats) << told;
        } else if (told.starts_with("Fame lost: ")) {
            ASSERT_PRED1(isTold, "Fame lost: " + std::to_string(-fame)) << told;
        } else if (const size_t plus = told.find("fame +"); plus != std::string::npos) {
            ASSERT_EQ(std::stoi(told.substr(plus + 6)), fame) << told;
        }
    }

    bool HasPassedBy(const std::string& name) {
        return std::ranges::any_of(world.map.PlacedObjects(), [&](const auto& piece) {
            return piece->Record().name == name && !IsNearDoor(world.shop, *piece);
        });
    }

    World& world;
    RandomSource random;
    std::unique_ptr<BuildTool> tool;
};

class ForesightTest : public testing::TestWithParam<int> {};

INSTANTIATE_TEST_SUITE_P(Years, ForesightTest, testing::Values(1, 9));

TEST_P(ForesightTest, WhatIsSaidBeforehandIsWhatComes) {
    TextService::Select(LanguageList::English, {}, false);
    std::set<std::string> missing = {"Seats lost", "Way to seats blocked", "Out of reach",
                                     "Fame lost"};
    // Who has lost all his seats has none to lose, and begins with another shop.
    for (int shop = 0; shop < 20 && !missing.empty(); shop++) {
        TestWorld world(GetParam());
        GrowShop(world, GetParam());
        world.accounts.AddMoney(1'000'000'000, Account::Other);
        Listener player(world, GetParam() + shop);
        for (int i = 0; i < 100 && !HasFatalFailure(); i++) {
            player.Act();
        }
        ASSERT_FALSE(HasFatalFailure());
        std::erase_if(missing, [&](const std::string& text) { return player.heard.count(text); });
    }
    EXPECT_TRUE(missing.empty()) << *missing.begin();
}

// What is proposed is built at once, until the shop is full.
TEST_P(ForesightTest, NewThingsBeginWhereTheyAreOfUseIfThereIsRoom) {
    TextService::Select(LanguageList::English, {}, false);
    TestWorld world(GetParam());
    GrowShop(world, GetParam());
    world.accounts.AddMoney(1'000'000'000, Account::Other);
    const MapGrid::Span& room = world.map.CellSpan();
    enum { Impossible, Doubtful, Good };
    const auto judge = [](const BuildTool& tool) {
        const BuildTool::Offer offer = tool.GetOffer();
        return offer.refusal != nullptr ? Impossible : offer.isDoubtful ? Doubtful : Good;
    };
    for (const std::optional<FurnitureType>& type : world.records.furniture) {
        if (!type || !world.building.CanBuild(type->id)) {
            continue;
        }
        for (const int column : {room.minColumn, room.maxColumn}) {
            for (const int row : {room.minRow, room.maxRow}) {
                const auto tool = BuildTool::ForType(world, type->id);
                tool->Begin({column, row});
                const auto proposed = judge(*tool);
                if (proposed == Good) {
                    tool->Select();
                    continue;
                }
                for (const MapCell& cell : world.map.cells.All()) {
                    tool->PointAt(cell.pos);
                    ASSERT_LE(judge(*tool), proposed)
                        << type->name << " at " << cell.pos.column << ", " << cell.pos.row;
                }
            }
        }
    }
}

// All is tried in one copy of the shop, from which each try is taken back.
TEST_P(ForesightTest, WhoHasTriedEveryPlaceHearsTheSameAsWhoComesAnew) {
    TextService::Select(LanguageList::English, {}, false);
    TestWorld world(GetParam());
    GrowShop(world, GetParam());
    const auto told = [](const BuildTool& tool) {
        const BuildTool::Offer offer = tool.GetOffer();
        return offer.refusal != nullptr ? "impossible" : offer.name;
    };
    const auto compare = [&](const std::function<std::unique_ptr<BuildTool>()>& make) {
        const auto tool = make();
        for (const MapCell& cell : world.map.cells.All()) {
            if (cell.belongsToShop) {
                tool->PointAt(cell.pos);
                const auto other = make();
                other->PointAt(cell.pos);
                ASSERT_EQ(told(*tool), told(*other)) << cell.pos.column << ", " << cell.pos.row;
            }
        }
    };
    for (const int32_t type : {+FurnitureType::Reception, +FurnitureType::KitchenStation,
                               +FurnitureType::Door, +FurnitureType::WindBell}) {
        SCOPED_TRACE(world.records.Furniture(type).name);
        world.records.Furniture(type).state = FurnitureType::Unlocked;
        compare([&] { return BuildTool::ForType(world, type); });
        const std::vector<Facility*> pieces = world.map.FacilitiesOfKind(type);
        if (!pieces.empty()) {
            compare([&] {
                auto tool = BuildTool::ForMoving(world);
                tool->Take(pieces.front()->anchor);
                return tool;
            });
        }
    }
}

}  // namespace
}  // namespace heron
