#pragma once

#include <span>

#include "game/characters/map/cell_table.h"
#include "game/data/dishes.h"
#include "game/data/state_words.h"

namespace heron {

// The conveyor lanes and everything that rides on them. Lane pieces form loops; a row of them that
// does not come back to its start stands still, and its plates with it.
//
// All plates live here, those in stations and in people's hands too. A plate that is gone reads as
// none for everybody who had a link to it.
class Lanes {
  public:
    // Plates keep this distance, in steps.
    static constexpr int PlateGap = 5;

    Lanes(CellTable& mapCells, Dishes& allDishes, StateWords& stateWords);

    // A new plate in somebody's hand.
    Plate& MakePlate(const DishPtr& dish, Plate::State state, int32_t marks);

    // Stations. False, and nothing happens, when there is no free slot.
    bool PutIntoStation(Plate& plate, Facility& station);

    // Steps on a lane piece are counted from where plates enter it. A place for a plate is free
    // when no other rides too near, on the neighbouring pieces either, and nobody else has claimed
    // such a place for a plate that he is about to put down.
    struct Claim {
        CellPos cell;  // of the lane piece
        int32_t position = 0;
    };
    bool IsGapFree(const Facility& piece, int position, std::span<const Claim> claims = {}) const;
    void PutOnLane(Plate& plate, Facility& piece, int position);

    // Whether the way from a plate to the next one on the lane is longer than the gap. `number` is
    // that of the plate on its piece; where the next piece is empty, or there is none, it always
    // is.
    bool IsRouteBreakAt(const Facility& piece, size_t number) const;

    // From its lane or station into somebody's hand. Its state is his business.
    void TakeOff(Plate& plate);

    // Thrown away: it counts, and after closing time its dish may be kept for the morning.
    void Discard(Plate& plate);
    // Gone without being thrown away: the empty plate of a guest.
    void Remove(Plate& plate);

    // The segments before and behind a lane piece, in running direction; null without a loop.
    Facility* Previous(const Facility& piece) const { return Neighbour(piece, -1); }
    Facility* Next(const Facility& piece) const { return Neighbour(piece, 1); }
    int Length(const Facility& piece) const;  // pieces of its loop, 0 without one
    // How full its loop is, in percent. A loop holds three plates a piece.
    int ChainFill(const Facility& piece) const;
    int CountOnLoop(const Facility& piece, const DishPtr& dish) const;

    // The lane piece that a cook's station looks at, or null; one that is still to be built, too.
    Facility* CounterOf(const Facility& station) const;
    Facility* CounterBefore(CellPos station, int facing) const;

    // Where a riding plate is, in pixels of the map; it lies 6 pixels above the floor.
    static IntPoint PointOf(const Plate& plate);

    void BeginBusinessDay();  // nothing thrown away yet
    void Tick();              // all plates of the loops move one step

    void DiscardAll(const Facility& piece);  // that ride or stand on it
    // What rides or stands in a station when the night begins is thrown away, with its dish kept.
    void ClearForNight();

    // Lane pieces in running direction: a loop, or a row that leads nowhere.
    struct Chain {
        std::vector<Link<Facility>> pieces;
        bool isClosed = false;
    };
    const std::vector<Chain>& Chains() const { return chains; }

    // Finds the chains anew; after lane pieces have changed.
    void FindChains(std::span<const std::shared_ptr<Facility>> pieces);
    // Counts the segments from station to station; after stations have changed too.
    void ResetFacilityLinks(std::span<const std::shared_ptr<Facility>> pieces);

    const std::vector<std::shared_ptr<Plate>>& Plates() const { return plates; }
    int CountOnLoops(const Dish& dish) const;  // plates that ride
    void Reset();                              // no loops, no plates

  private:
    void Discard(Plate& plate, bool keepDish);
    void DiscardAll(const Facility& piece, bool keepDishes);
    const Chain* LoopOf(const Facility& piece) const;
    Facility* Neighbour(const Facility& piece, int step) const;
    Facility* Follower(const Facility& piece) const;

    CellTable& cells;
    Dishes& dishes;
    StateWords& words;
    std::vector<Chain> chains;
    std::vector<std::shared_ptr<Plate>> plates;
};

}  // namespace heron
