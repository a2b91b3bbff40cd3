#include "game/data/furniture_places.h"

#include "framework/core/maths/math_util.h"
#include "framework/core/values/direction.h"
#include "game/data/game_tables.h"

namespace heron {

namespace {

using Places = std::vector<Place>;

enum PlaceGroup : int32_t { ForGuest, ForStaff, ForPaying };

// The desk stands between the clerk and the guest, who look at each other.
Places AtReception(int32_t frame) {
    const IntPoint step = GameTables::ScreenSteps[static_cast<size_t>(frame)];
    const Place guest{ForGuest, 30 + 10 * step.x, 15 + 5 * step.y, (frame + 2) % 4, 0, 0, 0, 2,
                      frame};
    const Place clerk{ForStaff, 30 - 10 * step.x, 15 - 5 * step.y, frame, 0, 0, 0, 6};
    Place paying = guest;
    paying.group = ForPaying;
    return {guest, clerk, paying};
}

Places OnBench(int32_t frame) {
    return {{ForGuest, 24, 15, frame, 0, -4, 0, 10, frame},
            {ForGuest, 36, 15, frame, 0, -4, 0, 10, frame}};
}

// The cook looks at the lane, where the dish lies too; the second place is for putting it there.
Places AtStation(int32_t frame) {
    return {{ForStaff, 30, 15, frame, 0, 0, 0, 6, frame},
            {ForStaff, 30, 15, frame, 0, 0, 0, 30, frame}};
}

// Machines have their front at the lower left or the lower right.
std::vector<Places> BeforeMachine(int32_t pose) {
    return {{{ForGuest, 0, 30, 0, 0, 0, 0, pose, 2}}, {{ForGuest, 60, 30, 3, 0, 0, 0, pose, 1}}};
}

// He is drawn before the thing, which fills the back of the cell.
std::vector<Places> InFront(int32_t pose) {
    return {{{ForGuest, 30, 15, 2, -6, 3, 0, pose}}};
}

// He is drawn in the middle of the four cells.
std::vector<Places> InTheMiddle(int32_t pose) {
    return {{{ForGuest, 30, 15, 2, 0, -15, 0, pose}}};
}

std::vector<Places> ForEachFacing(Places (*places)(int32_t)) {
    return {places(0), places(1), places(2), places(3)};
}

}  // namespace

std::vector<std::vector<Place>> PlacesOfType(int32_t type) {
    switch (type) {
        case FurnitureType::Reception:
            return ForEachFacing(AtReception);
        case FurnitureType::Bench:
            return ForEachFacing(OnBench);
        case FurnitureType::KitchenStation:
        case FurnitureType::FastStation:
            return ForEachFacing(AtStation);
        case FurnitureType::TestKitchen:  // at its edge, for beside it may be a wall
            return {{{ForStaff, 14, 23, 0, 0, 0, 0, 50}}};
        case FurnitureType::DrinksMachine:
        case FurnitureType::WishingStone:
        case FurnitureType::WindBell:
        case FurnitureType::BigDrum:
        case FurnitureType::CapsuleMachine:
        case FurnitureType::CashMachine:
            return BeforeMachine(2);
        case FurnitureType::MarbleGame:
            return BeforeMachine(10);
        case FurnitureType::DeckChair:
            return {{{ForGuest, 30, 15, 2, 0, 0, 0, 2, 2}}};
        case FurnitureType::SingingStage:
            return InTheMiddle(81);
        case FurnitureType::Swing:
            return InTheMiddle(6);
        case FurnitureType::Carousel:
            return InTheMiddle(89);
        case FurnitureType::TeaStand:
        case FurnitureType::NewspaperRack:
            return InFront(84);
        case FurnitureType::IceStall:
        case FurnitureType::Telescope:
        case FurnitureType::SnackCart:
            return InFront(10);
        case FurnitureType::GuestBook:
            return InFront(2);
        default:
            return {};
    }
}

Place TurnPlace(Place place, int quarterTurns) {
    // A cell is about twice as wide as high; the turn happens on square ground.
    constexpr float Stretch = 2.107f;
    constexpr float Flatten = 0.474f;
    const int turns = (quarterTurns % 4 + 4) % 4;
    FloatPoint turned = Direction::RotateOffset(
        FloatPoint{static_cast<float>(place.x), static_cast<float>(place.y) * Stretch}, turns);
    turned.x += turned.x < 0 ? 59 : 0;
    turned.y += turned.y < 0 ? 58.996f : 0;
    place.x = Truncate(turned.x + 0.5f);
    place.y = Truncate(turned.y * Flatten + 0.5f);
    place.facing = (place.facing + turns) % 4;
    if (place.lineDirection >= 0) {
        place.lineDirection = (place.lineDirection + turns) % 4;
    }
    return place;
}

}  // namespace heron
