#pragma once

#include <functional>

#include "framework/data/codec/data_format_exception.h"
#include "framework/data/codec/data_table.h"
#include "framework/data/codec/field_stream.h"

namespace heron {

// A piece of the saved game: its number, and the list of its fields for saving and loading alike.
// Each part of the game names its own sections; whoever writes or reads the save calls them in the
// order that the save has.
struct SavedSection {
    // What parts keep from one tick to the next. They share this section: each adds its fields, and
    // finds the stream at its end when the save is older than they are.
    static constexpr int Passing = 19;

    int number;
    std::function<void(FieldStream&)> fields;
};

// The table into which a saved game is loaded: the numbers of StateWords, with the EventLog's
// counts as a table below, money and guests of Accounts, the shop's name, and a place for each
// section.
DataTable MakeSaveTemplate();

// Such a table from its stored form. DataFormatException for data that are no saved game,
// LaterVersionException for one that holds more than this version knows: without the rest it would
// be another game.
DataTable ReadSavedTable(ByteView stored);

struct LaterVersionException : DataFormatException {
    using DataFormatException::DataFormatException;
};

}  // namespace heron
