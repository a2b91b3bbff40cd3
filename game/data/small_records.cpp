/*
 * Reads the rows of some small tables and keeps what a game changes in them. ParseRow fills in
 * what is fixed; for containers, Reset and Fields build on it, as both need the row sizes, so it
 * has to run first. Reset sets the state with which a game begins, and Fields lists that state for
 * the save.
 */
#include "game/data/small_records.h"

#include <algorithm>

namespace heron {

void EventRecord::ParseRow(RowReader& row) {
    int32_t number = id;
    int32_t repeat = 0;
    row.Number("Id", number, {0, Most - 1});
    id = RecordId<EventRecord>::Of(number);
    row.OptionalText("Name", name);
    row.Number("Repeats", repeat, {0, 1});
    row.Number("CheckTime", checkTime, {0, 5});
    row.Conditions("Conditions", conditions);
    row.Commands("Commands", commands);
    // The column is read as a number with the range 0 to 1 and only then becomes a bool.
    repeats = repeat == 1;
}

void ContainerRecord::ParseRow(RowReader& row) {
    std::array<IntList, 2> sizes;
    row.Text("Name", name);
    row.OptionalText("ShortName", shortName);
    row.Number("Order", order, {0, 4});
    row.Numbers("PlateColours", plateColours, {0, 7});
    row.Numbers("RowSizesA", sizes[0], {1, 6});
    row.Numbers("RowSizesB", sizes[1], {1, 6});
    row.Number("Price", price, {0});
    row.Number("Work", work, {0});
    row.Number("Portions", portions, {1, 6});
    row.Text("UnlockText", unlockText);
    row.Text("Description", description);
    row.Number("Flags", flags);

    row.Expect(plateColours.size() == 7, "PlateColours", "needs seven values");
    row.Expect(sizes[0].size() == 2, "RowSizesA", "needs two numbers");
    row.Expect(sizes[1].size() == 2, "RowSizesB", "needs two numbers");
    // A list that failed the checks above may have fewer than two entries, so they are taken only
    // from a good row.
    if (row.IsGood()) {
        shortName = shortName.empty() ? name : shortName;
        places = {RowSize{sizes[0][0], sizes[0][1]}, RowSize{sizes[1][0], sizes[1][1]}};
    }
}

// A container there from the start is both unlocked and marked as new; another one has neither.
void ContainerRecord::Reset() {
    rowSizes = {places[0].start, places[1].start};
    isNew = HasFlag(FromStart);
    state = isNew ? Unlocked : Locked;
}

void ContainerRecord::Fields(FieldStream& fields) {
    fields.UInt8(state, {Locked, Unlocked});
    fields.Bool(isNew);
    for (size_t row = 0; row < rowSizes.size(); row++) {
        fields.UInt8(rowSizes[row], {1, places[row].most});
        // A stored 1 in a row that begins with 3 places becomes 3, so a save never leaves a row
        // smaller than its table has it.
        rowSizes[row] = std::max(rowSizes[row], places[row].start);
    }
}

// A full row stays as it is: with at most 4 places, 3 becomes 4 and 4 stays 4. A row number
// outside the array throws.
void ContainerRecord::AddPlace(int row) {
    const auto i = static_cast<size_t>(row);
    rowSizes.at(i) = std::min(rowSizes.at(i) + 1, places.at(i).most);
}

void ArrangementRecord::ParseRow(RowReader& row) {
    row.Text("Name", name);
    row.Id("Container", container);
    row.Ids("Members", members);
    row.OptionalText("Description", description);
    // The id is below 0 when no container is named.
    row.Expect(container >= 0, "Container", "needs one");
    row.Expect(!members.empty(), "Members", "needs ingredients, or -1");
}

// Unlike containers, arrangements have no flag for the start, so each begins locked.
void ArrangementRecord::Reset() {
    state = Locked;
    isNew = false;
}

void ArrangementRecord::Fields(FieldStream& fields) {
    fields.UInt8(state, {Locked, Unlocked});
    fields.Bool(isNew);
}

void PatternRecord::ParseRow(RowReader& row) {
    row.Text("Name", name);
    row.Blocks("Pattern", pattern);
    row.Groups("ListA", listA);
    row.Groups("ListB", listB);
}

}  // namespace heron
