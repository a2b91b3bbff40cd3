#include "framework/data/text/table_texts.h"

#include <algorithm>
#include <stdexcept>
#include <utility>

#include "framework/core/text/string_util.h"
#include "framework/core/text/text_util.h"
#include "framework/core/text/utf8.h"
#include "framework/core/values/boxed_value.h"
#include "framework/data/codec/data_format_exception.h"

namespace heron {

namespace {

constexpr std::string_view TableEnding = ".tsv";

std::string ReadSeparator(std::string_view code) {
    std::string separator;
    Utf8::Append(separator, static_cast<char32_t>(IntValue::Parse(code)));
    return separator;
}

}  // namespace

SeparatorList ReadSeparators(std::string_view text) {
    SeparatorList list;
    for (const std::string& line : TextUtil::SplitLines(text)) {
        if (line.empty()) {
            continue;
        }
        try {
            const std::vector<std::string> fields = TextUtil::SplitFields(line, ",");
            list[StringUtil::ToLower(fields.at(0))] = {ReadSeparator(fields.at(1)),
                                                       ReadSeparator(fields.at(2))};
        } catch (const std::logic_error&) {
            throw DataFormatException("no separators of a table: " + line);
        }
    }
    return list;
}

TableTexts::TableTexts(const Terms& terms, const TermTexts& texts, SeparatorList tables)
    : separators(std::move(tables)) {
    for (const auto& [id, own] : texts) {
        const Term& term = terms.at(id);
        const auto table = separators.find(term.category);
        if (table == separators.end()) {
            continue;
        }
        for (size_t i = 0; i < std::min(own.size(), term.sources.size()); i++) {
            const std::string text = TextUtil::Replace(
                TextUtil::Replace(own[i], table->second.record, ""), table->second.field, "");
            for (const Term::Cell& cell : term.cells) {
                cells[term.category][cell.row].push_back({cell.column + i, text});
            }
        }
    }
}

Bytes TableTexts::Translate(std::string_view name, Bytes table) const {
    if (!name.ends_with(TableEnding)) {
        return table;
    }
    name.remove_suffix(TableEnding.size());
    name.remove_prefix(name.find_last_of("/\\") + 1);  // to the start without a folder
    const auto rows = cells.find(StringUtil::ToLower(name));
    if (rows == cells.end()) {
        return table;
    }
    const TableSeparators& cut = separators.at(rows->first);
    std::vector<std::string> records =
        TextUtil::SplitPlain(TextUtil::DecodeText(table), cut.record);
    for (const auto& [row, replaced] : rows->second) {
        if (row >= records.size()) {
            break;
        }
        std::vector<std::string> fields = TextUtil::SplitPlain(records[row], cut.field);
        for (const Cell& cell : replaced) {
            if (cell.column < fields.size()) {
                fields[cell.column] = cell.text;
            }
        }
        records[row] = TextUtil::Join(fields, cut.field);
    }
    const std::string text = TextUtil::Join(records, cut.record);
    return {text.begin(), text.end()};
}

}  // namespace heron
