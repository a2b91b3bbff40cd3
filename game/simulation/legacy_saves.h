#pragma once

#include <optional>

#include "framework/data/codec/data_table.h"

namespace heron {

// What the first version of the game kept on the device: an index, and up to four games of a head
// and a body each. Both functions answer none when the data are not whole.
struct LegacySaves {
    static constexpr int Count = 4;

    // As SaveIndex::Load takes it. Of the games it tells only which place was played last.
    static std::optional<DataTable> ReadIndex(ByteView stored);

    // As MakeSaveTemplate shapes it, with positions in the old form.
    static std::optional<DataTable> ReadGame(ByteView head, ByteView body);
};

}  // namespace heron
