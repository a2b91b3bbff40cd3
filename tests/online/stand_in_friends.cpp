/*
 * Keeps players, their contacts, the stages of their things and their saved blocks in maps, and
 * answers calls about them with plain text. The caller has already settled who the user is; a call
 * that cannot be met throws Refused, which StandInServer turns into an answer. What Stages writes
 * decides what Content and Goods show later. Nothing here locks, because StandInServer calls these
 * methods while it holds its own mutex.
 */
#include "tests/online/stand_in_friends.h"

#include <algorithm>

#include "framework/core/text/text_util.h"
#include "framework/core/values/boxed_value.h"
#include "framework/input/online/online_texts.h"
#include "tests/online/wire_answer.h"

namespace heron {

namespace {

using namespace online_texts;

// 8 MiB, the largest size that Transfer lets an upload announce.
constexpr size_t LargestBlock = 8 << 20;

// A friend's code, 1001@shop, or the bare number.
int32_t NumberOf(const std::string& id) {
    // Without an @, `find` gives npos and `substr` keeps the whole text, so both forms lead to
    // 1001.
    return IntValue::Parse(id.substr(0, id.find('@')));
}

}  // namespace

// Gives nothing for a number that is unknown or has not registered a name; a player can be in the
// map without one, since any Friend call enters the caller. The empty last field leaves a
// separator at the end of the line.
std::string StandInFriends::Line(int32_t number, State state) const {
    const auto player = players.find(number);
    if (player == players.end() || player->second.name.empty()) {
        return "";
    }
    return TextUtil::Join({player->second.name, std::to_string(number) + "@shop",
                           std::to_string(state), std::to_string(player->second.minutes), ""},
                          FieldSeparator);
}

std::string StandInFriends::Friend(int32_t user, const Get& get) {
    const std::string mode = get("m");
    // Creates the caller on first contact. The reference stays good below, as inserting into a
    // std::map moves no other entry.
    Player& self = players[user];
    if (mode == "reg") {
        // An empty parameter keeps the old value, so name and minutes can be sent separately.
        self.name = get("nm").empty() ? self.name : get("nm");
        self.minutes = get("mi").empty() ? self.minutes : IntValue::Parse(get("mi"));
        return "";
    }
    if (mode == "own") {
        return Line(user, Accepted);
    }
    if (mode == "list") {
        std::vector<std::string> lines;
        for (const auto& [number, state] : self.contacts) {
            lines.push_back(Line(number, state));
        }
        return TextUtil::Join(lines, LineSeparator);
    }
    const int32_t other = NumberOf(get("id"));
    if (mode == "find") {
        const auto known = self.contacts.find(other);
        // Somebody who is not yet a contact is shown as Pending.
        return Line(other, known == self.contacts.end() ? Pending : known->second);
    }
    // The modes below change the other's contacts too, so he has to exist already and be somebody
    // else; otherwise `players[other]` would create him.
    if (other == user || !players.contains(other)) {
        throw Refused{NotFound, "There is no such player."};
    }
    if (mode == "ask") {
        // The request is entered only with the one who is asked. `insert` leaves an existing entry
        // alone, so asking again does not turn an accepted friend back to Pending.
        players[other].contacts.insert({user, Pending});
    } else if (mode == "yes") {
        const auto accepted =
            std::ranges::count(self.contacts, Accepted, [](const auto& c) { return c.second; });
        // Only accepted contacts count towards the limit, which comes with the call: with a limit
        // of 2 and two friends, the third is refused.
        if (accepted >= IntValue::Parse(get("lm"))) {
            throw Refused{NotAllowed, "A list holds {n} friends{x}."};
        }
        // Written on both sides, so that each finds the other in his list.
        self.contacts[other] = players[other].contacts[user] = Accepted;
    } else if (mode == "del") {
        // Erasing an absent entry does nothing, so this also turns down a request that stands on
        // one side only.
        self.contacts.erase(other);
        players[other].contacts.erase(user);
    } else {
        throw Refused{Malformed, ""};
    }
    return "";
}

std::string StandInFriends::Stages(int32_t user, const Bytes& body) {
    for (const std::string& line : TextUtil::SplitLines(AsText(body))) {
        const std::vector<std::string> fields = TextUtil::SplitPlain(line, ",");
        // The first field is the key and the third the stage: "k7,x,2" puts k7 at 2. A later line
        // for the same key wins. A line with fewer fields makes `at` throw, and the lines before
        // it stay in force.
        players[user].stages[fields.at(0)] = IntValue::Parse(fields.at(2));
    }
    return "";
}

int StandInFriends::StageOf(int32_t user, const std::string& key) const {
    // Looks up with `find`, so that a mere question creates neither a player nor a stage.
    const auto player = players.find(user);
    if (player == players.end()) {
        return -1;
    }
    const auto stage = player->second.stages.find(key);
    return stage == player->second.stages.end() ? -1 : stage->second;
}

std::string StandInFriends::Content(int32_t user, const Get& get, const Bytes& body) const {
    std::vector<std::string> lines;
    for (const std::string& key : TextUtil::SplitLines(AsText(body))) {
        const auto known = content.find(key);
        const int stage = StageOf(user, key);
        // Unknown keys are left out without a word, so the answer can be shorter than the
        // question; that is why each line starts with its key. With "own", things at stage 1 or
        // never had are left out too.
        if (known != content.end() && (get("m") != "own" || stage == 0 || stage == 2)) {
            lines.push_back(key + "\t" + known->second);
        }
    }
    return TextUtil::Join(lines, LineSeparator);
}

// What he has used up is not there any more.
std::string StandInFriends::Goods(int32_t user) const {
    constexpr int UsedUp = 1;
    std::vector<std::string> lines = TextUtil::SplitLines(goods);
    std::erase_if(lines, [&](const std::string& line) {
        return StageOf(user, line.substr(0, line.find(','))) == UsedUp;
    });
    return TextUtil::Join(lines, LineSeparator);
}

std::string StandInFriends::Transfer(int32_t user, const Get& get, const Bytes& body) {
    const auto account = accountOf.find(user);
    // Users of one account reach the same block, whichever of them saved it. Without an account
    // the user's own number is the key.
    Block& block = blocks[account == accountOf.end() ? user : account->second];
    const std::string mode = get("m");
    // A block that is still being sent counts as absent: its size is told as 0 and it cannot be
    // fetched.
    const bool isWhole = block.size > 0 && block.bytes.size() == block.size;
    if (mode == "size") {
        return std::to_string(isWhole ? block.size : 0);
    }
    const auto from = static_cast<size_t>(IntValue::Parse(get("fr")));
    const auto to = static_cast<size_t>(IntValue::Parse(get("to")));
    if (mode == "get") {
        // The part runs from `from` up to but not including `to`. A negative number becomes huge
        // in the cast and is refused here as well.
        if (!isWhole || from > to || to > block.size) {
            throw Refused{NotFound, ""};
        }
        return std::string(AsText(ByteView(block.bytes).subspan(from, to - from)));
    }
    const auto size = static_cast<size_t>(IntValue::Parse(get("sz")));
    // A part that starts at 0 begins a new upload and drops what was there, even a complete block.
    if (from == 0) {
        block = {{}, size};
    }
    // Parts have to come in order, without gap or overlap, and all name the same total. For 10
    // bytes, 0 to 6 with 6 bytes and then 6 to 10 with 4 bytes make the block whole.
    if (size > LargestBlock || size != block.size || from != block.bytes.size() ||
        to != from + body.size() || to > size) {
        throw Refused{Malformed, ""};
    }
    block.bytes.insert(block.bytes.end(), body.begin(), body.end());
    return "";
}

}  // namespace heron
