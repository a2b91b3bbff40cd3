#include "framework/input/online/app_table.h"

#include <algorithm>
#include <array>
#include <stdexcept>

#include "framework/core/bytes/byte_reader.h"
#include "framework/core/program/framework_config.h"
#include "framework/core/text/string_util.h"
#include "framework/core/text/text_util.h"
#include "framework/core/values/boxed_value.h"
#include "framework/data/codec/binary_serializer.h"
#include "framework/data/text/text_service.h"
#include "framework/input/online/online_texts.h"

namespace heron {

namespace {

constexpr int ColumnCount = 50;
constexpr size_t MostRows = 10000;

int32_t ReadNumber(const std::string& cell) {
    return IntValue::Parse(cell);
}

// The numbers of devices: what lies below -1 counts as 0, and only the low bits are kept.
int32_t ReadPlatformId(const std::string& cell) {
    const int64_t id = LongValue::Parse(cell);
    return id < -1 ? 0 : static_cast<int32_t>(id);
}

std::string ReadTag(const std::string& cell) {
    return TextUtil::Trim(StringUtil::ToLower(cell));
}

// An empty line has one empty cell.
std::vector<std::string> CellsOf(const std::string& line) {
    std::vector<std::string> cells = TextUtil::SplitPlain(line, ",");
    cells.resize(std::max<size_t>(cells.size(), 1));
    return cells;
}

struct Column {
    int number;
    void (*take)(AppTableRow& row, const std::string& cell);
};

constexpr Column Columns[] = {
    {0, [](AppTableRow& row, const std::string& cell) { row.appId = ReadNumber(cell); }},
    {1, [](AppTableRow& row, const std::string& cell) { row.languageTag = ReadTag(cell); }},
    {2, [](AppTableRow& row, const std::string& cell) { row.title = cell; }},
    {10, [](AppTableRow& row, const std::string& cell) { row.idA = cell; }},
    {11, [](AppTableRow& row, const std::string& cell) { row.valueA = ReadNumber(cell); }},
    {12, [](AppTableRow& row, const std::string& cell) { row.platform2Id = ReadPlatformId(cell); }},
    {23, [](AppTableRow& row, const std::string& cell) { row.idB = cell; }},
    {20, [](AppTableRow& row, const std::string& cell) { row.storeId = cell; }},
    {21, [](AppTableRow& row, const std::string& cell) { row.valueB = ReadNumber(cell); }},
    {22, [](AppTableRow& row, const std::string& cell) { row.platform3Id = ReadPlatformId(cell); }},
};

}  // namespace

AppTable AppTable::Parse(ByteView blob) {
    AppTable table;
    if (blob.empty()) {
        return table;
    }
    ByteReader in(blob);
    table.version = BinarySerializer::ReadInt32(in);
    const std::vector<std::string> lines =
        TextUtil::SplitPlain(BinarySerializer::ReadString(in), "\n");
    if (lines.empty() || lines.size() > MostRows) {
        throw std::invalid_argument("a table of titles without a header, or without an end");
    }

    std::array<int, ColumnCount> places;
    places.fill(-1);
    int place = 0;
    for (const std::string& cell : CellsOf(lines[0])) {
        places.at(static_cast<size_t>(ReadNumber(cell))) = place++;
    }
    for (size_t i = 1; i < lines.size(); ++i) {
        const std::vector<std::string> cells = CellsOf(lines[i]);
        AppTableRow& row = table.rows.emplace_back();
        for (const Column& column : Columns) {
            if (const int at = places[static_cast<size_t>(column.number)]; at >= 0) {
                column.take(row, cells.at(static_cast<size_t>(at)));
            }
        }
    }
    return table;
}

std::vector<AppTableRow> AppTable::Filter(bool byLanguage, bool byPlatform) const {
    const std::string_view tag =
        TextService::IsJapanese() ? online_texts::JapaneseTag : online_texts::EnglishTag;
    const int platform = FrameworkConfig::platformCode;
    std::vector<AppTableRow> fitting;
    std::ranges::copy_if(rows, std::back_inserter(fitting), [&](const AppTableRow& row) {
        const bool isForeign = byLanguage && !row.languageTag.empty() && row.languageTag != tag;
        const bool isAbsent = byPlatform && ((platform == 2 && row.platform2Id == -1) ||
                                             (platform == 3 && row.platform3Id == -1));
        return !isForeign && !isAbsent;
    });
    return fitting;
}

}  // namespace heron
