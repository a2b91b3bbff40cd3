/*
 * Checks that the parts of a map agree about each other, by following their references from both
 * ends and comparing the counts. ExpectSound looks at the cells and their furniture first, then at
 * the lanes and the plates. A failed ASSERT leaves only the function it stands in, so the lanes
 * are still checked when the cells are wrong.
 */
#pragma once

#include <gtest/gtest.h>

#include <algorithm>

#include "game/characters/map/map_grid.h"
#include "game/data/furniture_type.h"

// What holds for every map, whatever was built, moved and taken away before.

inline void ExpectSoundCells(const heron::MapGrid& map) {
    using namespace heron;
    size_t covered = 0;
    for (const MapCell& cell : map.cells.All()) {
        ASSERT_FALSE(cell.facility.IsLost());
        covered += cell.facility ? 1 : 0;
        for (int side = 0; side < Direction::Count; side++) {
            const CellPos next = cell.pos.Neighbour(side);
            // A side is open from both cells or from neither, and a side at the edge of the map
            // has to be closed.
            ASSERT_EQ(cell.IsOpen(side),
                      map.cells.IsCellInMap(next) && map.cells.At(next).IsOpen(Opposite(side)));
        }
    }
    size_t needed = 0;
    for (const std::shared_ptr<Facility>& piece : map.PlacedObjects()) {
        const IntRect area = piece->Footprint();
        needed += static_cast<size_t>(area.width * area.height);
        for (int32_t row = area.y; row < area.Bottom(); row++) {
            for (int32_t column = area.x; column < area.Right(); column++) {
                ASSERT_EQ(map.cells.FacilityAt({column, row}), piece.get());
            }
        }
    }
    // Each footprint cell was seen to point to its piece, so equal sums mean that no cell points
    // to something that isn't placed. A piece of 2 by 3 cells adds 6 to both.
    ASSERT_EQ(covered, needed);
}

inline void ExpectSoundLanes(const heron::MapGrid& map) {
    using namespace heron;
    size_t lanePieces = 0;
    for (const Lanes::Chain& chain : map.lanes.Chains()) {
        for (size_t i = 0; i < chain.pieces.size(); i++) {
            ASSERT_TRUE(chain.pieces[i]);
            if (chain.isClosed) {
                // The remainder leads from the last piece back to the first: of four pieces, index
                // 3 is followed by index 0.
                ASSERT_EQ(map.lanes.Next(*chain.pieces[i]),
                          chain.pieces[(i + 1) % chain.pieces.size()].Get());
            }
        }
        lanePieces += chain.pieces.size();
    }
    ASSERT_EQ(lanePieces, map.FacilitiesOfGroup(FurnitureType::Lane).size());

    // Each plate is where it thinks it is, once.
    size_t placed = 0;
    for (const std::shared_ptr<Facility>& piece : map.PlacedObjects()) {
        // Starting below zero lets a plate lie at position 0. After that positions must grow, so
        // no two plates of a lane piece share one.
        int32_t before = -1;
        for (const Link<Plate>& plate : piece->IsLane() ? piece->counter->plates : piece->slots) {
            ASSERT_FALSE(plate.IsLost());
            if (plate) {
                placed++;
                ASSERT_EQ(plate->piece, piece.get());
                ASSERT_TRUE(!piece->IsLane() || plate->position > before);
                before = plate->position;
            }
        }
    }
    const auto isPlaced = [](const std::shared_ptr<Plate>& plate) { return bool(plate->piece); };
    // Plates that lie nowhere are left out, so a plate missing from its piece's list makes the
    // counts differ.
    ASSERT_EQ(placed, static_cast<size_t>(std::ranges::count_if(map.lanes.Plates(), isPlaced)));
}

inline void ExpectSound(const heron::MapGrid& map) {
    ExpectSoundCells(map);
    ExpectSoundLanes(map);
}
