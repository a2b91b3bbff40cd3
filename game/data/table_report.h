#pragma once

#include <cstdint>
#include <functional>
#include <stdexcept>
#include <string>
#include <vector>

namespace heron {

// The tables that other tables name rows of.
enum class TableId {
    Events,
    Characters,
    Furniture,
    Items,
    Contests,
    Patterns,
    Containers,
    Arrangements,
    Growth,
    Campaigns,
    Conversations,
    Messages,
    Pages,
    Words,
};
constexpr int TableCount = 14;

const char* TableName(TableId table);  // "events", as its file

// Something wrong in a table, and where.
struct TableFault {
    TableId table;
    int row;  // counted from 0
    std::string column;
    std::string reason;

    std::string ToString() const;
    bool operator==(const TableFault&) const = default;
};

// What is found while tables are read. Rows that a column names can only be looked for when all
// tables are there, so they are noted first.
class TableReport {
  public:
    void AddFault(TableId table, int row, const std::string& column, const std::string& reason);
    void AddLink(TableId table, int row, const char* column, TableId target, int id);

    // Turns every link to a row that does not exist into a fault.
    void CheckLinks(const std::function<bool(TableId, int)>& hasRow);

    const std::vector<TableFault>& Faults() const { return faults; }

  private:
    struct Link {
        TableId table;
        int row;
        const char* column;
        TableId target;
        int id;
    };

    std::vector<TableFault> faults;
    std::vector<Link> links;
};

// The tables cannot be played with. The message names each fault in a line.
class TableException : public std::runtime_error {
  public:
    explicit TableException(std::vector<TableFault> found);

    const std::vector<TableFault> faults;
};

}  // namespace heron
