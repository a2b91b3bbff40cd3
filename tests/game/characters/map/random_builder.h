/*
 * Changes a live map by random actions, each going through the same checks and planner that the
 * tests use or the map offers. Act carries out one action, and many of them come to nothing
 * because the drawn cell or piece doesn't suit. BuildMissing can be called afterwards to add
 * seats, a door, a reception and a kitchen station. The seed fixes the sequence of draws, so
 * adding or removing a draw changes everything that follows.
 */
#pragma once

#include "game/characters/map/lane_planner.h"
#include "game/characters/map/placement_check.h"
#include "game/data/record_keeper.h"

// Does what a player could do to the shop, without sense or mercy.
class RandomBuilder {
  public:
    RandomBuilder(heron::MapGrid& shopMap, heron::RecordKeeper& keeper, int64_t seed)
        : map(shopMap),
          records(keeper.records),
          planner(shopMap, keeper.records),
          check(shopMap, keeper),
          random(seed) {}

    void Act() {
        // Of eight draws two build, two take away, one moves and two drag lanes; only 7 is left
        // for opening land.
        switch (random.NextInt(8)) {
            case 0:
            case 1:
                Build();
                break;
            case 2:
            case 3:
                TakeAway();
                break;
            case 4:
                Move();
                break;
            case 5:
            case 6:
                Drag();
                break;
            default:
                OpenLand();
                break;
        }
    }

    // What a shop cannot do without, as far as there is room for it.
    void BuildMissing() {
        // A drag may also take lanes away, so ten of them don't promise eight seats.
        for (int i = 0; i < 10 && map.CountSeats() < 8; i++) {
            Drag();
        }
        for (const int32_t type : {Type::Door, Type::Reception, Type::KitchenStation}) {
            if (map.FacilitiesOfKind(type).empty()) {
                // This gives up after 50 cells, so the piece may still be missing afterwards.
                Build(type);
            }
        }
    }

  private:
    using CellPos = heron::CellPos;
    using Type = heron::FurnitureType;

    CellPos AnyCell() {
        const heron::MapGrid::Span& span = map.CellSpan();
        // Both ends of the span count, hence the 1: columns 7 to 16 need a draw from ten numbers.
        return {span.minColumn + random.NextInt(span.maxColumn - span.minColumn + 1),
                span.minRow + random.NextInt(span.maxRow - span.minRow + 1)};
    }

    int32_t AnyFrame(const Type& type) {
        const auto count = static_cast<int32_t>(type.facings.size());
        // A type without facings gets frame 0, and no number is drawn for it.
        return count == 0 ? 0 : type.facings[static_cast<size_t>(random.NextInt(count))].frame;
    }

    // Null when the cell is empty, not usable or part of a plot. Lanes do come back, so the
    // callers must sort them out.
    heron::Facility* AnyMovable() {
        const CellPos cell = AnyCell();
        heron::Facility* piece = map.cells.FacilityAt(cell);
        return piece != nullptr && map.IsUsable(cell) && piece->type != Type::Plot ? piece
                                                                                   : nullptr;
    }

    void Build() {
        const int32_t type = random.NextInt(static_cast<int32_t>(records.furniture.size()));
        // The number may have no row in the table, so this has to be asked before the record is
        // read. Lanes are left to Drag and plots to OpenLand.
        if (records.HasRow(heron::TableId::Furniture, type) &&
            records.Furniture(type).HasFlag(Type::Movable) && type != Type::Plot &&
            records.Furniture(type).group != Type::Lane) {
            Build(type);
        }
    }

    void Build(int32_t type) {
        for (int i = 0; i < 50; i++) {
            const CellPos cell = AnyCell();
            const int32_t frame = AnyFrame(records.Furniture(type));
            if (check.At(cell, type, frame) == heron::PlacementCheck::None) {
                map.PlaceObject(type, frame, cell);
                return;
            }
        }
    }

    void TakeAway() {
        const heron::Facility* piece = AnyMovable();
        if (piece != nullptr && !piece->IsLane()) {
            // The drawn cell may be any cell of a larger piece, so the removal goes by its anchor.
            map.RemoveObject(piece->anchor);
        }
    }

    void Move() {
        heron::Facility* piece = AnyMovable();
        if (piece == nullptr || piece->IsLane()) {
            return;
        }
        const CellPos cell = AnyCell();
        const int32_t frame = AnyFrame(piece->Record());
        // Passing the piece keeps its present cells from blocking its own move.
        if (check.At(cell, piece->type, frame, piece) == heron::PlacementCheck::None) {
            map.MoveObject(*piece, frame, cell);
        }
    }

    void Drag() {
        const CellPos corner = AnyCell();
        // The corner lies within the span, but the area of up to 6 by 5 cells may reach beyond it.
        const heron::IntRect area{corner.column, corner.row, 1 + random.NextInt(6),
                                  1 + random.NextInt(5)};
        // The plain lane stands here twice to be drawn half the time; the fast lane and taking
        // away get a quarter each.
        const std::array<int32_t, 4> types{Type::PlainLane, Type::PlainLane, Type::FastLane,
                                           heron::LanePlanner::TakeAway};
        planner.Plan(area, types[static_cast<size_t>(random.NextInt(4))]);
        planner.Commit();
    }

    void OpenLand() {
        for (heron::Facility* plot : map.FacilitiesOfKind(Type::Plot)) {
            // Each plot has one chance in a hundred, and the first success ends the loop. With 50
            // usable plots about two calls in five open one.
            if (random.NextInt(100) == 0 && map.IsUsable(plot->anchor)) {
                map.OpenArea(*plot);
                return;
            }
        }
    }

    // The map and the records are only referred to, so both must outlive the builder.
    heron::MapGrid& map;
    heron::RecordTables& records;
    heron::LanePlanner planner;
    heron::PlacementCheck check;
    heron::RandomSource random;
};
