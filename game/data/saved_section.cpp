#include "game/data/saved_section.h"

#include "framework/data/codec/data_format_exception.h"
#include "game/data/small_records.h"
#include "game/data/state_words.h"

namespace heron {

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
    table.children.resize(form.children.size());
    table.children[0].ints.resize(form.children[0].ints.size());
    table.ints.resize(form.ints.size());
    table.longs.resize(form.longs.size());
    table.texts.resize(form.texts.size());
    table.blobs.resize(form.blobs.size());
    return table;
}

}  // namespace heron
