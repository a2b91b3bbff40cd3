#include "game/data/table_report.h"

#include <array>

namespace heron {

namespace {

std::string Describe(const std::vector<TableFault>& faults) {
    std::string text = "The tables hold mistakes:";
    for (const TableFault& fault : faults) {
        text += "\n" + fault.ToString();
    }
    return text;
}

}  // namespace

const char* TableName(TableId table) {
    static constexpr std::array<const char*, TableCount> Names = {
        "events",        "characters", "furniture",    "items",  "contests",
        "patterns",      "containers", "arrangements", "growth", "campaigns",
        "conversations", "messages",   "pages",        "words"};
    return Names.at(static_cast<size_t>(table));
}

std::string TableFault::ToString() const {
    return std::string(TableName(table)) + " " + std::to_string(row) + ", " + column + ": " +
           reason;
}

void TableReport::AddFault(TableId table, int row, const std::string& column,
                           const std::string& reason) {
    faults.push_back({table, row, column, reason});
}

void TableReport::AddLink(TableId table, int row, const char* column, TableId target, int id) {
    links.push_back({table, row, column, target, id});
}

void TableReport::CheckLinks(const std::function<bool(TableId, int)>& hasRow) {
    for (const Link& link : links) {
        if (!hasRow(link.target, link.id)) {
            AddFault(link.table, link.row, link.column,
                     std::string(TableName(link.target)) + " has no " + std::to_string(link.id));
        }
    }
    links.clear();
}

TableException::TableException(std::vector<TableFault> found)
    : std::runtime_error(Describe(found)), faults(std::move(found)) {}

}  // namespace heron
