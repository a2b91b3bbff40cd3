#include "game/screens/play/hidden_people.h"

#include <algorithm>
#include <array>
#include <bit>
#include <cstdlib>

#include "game/screens/play/solid_points.h"

namespace heron {

namespace {

// Points all over somebody who stands or sits, from his feet.
constexpr auto Body = [] {
    constexpr std::array Columns{-7, -5, -3, -1, 1, 3, 5, 7};
    constexpr std::array Rows{-28, -25, -22, -18, -14, -11, -7, -3};
    std::array<IntPoint, Columns.size() * Rows.size()> points{};
    size_t count = 0;
    for (const int row : Rows) {
        for (const int column : Columns) {
            points.at(count++) = {column, row};
        }
    }
    return points;
}();

}  // namespace

HidingThings::HidingThings(const MapLayer& shown, const RecordTables& itsRecords,
                           const GamePictures& itsPictures)
    : records(itsRecords), pictures(itsPictures) {
    things.reserve(shown.size());
    for (const MapCommand& command : shown) {
        if (command.kind == MapCommand::Thing) {
            things.push_back({command.depth, {command.x, command.y}, &command});
        }
    }
}

int HidingThings::Hide(const MapCommand& person) const {
    constexpr int Few = Body.size() / 3;
    constexpr int Many = Body.size() / 2 + 2;
    constexpr int Reach = 100;  // of the largest pictures, from their cell
    uint64_t hidden = 0;
    for (const Thing& thing : things) {
        if (thing.depth > person.depth && std::abs(person.x - thing.corner.x) < Reach &&
            std::abs(person.y - thing.corner.y) < Reach) {
            hidden |= SolidPoints(*thing.command, {person.x, person.y}, Body, records, pictures);
        }
    }
    return std::clamp(std::popcount(hidden) - Few, 0, Many - Few) * 255 / (Many - Few);
}

}  // namespace heron
