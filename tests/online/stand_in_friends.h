#pragma once

#include <cstdint>
#include <functional>
#include <map>
#include <string>
#include <vector>

#include "framework/core/bytes/bytes.h"

namespace heron {

// What players do with each other and with their own things at the stand-in: friends, letters and
// gifts, saved games on the move.
class StandInFriends {
  public:
    using Get = std::function<std::string(const std::string& name)>;  // a parameter

    std::string Friend(int32_t user, const Get& get);
    std::string Stages(int32_t user, const Bytes& body);
    std::string Content(int32_t user, const Get& get, const Bytes& body) const;
    std::string Goods(int32_t user) const;
    std::string Transfer(int32_t user, const Get& get, const Bytes& body);

    // Tables of the test.
    std::map<std::string, std::string> content;  // source, time, text, state, long text; by key
    std::string goods;  // key,value a line, or a command: cmd:,number<TAB>text

    // Users who share one account, by their numbers.
    std::map<int32_t, int32_t> accountOf;

  private:
    enum State { Pending = 1, Accepted = 3 };
    struct Player {
        std::string name;
        int32_t minutes = 0;
        std::map<int32_t, State> contacts;
        std::map<std::string, int> stages;  // by key of a thing
    };
    struct Block {
        Bytes bytes;
        size_t size = 0;  // complete when it has so many
    };
    std::string Line(int32_t number, State state) const;
    int StageOf(int32_t user, const std::string& key) const;  // -1: he has never had it

    std::map<int32_t, Player> players;
    std::map<int32_t, Block> blocks;  // by account
};

}  // namespace heron
