#pragma once

#include <cstdint>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "framework/core/bytes/bytes.h"

namespace heron {

// One of the maker's titles in one language.
struct AppTableRow {
    int32_t appId = 0;
    std::string languageTag;  // empty: in any language
    std::string title;
    std::string idA;  // two names by which links to a store may call it
    int32_t valueA = 0;
    int32_t platform2Id = -1;  // its number on those devices; -1 when it is not offered there
    std::string idB;
    std::string storeId;  // the name that leads to its page
    int32_t valueB = 0;
    int32_t platform3Id = -1;
};

// The list of the maker's titles. It comes with the game, and anew from the server.
struct AppTable {
    static constexpr int NoVersion = -1;

    int32_t version = NoVersion;
    std::vector<AppTableRow> rows;

    // Reads a stored or received table: its version and its text, lines of cells with commas
    // between them, below a line of column numbers. No bytes are an empty table. Otherwise it is
    // read whole or not at all: StreamEndException, std::invalid_argument, std::out_of_range.
    static AppTable Parse(ByteView blob);

    // The titles that suit the player: his language, this device.
    std::vector<AppTableRow> Filter(bool byLanguage, bool byPlatform) const;
};

}  // namespace heron
