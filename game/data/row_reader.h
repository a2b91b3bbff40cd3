#pragma once

#include <concepts>
#include <cstdint>
#include <limits>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "game/data/record_id.h"
#include "game/data/script.h"
#include "game/data/table_report.h"

namespace heron {

struct ScriptForm;

using IntList = std::vector<int32_t>;
using IntLists = std::vector<IntList>;

// Both ends belong to it.
struct NumberRange {
    int32_t lowest = std::numeric_limits<int32_t>::min();
    int32_t highest = std::numeric_limits<int32_t>::max();
};

// Reads the columns of one record in their order; each operation gives the column's name as it
// stands in the table's head. Inside a column `,` divides values, `;` groups, `|` blocks. Blanks
// around values don't count, and an empty column is an empty list.
//
// A wrong column goes into the report and leaves its field alone, so one run finds all mistakes.
class RowReader {
  public:
    RowReader(TableReport& report, TableId table, int row, std::string_view line);

    void Text(const char* column, std::string& field);          // must not be empty
    void OptionalText(const char* column, std::string& field);  // only marks like <b> = empty
    void Texts(const char* column, char separator, std::vector<std::string>& field);

    void Number(const char* column, int32_t& field, NumberRange range = {});
    void Numbers(const char* column, IntList& field, NumberRange range = {});
    void Groups(const char* column, IntLists& field, NumberRange range = {});
    void Blocks(const char* column, std::vector<IntLists>& field, NumberRange range = {});

    // Numbers that name rows of a table; -1 names none.
    void Id(const char* column, int32_t& field, TableId target);
    template <class Record>
    void Id(const char* column, RecordId<Record>& field);
    template <class Record>
    void Ids(const char* column, std::vector<RecordId<Record>>& field);
    template <class Record>
    void IdGroups(const char* column, std::vector<std::vector<RecordId<Record>>>& field);
    void Link(const char* column, TableId target, int32_t id);  // for numbers read before

    void Conditions(const char* column, Script& field);
    void Commands(const char* column, Script& field);

    // False once a column was wrong: what is worked out from the columns then makes no sense.
    bool IsGood() const { return good; }
    void Refuse(const std::string& column, const std::string& reason);
    void Expect(bool condition, const char* column, const char* reason);

  private:
    template <class Record>
    std::vector<RecordId<Record>> Name(const char* column, const IntList& numbers);
    std::optional<std::string_view> NextColumn(const char* column);
    bool ParseNumber(const char* column, std::string_view text, NumberRange range, int32_t& value);
    IntList ParseList(const char* column, std::string_view text, NumberRange range);
    IntLists ParseGroups(const char* column, std::string_view text, NumberRange range);
    void CheckStep(const char* column, const IntList& step, size_t first, const ScriptForm* form);

    TableReport& report;
    TableId table;
    int row;
    std::string_view rest;
    bool atEnd = false;
    bool good = true;
};

// The table in which a kind of record stands.
template <class Record>
inline constexpr TableId TableOf = [] {
    if constexpr (std::same_as<Record, CharacterRecord>) {
        return TableId::Characters;
    } else if constexpr (std::same_as<Record, ContainerRecord>) {
        return TableId::Containers;
    } else {
        static_assert(std::same_as<Record, GrowthRecord>);
        return TableId::Growth;
    }
}();

template <class Record>
void RowReader::Id(const char* column, RecordId<Record>& field) {
    int32_t number = field;
    Id(column, number, TableOf<Record>);
    field = RecordId<Record>::Of(number);
}

template <class Record>
void RowReader::Ids(const char* column, std::vector<RecordId<Record>>& field) {
    IntList numbers;
    Numbers(column, numbers);
    field = Name<Record>(column, numbers);
}

template <class Record>
void RowReader::IdGroups(const char* column, std::vector<std::vector<RecordId<Record>>>& field) {
    IntLists groups;
    Groups(column, groups);
    field.clear();
    for (const IntList& group : groups) {
        field.push_back(Name<Record>(column, group));
    }
}

template <class Record>
std::vector<RecordId<Record>> RowReader::Name(const char* column, const IntList& numbers) {
    std::vector<RecordId<Record>> ids;
    for (const int32_t number : numbers) {
        Link(column, TableOf<Record>, number);
        ids.push_back(RecordId<Record>::Of(number));
    }
    return ids;
}

}  // namespace heron
