#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "framework/core/bytes/byte_reader.h"
#include "framework/core/bytes/bytes.h"
#include "framework/input/online/server_record.h"

namespace heron {

class OnlineService;

// The rows that the game's server keeps for all players: writes the own ones, reads any, looks for
// players and ranks them. For jobs; all of it throws RequestFailed. Lists are texts with
// online_texts::ListSeparator between their elements; clean what a player typed with
// ColumnValues::ForList before it goes into one.
class ServerTables {
  public:
    explicit ServerTables(OnlineService& itsService) : service(itsService) {}

    // A row of the player himself; see ServerRecord.
    ServerRecord OwnRecord(int32_t slot, std::string_view columns = {},
                           bool writesFirst = true) const;

    // Writes and reads. The answers are copies, in the same order.
    ServerRecord SyncRecord(const ServerRecord& record);
    std::vector<ServerRecord> SyncRecords(const std::vector<ServerRecord>& records,
                                          std::string_view target = {});

    // Finds rows of all players.
    struct Search {
        std::string target;
        std::optional<std::string> columns;     // to read; the usual ones
        std::optional<std::string> conditions;  // such as `grade>=3`; the usual ones
        std::string order;
        std::string rangeColumn;  // a number that lies within these ends
        int64_t rangeLeast = 0;
        int64_t rangeMost = 0;
        std::optional<int64_t> middle;  // rows near it come first
        std::string option;
        int mode = 0;  // 1 and 2 take the middle of the range when there is none
    };
    std::vector<ServerRecord> SearchRecords(const Search& search);

    // Two lists, each best first: the top, and the rows around the pivot. Their rank is the column
    // online_texts::RankColumn.
    struct Ranking {
        std::string target;
        std::string pivotUser;
        std::optional<std::string> columns;
        std::optional<std::string> conditions;
        std::string orderColumn;
        std::string pivotValue = "0";
        bool flag = false;
        std::string rows = "7";
    };
    struct Ranked {
        std::vector<ServerRecord> top;
        std::vector<ServerRecord> around;
    };
    Ranked RankRecords(const Ranking& ranking);

    std::vector<int32_t> FetchIntList(std::string_view target);

    // What the parts of the answers hold. Deliver puts the answered columns into the rows that were
    // asked for.
    static void Deliver(const std::vector<Bytes>& parts, std::vector<ServerRecord>& asked);
    static std::vector<ServerRecord> ReadRows(const std::vector<Bytes>& parts,
                                              std::string_view columns);
    static Ranked ReadRanking(const std::vector<Bytes>& parts, std::string_view columns);

  private:
    static void DeliverRow(ByteReader& in, std::vector<ServerRecord>& asked);
    std::string Conditions(const std::optional<std::string>& conditions,
                           std::string_view last) const;

    OnlineService& service;
};

}  // namespace heron
