#pragma once

#include <functional>

#include "framework/data/codec/data_format_exception.h"
#include "framework/data/codec/data_table.h"
#include "framework/data/codec/field_stream.h"

namespace heron {

// The forms that saved games have had. A game is read in the form in which it was saved, and saved
// in the newest one. Whoever saves something new, wherever it stands, adds a form here and asks for
// it with FieldStream::Since; a new StateWord, event or row of a table needs none.
enum class SaveForm : int64_t {
    First,    // of the versions that did not write it down
    Counted,  // games know their form, and which one was written last
    Applied,  // who has applied for work is kept until the player has chosen
    Dressed,  // people keep their looks
    Newest = Dressed,
};

// A piece of the saved game: its number, and the list of its fields for saving and loading alike.
// Each part of the game names its own sections; whoever writes or reads the save calls them in the
// order that the save has.
struct SavedSection {
    // What parts keep from one tick to the next. They share this section; the first saves end
    // somewhere between two of them.
    static constexpr int Passing = 19;

    int number;
    std::function<void(FieldStream&)> fields;
};

// Places among the longs of a saved game, behind those of Accounts.
enum SavedLong : size_t {
    FormLong = 4,     // a SaveForm
    WrittenLong = 5,  // the higher one of two saves of a place was written later; 0 = unknown
    BesideLong = 6,   // mark of the other save of the place when this one goes on from it, else 0
    SavedLongCount
};
// Stands beside that mark in a save that holds only some seconds more than the other one.
constexpr int64_t HardlyMore = int64_t{1} << 32;

// The table into which a saved game is loaded: the numbers of StateWords, with the EventLog's
// counts as a table below, money and guests of Accounts, the shop's name, and a place for each
// section.
DataTable MakeSaveTemplate();

// Such a table from its stored form. What it lacks because it is older has the value with which a
// game begins. DataFormatException for data that are no saved game, LaterVersionException for one
// that holds more than this version knows: without the rest it would be another game.
DataTable ReadSavedTable(ByteView stored);

struct LaterVersionException : DataFormatException {
    using DataFormatException::DataFormatException;
};

}  // namespace heron
