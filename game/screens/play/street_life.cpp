#include "game/screens/play/street_life.h"

#include <algorithm>
#include <array>
#include <cstdlib>

#include "assets/art_ids.h"
#include "framework/core/values/direction.h"
#include "game/data/furniture_type.h"
#include "game/data/game_event.h"
#include "game/screens/play/map_scene.h"

namespace heron {

struct StreetLife::Habit {
    SeasonArt picture;
    int pictures;       // that look to the left; as many to the right follow
    int steps;          // those of his way of getting on; the next two are for his rests
    int framesPerStep;  // how long each of them is seen
    int speed;          // quarters of a pixel across the screen in a frame
    int height = 0;     // at which he flutters
    bool sleeps = false;
    int restsAfter = 0;  // so many quarters of a pixel
    int rest = 0;        // frames
    int restStep = 12;   // frames for which he keeps still meanwhile
};

const StreetLife::Habit StreetLife::Cat{SeasonArt::Cat, 6, 4, 4, 5, 0, false, 500, 70};
const StreetLife::Habit StreetLife::Gull{SeasonArt::Gull, 5, 3, 2, 12, 0, true, 12000, 120};
const StreetLife::Habit StreetLife::Heron{SeasonArt::Heron, 5, 3, 4, 10, 0, true, 12000, 500, 70};
const std::array<StreetLife::Habit, 4> StreetLife::OfSeason{{
    {SeasonArt::SeasonVisitor, 4, 2, 2, 5, 12, true},           // a butterfly
    {SeasonArt::SeasonVisitor, 4, 2, 3, 4, 0, false, 200, 36},  // a crab
    {SeasonArt::SeasonVisitor, 4, 4, 2, 11, 4},                 // leaves in the wind
    {SeasonArt::SeasonVisitor, 4, 2, 3, 6, 0, true, 150, 40},   // a robin
}};

namespace {

constexpr int PerPixel = 4;
constexpr int Size = 16;  // pixels, of whoever comes

// So many pixels across the screen from a place, along a direction of the map.
IntPoint Beyond(IntPoint place, int direction, int pixels) {
    const IntPoint step = Direction::ScreenSteps[static_cast<size_t>(direction)];
    return {place.x + step.x * pixels, place.y + step.y * pixels / 2};
}

bool IsNear(const IntRect& view, IntPoint place, int margin) {
    return place.x >= view.x - margin && place.x < view.Right() + margin &&
           place.y >= view.y - margin && place.y < view.Bottom() + margin;
}

bool IsNight(const World& world) {
    constexpr int32_t Dusk = 200;
    return world.map.cells.At({0, 0}).light < Dusk;
}

}  // namespace

void StreetLife::Update(const IntRect& view) {
    const int32_t come = world.map.PassersBy();
    const bool isDue = std::exchange(lastCome, come) != come;
    if (habit == nullptr) {
        chance.SetSeed(come);
        if (isDue && chance.NextInt(2) == 0) {  // else it stays quiet for a while
            Begin(view);
        }
        return;
    }
    age++;
    if (rest > 0) {
        rest--;
        return;
    }
    gone += habit->speed;
    if (habit->rest > 0 && gone % habit->restsAfter == 0) {
        rest = habit->rest;
    }
    if (gone > 0 && !IsNear(view, Place(), Flies() ? 200 : 2 * Size)) {
        habit = nullptr;
    } else if (!Flies() && !IsBare(PixelToCell(Beyond(Place(), way.direction, Size)))) {
        way = {Place(), Opposite(way.direction)};
        gone = 0;
    }
}

// The first of them for whom there is a way, beginning with any.
void StreetLife::Begin(const IntRect& view) {
    const Habit* all[]{&Cat, HeronComes() ? &Heron : &Gull,
                       &OfSeason[static_cast<size_t>(world.calendar.GetSeason())]};
    const int first = chance.NextInt(3);
    for (int i = 0; i < 3; i++) {
        const Habit* next = all[(first + i) % 3];
        const bool isBird = next == all[1];
        const std::vector<Way> ways = isBird ? FarWallsIn(view, next == &Heron) : WaysThrough(view);
        if (!ways.empty() && !(next->sleeps && IsNight(world))) {
            habit = next;
            way = ways[static_cast<size_t>(chance.NextInt(static_cast<int>(ways.size())))];
            rest = age = gone = 0;
            while (isBird && IsNear(view, Place(), Size)) {
                gone -= next->speed;
            }
            return;
        }
    }
}

// Only while his story has him here, and seldom even then.
bool StreetLife::HeronComes() {
    constexpr int OneIn = 4;
    const EventLog& events = world.events;
    const bool isHere =
        events.EventSeen(StoryEvent::HeronCame) &&
        (!events.EventSeen(StoryEvent::HeronLeft) || events.EventSeen(StoryEvent::HeronCameBack));
    return isHere && chance.NextInt(OneIn) == 0;
}

// Nobody who buys or sells has anything to do there.
bool StreetLife::IsBare(CellPos cell) const {
    const CellTable& cells = world.map.cells;
    const auto isOnStreet = [&](const StreetEnd& end) {
        return end.direction % 2 == 0 ? end.cell.column == cell.column : end.cell.row == cell.row;
    };
    return cells.TypeAt(cell) == FurnitureType::Ground && cells.FrameAt(cell) == Meadow &&
           !cells.IsCellTaken(cell) && std::ranges::none_of(world.map.Exits(), isOnStreet);
}

std::vector<StreetLife::Way> StreetLife::WaysThrough(const IntRect& view) const {
    constexpr int Shortest = 3;  // cells
    std::vector<Way> found;
    for (const MapCell& cell : world.map.cells.All()) {
        const IntPoint place = CellCenter(cell.pos);
        if (IsNear(view, place, Size) || !IsNear(view, place, 3 * Size)) {
            continue;
        }
        for (int direction = 0; direction < Direction::Count; direction++) {
            int length = 0;
            CellPos next = cell.pos;
            while (IsBare(next) && (length == 0 || IsNear(view, CellCenter(next), Size))) {
                next = next.Neighbour(direction);
                length++;
            }
            if (length > Shortest && IsBare(next)) {
                found.push_back({place, direction});
            }
        }
    }
    return found;
}

// Their upper edges, and the way to them from outside. A fence behind them would hide a tall bird.
std::vector<StreetLife::Way> StreetLife::FarWallsIn(const IntRect& view, bool isTall) const {
    std::vector<Way> found;
    for (const MapCell& cell : world.map.cells.All()) {
        if (cell.type == FurnitureType::OuterWall && cell.facility == nullptr &&
            (cell.frame == LaneShape::Top || cell.frame == LaneShape::Left)) {
            const bool isTop = cell.frame == LaneShape::Top;
            const IntPoint corner = CellToPixel(cell.pos);
            const IntPoint edge{corner.x + (isTop ? 18 : 42), corner.y + 1};
            const int outward = isTop ? Direction::Up : Direction::Left;
            if (IsNear(view, edge, -Size) && (!isTall || IsBare(cell.pos.Neighbour(outward)))) {
                found.push_back({edge, outward});
            }
        }
    }
    return found;
}

IntPoint StreetLife::Place() const {
    return Beyond(way.place, way.direction, std::abs(gone) / PerPixel);
}

std::optional<MapCommand> StreetLife::Picture() const {
    if (habit == nullptr) {
        return std::nullopt;
    }
    const IntPoint place = Place();
    const bool looksRight = Beyond({}, way.direction, gone < 0 ? -1 : 1).x > 0;
    const int step = rest > 0 ? habit->steps + rest / habit->restStep % 2
                              : age / habit->framesPerStep % habit->steps;
    const int dressed = habit == &Heron && world.events.EventSeen(StoryEvent::HeronGotScarf)
                            ? 2 * Heron.pictures
                            : 0;
    const int flutter = habit->height > 0 ? habit->height + std::abs(age % 16 - 8) : 0;
    const CellTable& cells = world.map.cells;
    return MapCommand{.kind = MapCommand::SeasonPicture,
                      .depth = (way.place.y + (Flies() ? 14 : -100)) * DepthPerPixel,
                      .picture = static_cast<int32_t>(habit->picture),
                      .frame = step + (looksRight ? habit->pictures : 0) + dressed,
                      .x = place.x,
                      .y = place.y - flutter - (Flies() ? std::abs(gone) / PerPixel / 4 : 0),
                      .light = cells.At({0, 0}).light};
}

}  // namespace heron
