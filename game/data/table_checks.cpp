#include "game/data/table_checks.h"

#include <algorithm>
#include <array>

#include "game/data/character_record.h"
#include "game/data/growth_record.h"
#include "game/data/small_records.h"

namespace heron {

namespace {

void CheckDish(const RecordTables& tables, const ArrangementRecord& record, TableReport& report) {
    const auto refuse = [&](const char* reason) {
        report.AddFault(TableId::Arrangements, record.id, "Members", reason);
    };
    if (record.members.empty() || record.members[0] == -1 ||
        !tables.HasRow(TableId::Containers, record.container)) {
        return;
    }
    const ContainerRecord& container = tables.containers[record.container];
    std::array<int32_t, 2> free = {container.places[0].start, container.places[1].start};
    for (const IngredientId member : record.members) {
        if (tables.HasRow(TableId::Growth, member)) {
            free[tables.growth[member].row]--;
        }
    }
    if (std::ranges::min(free) < 0) {
        refuse("do not fit into the container");
    }
    const IngredientId first = record.members[0];
    if (tables.HasRow(TableId::Growth, first) &&
        (tables.growth[first].row != 0 || !tables.growth[first].HasVariant(record.container))) {
        refuse("needs a main ingredient that goes into the container");
    }
}

// Whoever the code knows by his number, and what the first dish needs.
void CheckFirstDay(const RecordTables& tables, TableReport& report) {
    const auto demand = [&](bool holds, TableId table, int row, const char* reason) {
        if (!holds) {
            report.AddFault(table, row, "Flags", reason);
        }
    };
    constexpr int32_t PlainContainer = 3;
    demand(tables.containers[PlainContainer].HasFlag(DataRecordBase::FromStart),
           TableId::Containers, PlainContainer, "must be there from the start");
    demand(tables.growth[0].HasFlag(DataRecordBase::FromStart), TableId::Growth, 0,
           "must be there from the start");
    demand(std::ranges::any_of(tables.arrangements,
                               [](const ArrangementRecord& record) {
                                   return record.container == PlainContainer &&
                                          record.members[0] == 0;
                               }),
           TableId::Arrangements, 0, "no dish can be made on the first day");
    demand(tables.nightVisitor >= 0, TableId::Characters, 0, "nobody is the night visitor");
    demand(std::ranges::any_of(tables.characters,
                               [](const CharacterRecord& record) {
                                   return record.HasFlag(CharacterRecord::FirstCook);
                               }),
           TableId::Characters, 0, "nobody can be the first cook");
    // Children stay at home at night, and a guest is chosen among at least two.
    const auto comesAtNight = [](const CharacterRecord& record) {
        return record.HasFlag(CharacterRecord::Guest) &&
               record.HasFlag(DataRecordBase::FromStart) && record.ageClass != 0;
    };
    demand(std::ranges::count_if(tables.characters, comesAtNight) >= 2, TableId::Characters, 0,
           "too few guests come on the first day");
}

}  // namespace

void CheckTables(const RecordTables& tables, TableReport& report) {
    for (size_t row = 0; row < tables.events.size(); row++) {
        if (tables.events[row].id != static_cast<int32_t>(row)) {
            report.AddFault(TableId::Events, static_cast<int>(row), "Id", "is out of order");
        }
    }
    for (const GrowthRecord& record : tables.growth) {
        if (record.pairList.size() != tables.growth.size()) {
            report.AddFault(TableId::Growth, record.id, "PairList",
                            "needs a value for each ingredient");
        }
    }
    for (const ArrangementRecord& record : tables.arrangements) {
        CheckDish(tables, record, report);
    }
    if (report.Faults().empty()) {
        CheckFirstDay(tables, report);
    }
}

}  // namespace heron
