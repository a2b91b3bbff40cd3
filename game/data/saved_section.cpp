/*
 * Builds the empty table of a saved game and fits stored tables to it. ReadSavedTable loads the
 * bytes and then has Complete hold each list against the template: one too short is no saved game,
 * one too long comes from a later version, and the others are filled up from the template.
 */
#include "game/data/saved_section.h"

#include "game/data/small_records.h"
#include "game/data/state_words.h"

namespace heron {

namespace {

// Brings an array to the length that it has today. None of them was ever shorter than `fewest`.
template <class T>
void Complete(std::vector<T>& saved, const std::vector<T>& form, size_t fewest) {
    if (saved.size() < fewest) {
        throw DataFormatException("this is no saved game");
    }
    if (saved.size() > form.size()) {
        throw LaterVersionException("this game was saved by a later version");
    }
    // A save with 4 longs gets the template's entries 4 to 6, which are 0, so its form reads as
    // First.
    saved.insert(saved.end(), form.begin() + static_cast<ptrdiff_t>(saved.size()), form.end());
}

}  // namespace

DataTable MakeSaveTemplate() {
    DataTable events;
    events.ints.assign(EventRecord::Most, 0);
    DataTable table;
    table.children = {events};
    table.ints = StateWords().values;
    table.longs.assign(SavedLongCount, 0);
    table.texts.assign(3, "");
    table.blobs.assign(29, Bytes());
    return table;
}

DataTable ReadSavedTable(ByteView stored) {
    const DataTable form = MakeSaveTemplate();
    DataTable table;
    table.Load(stored);
    Complete(table.children, form.children, 1);
    Complete(table.children[0].ints, form.children[0].ints, EventRecord::Fewest);
    Complete(table.ints, form.ints, 86);
    Complete(table.longs, form.longs, 4);
    Complete(table.texts, form.texts, 2);
    Complete(table.blobs, form.blobs, 29);
    // FormLong can be read only after Complete, since a save with 4 longs has no such entry.
    if (table.longs[FormLong] > static_cast<int64_t>(SaveForm::Newest)) {
        throw LaterVersionException("this game was saved in a later form");
    }
    return table;
}

}  // namespace heron
