#pragma once

#include <cstdint>
#include <functional>
#include <map>
#include <optional>
#include <set>
#include <string>
#include <utility>
#include <vector>

#include "framework/core/bytes/byte_reader.h"
#include "framework/core/bytes/bytes.h"

namespace heron {

// The tables of the stand-in: a row for each user and slot. Values are compared as data; nothing of
// a request ever becomes a command.
class StandInTables {
  public:
    using Get = std::function<std::string(const std::string& name)>;  // a parameter

    // The answer to the call `records` of this user.
    std::string Answer(int32_t user, const Get& get, const Bytes& body);

    // The shop of a player who is not there himself.
    void Put(int32_t owner, const std::map<std::string, std::string>& columns);

  private:
    using Key = std::pair<int32_t, int32_t>;  // owner, slot
    struct Row {
        int32_t id;
        std::map<std::string, std::optional<Bytes>> columns;  // plain, as players see them
    };

    std::string Sync(int32_t user, const std::string& modes, const Bytes& body);
    void Write(int32_t user, const Key& key, const std::string& column,
               const std::optional<Bytes>& value);
    std::string Search(const Get& get) const;
    std::string Rank(const Get& get) const;
    std::vector<std::pair<Key, const Row*>> Matching(const std::string& conditions) const;

    std::map<Key, Row> rows;
    std::set<std::pair<int32_t, Key>> liked;  // by whom, what
};

}  // namespace heron
