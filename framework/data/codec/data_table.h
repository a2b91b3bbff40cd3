#pragma once

#include <optional>
#include <string>
#include <vector>

#include "framework/core/bytes/bytes.h"

namespace heron {

// A tree of value arrays: the container of a saved game and of the index of saves. The sections of
// a save lie in `blobs`.
//
// To load stored data, fill a copy of a template: a table with arrays of the wanted lengths and the
// values that hold where the data have none.
struct DataTable {
    std::vector<DataTable> children{};
    std::vector<int32_t> ints{};
    std::vector<int64_t> longs{};
    std::vector<std::string> texts{};
    std::vector<std::optional<Bytes>> blobs{};

    Bytes ToBytes() const;

    // Fills the table from what ToBytes gave. An array that has elements keeps its length: surplus
    // values are dropped, missing ones keep what was there. An empty array takes all of them.
    // Children are filled in the same way. On an error (StreamEndException for data that end too
    // early, DataFormatException for too deep a tree) the table stays as it was.
    void Load(ByteView bytes);

    // The same for data that may end between two sections.
    void LoadTolerant(ByteView bytes);

    // Keeps the number of blobs, but makes all of them empty.
    void ClearBlobs();

    bool operator==(const DataTable&) const = default;
};

}  // namespace heron
