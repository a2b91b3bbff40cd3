/*
 * Takes one line of a table apart at its tabs and turns each column into text, numbers, nested
 * lists or scripts. The reading methods share one position, which NextColumn moves on, so they
 * have to be called in the order of the columns. Nested lists are split from the outside in:
 * blocks, then groups, then values, with ParseNumber at the end. Mistakes go to the report through
 * Refuse and reading continues; numbers that name rows are handed to the report as links and not
 * looked up here.
 */
#include "game/data/row_reader.h"

#include <charconv>
#include <utility>

#include "framework/core/text/text_util.h"
#include "game/data/script_forms.h"

namespace heron {

namespace {

// Calls `use` with each trimmed piece of a text; an empty text has none.
template <class Use>
void ForEachPiece(std::string_view text, char separator, Use use) {
    // Without this an empty column would give one empty piece. Empty pieces between or after
    // separators do count: `1;;2` has three, and `1;` has two.
    if (text.empty()) {
        return;
    }
    while (true) {
        const size_t end = text.find(separator);
        use(TextUtil::TrimView(text.substr(0, end)));
        if (end == std::string_view::npos) {
            return;
        }
        text.remove_prefix(end + 1);
    }
}

bool HoldsOnlyMarks(std::string_view text) {
    std::string shown;
    while (!text.empty()) {
        const size_t start = text.find('<');
        // A `<` that is never closed is no mark, so the rest counts as shown text. `<b> </b>`
        // holds only marks; `<b>Hi</b>` and `a < b` don't.
        const size_t end = start == std::string_view::npos ? start : text.find('>', start);
        if (end == std::string_view::npos) {
            return TextUtil::TrimView(shown + std::string(text)).empty();
        }
        shown += text.substr(0, start);
        text.remove_prefix(end + 1);
    }
    return TextUtil::TrimView(shown).empty();
}

}  // namespace

// The line is not copied, so its text has to outlive the reader.
RowReader::RowReader(TableReport& target, TableId id, int number, std::string_view line)
    : report(target), table(id), row(number), rest(line) {}

std::optional<std::string_view> RowReader::NextColumn(const char* column) {
    // The end needs a flag of its own, since an empty rest can still be a column: `a` followed by
    // a tab has two columns, the second one empty. Asking for a third is a fault.
    if (atEnd) {
        Refuse(column, "is missing");
        return std::nullopt;
    }
    const size_t end = rest.find('\t');
    const std::string_view text = rest.substr(0, end);
    atEnd = end == std::string_view::npos;
    // At the end `end` is npos, and npos + 1 would wrap round to 0 and remove nothing.
    rest.remove_prefix(atEnd ? rest.size() : end + 1);
    return TextUtil::TrimView(text);
}

void RowReader::Refuse(const std::string& column, const std::string& reason) {
    report.AddFault(table, row, column, reason);
    // Nothing sets this back to true, so one fault marks the whole row.
    good = false;
}

void RowReader::Expect(bool condition, const char* column, const char* reason) {
    if (!condition) {
        Refuse(column, reason);
    }
}

void RowReader::Text(const char* column, std::string& field) {
    if (const auto text = NextColumn(column)) {
        Expect(!text->empty(), column, "needs a text");
        field = *text;
    }
}

void RowReader::OptionalText(const char* column, std::string& field) {
    // A missing column is reported by NextColumn and then treated as an empty text.
    const std::string_view text = NextColumn(column).value_or("");
    field = HoldsOnlyMarks(text) ? "" : text;
}

void RowReader::Texts(const char* column, char separator, std::vector<std::string>& field) {
    field.clear();
    ForEachPiece(NextColumn(column).value_or(""), separator,
                 [&](std::string_view text) { field.emplace_back(text); });
}

bool RowReader::ParseNumber(const char* column, std::string_view text, NumberRange range,
                            int32_t& value) {
    // from_chars takes no plus sign, so one is removed first. `+5` becomes 5, while `+-5` keeps
    // its sign and is refused below, as is a lone `+`.
    if (text.size() > 1 && text[0] == '+' && text[1] != '-') {
        text.remove_prefix(1);
    }
    int32_t number = 0;
    const char* const end = text.data() + text.size();
    const auto [stop, error] = std::from_chars(text.data(), end, number);
    // `stop` has to reach the end, or `12a` would pass as 12. A number too large for 32 bits ends
    // here as well.
    if (error != std::errc() || stop != end) {
        Refuse(column, "'" + std::string(text) + "' is no number");
        return false;
    }
    if (number < range.lowest || number > range.highest) {
        Refuse(column, std::to_string(number) + " is not between " + std::to_string(range.lowest) +
                           " and " + std::to_string(range.highest));
        return false;
    }
    // Written only after all checks, so a refused number leaves the caller's value alone.
    value = number;
    return true;
}

IntList RowReader::ParseList(const char* column, std::string_view text, NumberRange range) {
    IntList list;
    ForEachPiece(text, ',', [&](std::string_view piece) {
        int32_t value = 0;
        // A refused number is left out: `1,x,3` gives 1 and 3 and one fault. Later values then
        // move forward, so a script column can get further faults from the same mistake.
        if (ParseNumber(column, piece, range, value)) {
            list.push_back(value);
        }
    });
    return list;
}

IntLists RowReader::ParseGroups(const char* column, std::string_view text, NumberRange range) {
    IntLists groups;
    // An empty piece becomes an empty group, so `1,2;;3` gives three groups and the places of the
    // others stay right.
    ForEachPiece(text, ';', [&](std::string_view piece) {
        groups.push_back(ParseList(column, piece, range));
    });
    return groups;
}

void RowReader::Number(const char* column, int32_t& field, NumberRange range) {
    if (const auto text = NextColumn(column)) {
        ParseNumber(column, *text, range, field);
    }
}

void RowReader::Numbers(const char* column, IntList& field, NumberRange range) {
    field = ParseList(column, NextColumn(column).value_or(""), range);
}

void RowReader::Groups(const char* column, IntLists& field, NumberRange range) {
    field = ParseGroups(column, NextColumn(column).value_or(""), range);
}

void RowReader::Blocks(const char* column, std::vector<IntLists>& field, NumberRange range) {
    field.clear();
    ForEachPiece(NextColumn(column).value_or(""), '|', [&](std::string_view piece) {
        field.push_back(ParseGroups(column, piece, range));
    });
}

void RowReader::Link(const char* column, TableId target, int32_t id) {
    // Names no row, so there is nothing to link.
    if (id != -1) {
        report.AddLink(table, row, column, target, id);
    }
}

void RowReader::Id(const char* column, int32_t& field, TableId target) {
    Number(column, field);
    Link(column, target, field);
}

// `first` is the place of the first argument, and the number before it is the kind. In the
// condition 1,7,4,5 it is 2: the kind is 7, with two arguments. The step must hold at least
// `first` numbers, or the unsigned subtraction would wrap.
void RowReader::CheckStep(const char* column, const IntList& step, size_t first,
                          const ScriptForm* form) {
    const auto count = static_cast<int>(step.size() - first);
    if (form == nullptr) {
        Refuse(column, "nothing is known as " + std::to_string(step[first - 1]));
    } else if (count < form->fewest || count > form->most) {
        Refuse(column, std::to_string(step[first - 1]) + " cannot have " + std::to_string(count) +
                           " arguments");
    } else {
        for (size_t i = first; i < step.size(); i++) {
            // The first argument may name a row of another table than the rest. Without a table,
            // or for a parameter, the number is not linked.
            const std::optional<TableId>& target = i == first ? form->first : form->rest;
            if (target && !IsParameter(step[i])) {
                report.AddLink(table, row, column, *target, step[i]);
            }
        }
    }
}

void RowReader::Commands(const char* column, Script& field) {
    Groups(column, field);
    for (const IntList& command : field) {
        // Guards the access to command[0]; a `;` at the end of the column is enough to get here.
        if (command.empty()) {
            Refuse(column, "holds an empty command");
        } else {
            CheckStep(column, command, 1, FormOfCommand(command[0]));
        }
    }
}

void RowReader::Conditions(const char* column, Script& field) {
    Groups(column, field);
    for (const IntList& condition : field) {
        // The size is tested first because both numbers are read right after it.
        if (condition.size() < 2 || condition[0] < 0 || condition[0] > 1) {
            Refuse(column, "holds a condition that does not begin with 0 or 1 and its kind");
        } else {
            CheckStep(column, condition, 2, FormOfCondition(condition[1]));
        }
    }
}

}  // namespace heron
