#include "game/data/saved_section.h"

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

}  // namespace heron
