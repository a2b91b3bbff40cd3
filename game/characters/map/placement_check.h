#pragma once

#include "game/characters/map/map_grid.h"

namespace heron {

class RecordKeeper;

// Whether the player may put something down where he points, and if not, why.
class PlacementCheck {
  public:
    PlacementCheck(const MapGrid& shopMap, const RecordKeeper& recordKeeper)
        : map(shopMap), keeper(recordKeeper) {}

    enum Problem : int32_t {
        None = 0,
        Blocked = 1,       // it does not fit here, for none of the other reasons
        Outside = 2,       // of the shop
        Occupied = 3,      // something stands here already
        Walled = 4,        // a wall does
        NeedsKitchen = 5,  // it stands inside a lane only
        Fenced = 6,        // a plot lies in front of the door
        NeedsWall = 7,     // a door goes into a straight wall on the street
        Across = 8,        // the door lies across its wall
        Doorway = 9,       // a door stands here, with the ground before it
    };

    // For a thing with its lowest cell here. A thing that is moved is not in its own way.
    Problem At(CellPos cell, int32_t type, int32_t frame, const Facility* moved = nullptr) const;

    // The same as if the thing were only one cell large.
    Problem AtCell(CellPos cell, int32_t type, int32_t frame,
                   const Facility* moved = nullptr) const;

    // The cells of the rectangle that can have this floor, and what it costs on all of them.
    std::vector<CellPos> PlaceableCells(const IntRect& area, int32_t type) const;
    int32_t PriceOfPlaceableCells(const IntRect& area, int32_t type) const;

    // The frame in which a thing turns its back to the one lane beside this cell; -1 when there is
    // none, or more than one.
    int32_t FacingBesideLane(CellPos cell) const;

  private:
    // Some things settle the question for all cells at once.
    struct Answer {
        Problem problem = None;
        bool isFinal = false;
    };
    Problem FirstProblem(CellPos cell, const FurnitureType& thing, int32_t frame,
                         const Facility* moved) const;
    Answer Test(CellPos cell, const FurnitureType& thing, int32_t frame) const;
    Problem TestGround(CellPos cell, const FurnitureType& thing) const;
    Problem TestDoor(CellPos cell, int32_t frame) const;

    const MapGrid& map;
    const RecordKeeper& keeper;
};

}  // namespace heron
