#pragma once

#include "game/characters/map/map_grid.h"
#include "game/characters/map/room_outline.h"

namespace heron {

// Lanes are laid and taken away by dragging a rectangle over the shop. The planner finds the loops
// that come of it; Commit builds them.
//
// A rectangle that meets a loop of the same type grows together with it. Loops of other types, and
// those from which something is taken away, close anew around what is left of them, if that is at
// least two cells wide. Movable things make way; walls, doors and whatever can't be moved stay.
class LanePlanner {
  public:
    LanePlanner(MapGrid& shopMap, RecordTables& allRecords) : map(shopMap), records(allRecords) {}

    // Plans a lane over the cells, or with type TakeAway their clearing. A rectangle one cell wide
    // counts as two cells wide; a single cell gives nothing.
    static constexpr int32_t TakeAway = -1;
    void Plan(IntRect area, int32_t type);
    static IntRect Widened(const IntRect& area);  // as it counts for a lane

    // Plans the floor of the room where a kitchen was. What may stand only there keeps it until it
    // goes itself.
    void PlanFloorsWithoutLane();

    // What will become of a cell.
    struct Change {
        int32_t lane = -1;       // type of a new lane piece, -1 = none
        int32_t shape = 0;       // of it
        bool isCleared = false;  // what stands there goes
        int32_t floor = -1;      // new floor, below things too, -1 = it stays

        bool operator==(const Change&) const = default;
    };
    Change At(CellPos cell) const;
    bool IsEmpty() const;

    // It would run round something that guests have to get to, and kitchens are closed to them.
    // Such a plan is not for building.
    bool ShutsSomethingIn() const { return shutsSomethingIn; }

    // A new loop has no cell inside, so no cook can ever put a plate on it.
    bool LacksRoomForCook() const { return lacksRoomForCook; }

    // Of the planned pieces that are new.
    int32_t Price() const;

    void Commit();

  private:
    // A lane that stands or will stand, with what it encloses.
    struct Kitchen {
        int32_t type = -1;
        RoomOutline lane;
        std::vector<CellPos> inside;

        bool Meets(const IntRect& area) const;
        bool Encloses(const IntRect& area) const;
        template <class Action>
        void ForEachCell(Action action) const;
    };

    std::vector<Kitchen> StandingKitchens() const;
    std::vector<Kitchen> Redraw(const IntRect& area, int32_t type,
                                const std::vector<Kitchen>& met) const;
    bool CanHoldLane(CellPos cell) const;
    bool ShutsSomethingIn(const std::vector<Kitchen>& planned,
                          const std::vector<Kitchen>& standing) const;
    bool HasFreeCell(const IntRect& area, const std::vector<Kitchen>& standing) const;
    bool PlanPieces(const Kitchen& kitchen);
    void PlanFloor(CellPos cell, int32_t floor);
    void ClearWholeThings();
    Change& ChangeAt(CellPos cell);

    MapGrid& map;
    RecordTables& records;
    std::vector<Change> changes;  // by row; empty without a plan
    bool shutsSomethingIn = false;
    bool lacksRoomForCook = false;
};

}  // namespace heron
