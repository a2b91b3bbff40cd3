/*
 * Holds the constant table of what people do at kinds of furniture that need more than a plain
 * place in the middle: where they stand, in which pose, and for what amusement or workbench. The
 * table keeps pointers to functions, which build the lists of places when FurnitureType::FindUse
 * calls them; the outer list goes by frame, the inner one by the number of the place. Find is the
 * way in and gives null for a type without a row, for which FindUse makes up places itself.
 */
#include "game/data/furniture_use.h"

#include <algorithm>
#include <iterator>

#include "framework/core/values/direction.h"
#include "game/data/furniture_type.h"
#include "game/data/pose.h"

namespace heron {

namespace {

using Places = std::vector<Place>;

// Binds the function as a template argument, so that the result takes no arguments and fits the
// places field of the table. List n is for frame n.
template <Places (*places)(int32_t frame)>
std::vector<Places> ForEachFacing() {
    return {places(0), places(1), places(2), places(3)};
}

// The desk stands between the clerk and the guest, who look at each other.
Places AtReception(int32_t frame) {
    // The two stand on opposite sides of the cell's middle, 30, 15: a step of 1, -1 puts the guest
    // at 40, 10 and the clerk at 20, 20.
    const IntPoint step = Direction::ScreenSteps[static_cast<size_t>(frame)];
    const Place guest{.x = 30 + 10 * step.x,
                      .y = 15 + 5 * step.y,
                      .facing = (frame + 2) % 4,
                      .pose = Pose::Walk,
                      .lineDirection = frame};
    const Place clerk{.group = Place::ForStaff,
                      .x = 30 - 10 * step.x,
                      .y = 15 - 5 * step.y,
                      .facing = frame,
                      .pose = Pose::Stand};
    Place paying = guest;
    paying.group = Place::ForPaying;
    return {guest, clerk, paying};
}

// Both seats lie in one cell at the default y of 15, 12 pixels apart; drawY lifts the picture by 4
// without moving the place.
Places OnBench(int32_t frame) {
    const Place left{
        .x = 24, .facing = frame, .drawY = -4, .pose = Pose::Sit, .lineDirection = frame};
    Place right = left;
    right.x = 36;
    return {left, right};
}

// The cook looks at the lane, where the dish lies too; the second place is for putting it there.
Places AtStation(int32_t frame) {
    const Place cooks{
        .group = Place::ForStaff, .facing = frame, .pose = Pose::Stand, .lineDirection = frame};
    Place serves = cooks;
    serves.pose = Pose::PutOnLane;
    return {cooks, serves};
}

// At its edge, for beside it may be a wall.
std::vector<Places> InTestKitchen() {
    // One list is enough, as FurnitureType::Places falls back to list 0 for other frames.
    return {{{.group = Place::ForStaff, .x = 14, .y = 23, .pose = Pose::Shape}}};
}

// Machines have their front at the lower left or the lower right.
template <Pose::Id pose>
std::vector<Places> BeforeMachine() {
    // Frame 0 has the guest at the lower left looking up right, frame 1 at the lower right looking
    // up left. The line runs the opposite way, behind his back.
    return {{{.x = 0, .y = 30, .facing = 0, .pose = pose, .lineDirection = 2}},
            {{.x = 60, .y = 30, .facing = 3, .pose = pose, .lineDirection = 1}}};
}

// He is drawn before the thing, which fills the back of the cell.
template <Pose::Id pose, int facing = Direction::Down>
std::vector<Places> InFront() {
    // Only the picture moves, 6 left and 3 down; the place stays in the middle of the cell.
    // lineDirection keeps its -1.
    return {{{.facing = facing, .drawX = -6, .drawY = 3, .pose = pose}}};
}

// He is drawn in the middle of the four cells.
template <Pose::Id pose>
std::vector<Places> InTheMiddle() {
    return {{{.facing = 2, .drawY = -15, .pose = pose}}};
}

std::vector<Places> OnDeckChair() {
    return {{{.facing = 2, .pose = Pose::Walk, .lineDirection = 2}}};
}

// A new row has to agree with the data table, or a check in ParseRow fails: an amusement needs the
// ForGuests flag, a workbench the Station group, and the other way round. A type with neither can
// still have a row for its places, like the bench.
constexpr FurnitureUse Uses[] = {
    {.type = FurnitureType::Reception, .places = ForEachFacing<AtReception>},
    {.type = FurnitureType::Bench, .places = ForEachFacing<OnBench>},
    {.type = FurnitureType::TestKitchen, .places = InTestKitchen},
    {.type = FurnitureType::KitchenStation,
     .places = ForEachFacing<AtStation>,
     .workbench = Workbench{.stepSpeed = 1, .putsAfter = 6, .servesFor = 12, .hasStandIn = true}},
    {.type = FurnitureType::FastStation,
     .places = ForEachFacing<AtStation>,
     .workbench = Workbench{.speedBonus = 50, .qualityBonus = 10, .putsAfter = 2, .servesFor = 4}},

    {.type = FurnitureType::DrinksMachine,
     .places = BeforeMachine<Pose::Walk>,
     .amusement = Amusement{.pastime = Pastime::BuyDrink, .times = {90, 50, 30}}},
    {.type = FurnitureType::WishingStone,
     .places = BeforeMachine<Pose::Walk>,
     .amusement = Amusement{.pastime = Pastime::Touch, .times = {65, 45, 25}}},
    {.type = FurnitureType::WindBell,
     .places = BeforeMachine<Pose::Walk>,
     .amusement = Amusement{.pastime = Pastime::Touch, .times = {65, 45, 25}}},
    {.type = FurnitureType::BigDrum,
     .places = BeforeMachine<Pose::Walk>,
     .amusement = Amusement{.pastime = Pastime::Drum, .times = {70, 50, 30}}},
    {.type = FurnitureType::DeckChair,
     .places = OnDeckChair,
     .amusement = Amusement{.pastime = Pastime::LieDown, .times = {70, 50, 30}}},
    {.type = FurnitureType::MarbleGame,
     .places = BeforeMachine<Pose::Enjoy>,
     .amusement = Amusement{.pastime = Pastime::PlayMarbles, .times = {90, 50, 30}}},
    {.type = FurnitureType::CapsuleMachine,
     .places = BeforeMachine<Pose::Walk>,
     .amusement = Amusement{.pastime = Pastime::TurnKnob, .times = {100, 70, 40}}},
    {.type = FurnitureType::SingingStage,
     .places = InTheMiddle<Pose::Perform>,
     .amusement = Amusement{.pastime = Pastime::Sing, .times = {170, 110, 50}, .isLively = true}},
    {.type = FurnitureType::CashMachine,
     .places = BeforeMachine<Pose::Walk>,
     .amusement = Amusement{.pastime = Pastime::DrawMoney, .times = {120, 100}}},
    {.type = FurnitureType::TeaStand,
     .places = InFront<Pose::Enjoy>,
     .amusement =
         Amusement{.pastime = Pastime::DrinkTea, .times = {120, 70, 40}, .isLively = true}},
    {.type = FurnitureType::IceStall,
     .places = InFront<Pose::Sit>,
     .amusement = Amusement{.pastime = Pastime::EatIce, .times = {110, 70, 40}}},
    {.type = FurnitureType::NewspaperRack,
     .places = InFront<Pose::Enjoy>,
     .amusement = Amusement{.pastime = Pastime::Read, .times = {100, 70, 40}}},
    {.type = FurnitureType::Swing,
     .places = InTheMiddle<Pose::Stand>,
     .amusement = Amusement{.pastime = Pastime::Swing, .times = {100, 70, 40}, .isLively = true}},
    {.type = FurnitureType::Telescope,
     .places = InFront<Pose::Sit, Direction::Up>,
     .amusement =
         Amusement{
             .pastime = Pastime::Stargaze, .times = {115, 70, 40}, .variants = 2, .rarity = 8}},
    {.type = FurnitureType::Carousel,
     .places = InTheMiddle<Pose::Ride>,
     .amusement = Amusement{.pastime = Pastime::Ride, .times = {100, 70, 40}, .isLively = true}},
    {.type = FurnitureType::GuestBook,
     .places = InFront<Pose::Walk, Direction::Up>,
     .amusement = Amusement{.pastime = Pastime::Write, .times = {100, 70, 40}}},
    {.type = FurnitureType::SnackCart,
     .places = InFront<Pose::Sit>,
     .amusement = Amusement{.pastime = Pastime::EatSnacks, .times = {100, 70, 40}, .variants = 3}},
};

}  // namespace

// Searches from the front, so a second row for the same type would never be found. The result
// points into constant data, which lets FurnitureType keep the addresses of its amusement and
// workbench.
const FurnitureUse* FurnitureUse::Find(int32_t type) {
    const auto found = std::ranges::find(Uses, type, &FurnitureUse::type);
    return found == std::end(Uses) ? nullptr : found;
}

}  // namespace heron
