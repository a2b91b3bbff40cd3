#include "game/screens/play/selection.h"

#include <algorithm>
#include <limits>

#include "game/data/furniture_type.h"
#include "game/screens/play/person_look.h"

namespace heron {

namespace {

constexpr int FramesToKeep = 6;
constexpr int FigureWidth = 22;  // what counts as him, up from his feet
constexpr int FigureHeight = 34;

bool IsOnFigure(const Agent& person, IntPoint point) {
    const IntPoint feet = person.display;
    return point.x >= feet.x - FigureWidth / 2 && point.x < feet.x + FigureWidth / 2 &&
           point.y >= feet.y - FigureHeight && point.y < feet.y;
}

int SquaredDistance(IntPoint a, IntPoint b) {
    return (a.x - b.x) * (a.x - b.x) + (a.y - b.y) * (a.y - b.y);
}

// The middle of its food.
IntPoint MiddleOf(const Plate& plate) {
    const IntPoint point = Lanes::PointOf(plate);
    return {point.x - 1, point.y - 3};
}

// The nearest of those on whose figure the point is.
Agent* FindPerson(const People::List& people, IntPoint point) {
    Agent* nearest = nullptr;
    int least = std::numeric_limits<int>::max();
    for (const std::shared_ptr<Agent>& person : people) {
        if (!IsShownOnMap(*person) || !IsOnFigure(*person, point)) {
            continue;
        }
        const int distance = SquaredDistance({person->display.x, person->display.y - 15}, point);
        if (distance < least) {
            least = distance;
            nearest = person.get();
        }
    }
    return nearest;
}

}  // namespace

const Agent* Selection::WorkerAt(IntPoint point) const {
    const Agent* worker = FindPerson(world.people.Staff(), point);
    const bool isSeen = worker != nullptr && !world.contests.IsThere(worker->typeIndex);
    return isSeen && worker->target ? worker : nullptr;
}

Plate* Selection::PlateNear(IntPoint point, int radius) const {
    Plate* nearest = nullptr;
    int least = radius * radius;
    const CellPos middle = PixelToCell(point);
    for (const CellPos cell : CellsOf({middle.column - 1, middle.row - 1, 3, 3})) {
        const Facility* piece = world.map.cells.FacilityAt(cell);
        if (piece == nullptr || !piece->IsLane()) {
            continue;
        }
        for (const Link<Plate>& riding : piece->counter->plates) {
            if (riding && riding->dish && SquaredDistance(MiddleOf(*riding), point) < least) {
                least = SquaredDistance(MiddleOf(*riding), point);
                nearest = riding.Get();
            }
        }
    }
    return nearest;
}

bool Selection::PickAt(IntPoint point, int radius) {
    if (Agent* found = FindPerson(world.people.Guests(), point)) {
        if (person == found) {
            return false;
        }
        Clear();
        person = found;
        return true;
    }
    Plate* found = PlateNear(point, radius);
    const Agent* worker = WorkerAt(point);
    const bool isHidden = found && worker && MiddleOf(*found).y < worker->display.y;
    if (found == nullptr || isHidden || plate == found) {
        return false;
    }
    Clear();
    plate = found;
    return true;
}

bool Selection::IsAt(IntPoint point) const {
    constexpr int Reach = 10;
    return (person && IsOnFigure(*person, point)) ||
           (plate && plate->piece && SquaredDistance(MiddleOf(*plate), point) < Reach * Reach);
}

void Selection::Clear() {
    person = nullptr;
    plate = nullptr;
    framesAway = 0;
    isFollowed = false;
}

void Selection::Update(IntPoint cursor) {
    const bool hasLeft = person ? !IsShownOnMap(*person) : plate && !plate->piece;
    framesAway = IsFollowed() || IsAt(cursor) ? 0 : framesAway + 1;
    if (hasLeft || framesAway > FramesToKeep) {
        Clear();
    }
}

bool Selection::LeadsAway(IntPoint view) const {
    const bool isGuest = person->HasFlag(Agent::TurnedIn) && !person->HasFlag(Agent::IsLeaving);
    if (isGuest || world.map.cells.IsCellTaken(person->Cell())) {
        return false;
    }
    const auto fromDoor = [this](IntPoint point) {
        int32_t least = std::numeric_limits<int32_t>::max();
        for (const Facility* door : world.map.FacilitiesOfKind(FurnitureType::Door)) {
            least = std::min(least, door->anchor.Distance(PixelToCell(point)));
        }
        return least;
    };
    return fromDoor(PlaceOfPerson()) > fromDoor(view);
}

IntPoint Selection::PlaceOfPerson() const {
    return {person->display.x, person->display.y - 10};
}

}  // namespace heron
