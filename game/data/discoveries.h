#pragma once

#include <cstdint>
#include <vector>

#include "game/data/record_tables.h"
#include "game/data/save_index.h"

namespace heron {

// What finished games have found. The save index keeps it for all later games.
struct Discoveries {
    using Marks = std::vector<std::vector<bool>>;

    std::vector<int32_t> furniture;  // by type: 1 = was owned
    std::vector<int32_t> loyalty;    // by character: the highest
    std::vector<int32_t> levels;     // by ingredient: the highest
    Marks pairs;                     // by ingredient and addition: their affinity is known
    Marks thingItems;                // by furniture type and item: its effect is known
    Marks dishItems;                 // by ingredient and item: the same

    // Nothing found yet.
    explicit Discoveries(const RecordTables& tables);

    // Adds what the index keeps. Rows that the tables have got since count as not found, and so
    // does everything when the data are not whole.
    void Read(SaveIndex& index, const RecordTables& tables);
    // What a later version has written for longer tables stays in its place.
    void Write(SaveIndex& index, const RecordTables& tables);
};

// Adds the better scores of another index and all that was found there; the settings stay.
void JoinFinds(SaveIndex& index, SaveIndex other, const RecordTables& tables);

// Sets the marks that are set in the others, too.
void OrMarks(std::vector<bool>& marks, const std::vector<bool>& others);

}  // namespace heron
