#include "game/data/saved_section.h"

#include <algorithm>

#include "framework/data/codec/data_format_exception.h"
#include "game/data/small_records.h"
#include "game/data/state_words.h"

namespace heron {

namespace {

bool HasSameShape(const DataTable& a, const DataTable& b) {
    return a.children.size() == b.children.size() && a.ints.size() == b.ints.size() &&
           a.longs.size() == b.longs.size() && a.texts.size() == b.texts.size() &&
           a.blobs.size() == b.blobs.size();
}

}  // namespace

DataTable MakeSaveTemplate() {
    DataTable events;
    events.ints.assign(EventRecord::Count, 0);
    DataTable table;
    table.children = {events};
    table.ints = StateWords().values;
    table.longs.assign(4, 0);
    table.texts.assign(3, "");
    table.blobs.assign(29, Bytes());
    return table;
}

DataTable ReadSavedTable(ByteView stored) {
    constexpr size_t FewestTexts = 2;  // the third came later
    const DataTable form = MakeSaveTemplate();
    DataTable table;
    table.Load(stored);
    if (table.children.empty() || table.children[0].ints.size() < form.children[0].ints.size() ||
        table.ints.size() < form.ints.size() || table.longs.size() < form.longs.size() ||
        table.texts.size() < FewestTexts || table.blobs.size() < form.blobs.size()) {
        throw DataFormatException("this is no saved game");
    }
    table.texts.resize(std::max(table.texts.size(), form.texts.size()));
    if (!HasSameShape(table, form) || !HasSameShape(table.children[0], form.children[0])) {
        throw LaterVersionException("this game was saved by a later version");
    }
    return table;
}

}  // namespace heron
