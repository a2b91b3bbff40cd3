#include "tests/online/stand_in_tables.h"

#include <algorithm>
#include <cstdlib>
#include <regex>

#include "framework/core/text/text_util.h"
#include "framework/core/values/boxed_value.h"
#include "framework/data/codec/huffman_codec.h"
#include "framework/input/online/online_texts.h"
#include "tests/online/wire_answer.h"

namespace heron {

namespace {

using namespace online_texts;

constexpr size_t MostFound = 50;

enum class Kind { Number, Text, Binary };

Kind KindOf(const std::string& column) {
    static const std::regex text("name|title|comment|note|(t|text|t[0-9]+)(_.*)?");
    static const std::regex binary("(b|bin|b[0-9]+)(_.*)?");
    return std::regex_match(column, text)     ? Kind::Text
           : std::regex_match(column, binary) ? Kind::Binary
                                              : Kind::Number;
}

Bytes ToBytes(std::string_view text) {
    return Bytes(text.begin(), text.end());
}

// A value as it came, as players see it. What does not keep to the rules is refused: a real server
// would have to fear for its tables.
std::optional<Bytes> Take(const std::string& column, const std::optional<Bytes>& sent) {
    if (!sent) {
        return sent;
    }
    std::string text(AsText(*sent));
    switch (KindOf(column)) {
        case Kind::Number:
            if (!std::regex_match(text, std::regex("[+-]?[0-9]+(\\.[0-9]+)?"))) {
                throw Refused{Malformed, "no number"};
            }
            return ToBytes(text);
        case Kind::Binary:
            if (sent->empty() || sent->front() > 1) {
                throw Refused{Malformed, "no mark"};
            }
            return sent->front() == 1 ? HuffmanCodec::Decompress(ByteView(*sent).subspan(1))
                                      : Bytes(sent->begin() + 1, sent->end());
        case Kind::Text:
            break;
    }
    if (TextUtil::Trim(text) == NullWord) {
        return std::nullopt;
    }
    if (!std::regex_match(text, std::regex("'([^']|'')*'"))) {
        throw Refused{Malformed, "no quotes"};
    }
    return ToBytes(TextUtil::Replace(text.substr(1, text.size() - 2), "''", "'"));
}

// As a synchronised row has it. Searches give the bare value.
std::optional<Bytes> Give(const std::string& column, std::optional<Bytes> value) {
    if (value && KindOf(column) == Kind::Binary) {
        value->insert(value->begin(), 0);
    }
    return value;
}

int64_t NumberOf(const std::optional<Bytes>& value) {
    return value ? std::strtoll(std::string(AsText(*value)).c_str(), nullptr, 10) : 0;
}

std::optional<Bytes> ValueOf(const std::map<std::string, std::optional<Bytes>>& columns,
                             const std::string& column) {
    const auto found = columns.find(column);
    return found == columns.end() ? std::nullopt : found->second;
}

bool Holds(const std::string& condition,
           const std::map<std::string, std::optional<Bytes>>& columns) {
    static const std::regex pattern("([a-z_0-9]+)(<=|>=|!=|=)([^]*)");
    std::smatch found;
    if (!std::regex_match(condition, found, pattern)) {
        throw Refused{Malformed, "no condition"};
    }
    const std::string column = found[1], mark = found[2];
    const std::optional<Bytes> wanted = Take(column, ToBytes(found[3].str()));
    const std::optional<Bytes> value = ValueOf(columns, column);
    if (KindOf(column) != Kind::Number) {
        return mark == "=" ? value == wanted : mark == "!=" && value != wanted;
    }
    const int64_t a = NumberOf(value), b = NumberOf(wanted);
    return mark == "<=" ? a <= b : mark == ">=" ? a >= b : (mark == "=") == (a == b);
}

}  // namespace

std::string StandInTables::Answer(int32_t user, const Get& get, const Bytes& body) {
    const std::string mode = get("m");
    return mode == SearchMode    ? Search(get)
           : mode == RankingMode ? Rank(get)
           : mode == NumbersMode ? "1\x1f"
                                   "2\x1f"
                                   "3"
                                 : Sync(user, mode, body);
}

void StandInTables::Put(int32_t owner, const std::map<std::string, std::string>& columns) {
    Row& row = rows[{owner, 0}];
    row.id = static_cast<int32_t>(rows.size());
    row.columns = {{"app", ToBytes("25")}, {"test", ToBytes("0")}, {"visible", ToBytes("1")}};
    for (const auto& [column, value] : columns) {
        row.columns[column] = ToBytes(value);
    }
}

std::string StandInTables::Sync(int32_t user, const std::string& modes, const Bytes& body) {
    ByteReader in{ByteView(body)};
    std::vector<Key> mentioned;
    std::map<Key, std::vector<std::string>> asked;
    for (const std::string& mode : TextUtil::SplitPlain(modes, ListSeparator)) {
        for (int32_t left = BinarySerializer::ReadInt32(in); left > 0; --left) {
            BinarySerializer::ReadInt32(in);  // an id that nobody knows
            const int32_t owner = BinarySerializer::ReadInt32(in);
            const Key key(owner, BinarySerializer::ReadInt32(in));
            if (std::ranges::find(mentioned, key) == mentioned.end()) {
                mentioned.push_back(key);
            }
            for (int32_t column = BinarySerializer::ReadInt32(in); column > 0; --column) {
                const std::string name = BinarySerializer::ReadString(in);
                const std::optional<Bytes> value = BinarySerializer::ReadByteArray(in);
                if (mode == ReadMode) {
                    asked[key].push_back(name);
                } else {
                    Write(user, key, name, Take(name, value));
                }
            }
        }
    }
    std::vector<Bytes> parts;
    for (const Key& key : mentioned) {
        const auto row = rows.find(key);
        if (row == rows.end()) {
            continue;
        }
        ByteWriter out;
        BinarySerializer::WriteInt32(out, row->second.id);
        BinarySerializer::WriteInt32(out, key.first);
        BinarySerializer::WriteInt32(out, key.second);
        BinarySerializer::WriteInt32(out, static_cast<int32_t>(asked[key].size()));
        for (const std::string& column : asked[key]) {
            BinarySerializer::WriteString(out, column);
            BinarySerializer::WriteByteArray(out,
                                             Give(column, ValueOf(row->second.columns, column)));
        }
        parts.push_back(out.ToArray());
    }
    return JoinParts(parts);
}

void StandInTables::Write(int32_t user, const Key& key, const std::string& column,
                          const std::optional<Bytes>& value) {
    const auto row = rows.find(key);
    if (key.first != user) {
        const bool isLike = column == "likes" && value && AsText(*value) == "+1";
        if (row == rows.end() || !isLike || !liked.insert({user, key}).second) {
            throw Refused{NotAllowed, "this row belongs to somebody else"};
        }
        std::optional<Bytes>& likes = row->second.columns["likes"];
        likes = ToBytes(std::to_string(NumberOf(likes) + 1));
        return;
    }
    if (row == rows.end()) {
        rows[key] = {static_cast<int32_t>(rows.size()) + 1,
                     {{"app", ToBytes("25")}, {"test", ToBytes("0")}, {"likes", ToBytes("0")}}};
    }
    if (column != "app" && column != "test" && column != "likes") {
        rows[key].columns[column] = value;
    }
}

std::vector<std::pair<StandInTables::Key, const StandInTables::Row*>> StandInTables::Matching(
    const std::string& conditions) const {
    std::vector<std::pair<Key, const Row*>> found;
    const std::vector<std::string> all = TextUtil::SplitPlain(conditions, ListSeparator);
    for (const auto& [key, row] : rows) {
        if (std::ranges::all_of(all, [&columns = row.columns](const std::string& condition) {
                return Holds(condition, columns);
            })) {
            found.emplace_back(key, &row);
        }
    }
    return found;
}

std::string StandInTables::Search(const Get& get) const {
    auto found = Matching(get("cd"));
    const std::vector<std::string> range = TextUtil::SplitPlain(get("rc"), ListSeparator);
    if (!range.empty()) {
        const auto valueOf = [&](const auto& entry) {
            return NumberOf(ValueOf(entry.second->columns, range[0]));
        };
        const int64_t least = LongValue::Parse(get("rn")), most = LongValue::Parse(get("rx"));
        std::erase_if(found, [&](const auto& entry) {
            return valueOf(entry) < least || valueOf(entry) > most;
        });
        if (range.size() > 1) {
            const int64_t middle = LongValue::Parse(range[1]);
            std::ranges::stable_sort(
                found, {}, [&](const auto& entry) { return std::abs(valueOf(entry) - middle); });
        }
    }
    found.resize(std::min(found.size(), MostFound));
    std::vector<Bytes> parts;
    for (const auto& [key, row] : found) {
        ByteWriter out;
        BinarySerializer::WriteInt32(out, key.first);
        BinarySerializer::WriteInt32(out, key.second);
        for (const std::string& column : TextUtil::SplitPlain(get("cl"), ListSeparator)) {
            BinarySerializer::WriteByteArray(out, ValueOf(row->columns, column));
        }
        parts.push_back(out.ToArray());
    }
    return JoinParts(parts);
}

std::string StandInTables::Rank(const Get& get) const {
    auto found = Matching(get("cd"));
    std::ranges::stable_sort(found, std::greater<>(), [&](const auto& entry) {
        return NumberOf(ValueOf(entry.second->columns, get("oc")));
    });
    const auto count = std::min<size_t>(IntValue::Parse(get("op")), found.size());
    const auto write = [&](size_t from) {
        ByteWriter out;
        BinarySerializer::WriteInt32(out, static_cast<int32_t>(count));
        for (size_t i = from; i < from + count; ++i) {
            const auto& [key, row] = found[i];
            BinarySerializer::WriteInt32(out, key.first);
            BinarySerializer::WriteInt32(out, key.second);
            BinarySerializer::WriteInt32(out, static_cast<int32_t>(i) + 1);
            for (const std::string& column : TextUtil::SplitPlain(get("cl"), ListSeparator)) {
                BinarySerializer::WriteByteArray(out, ValueOf(row->columns, column));
            }
        }
        return out.ToArray();
    };
    const auto pivot = std::ranges::find_if(
        found, [&](const auto& entry) { return std::to_string(entry.first.first) == get("pu"); });
    const auto at = static_cast<size_t>(pivot - found.begin());
    const size_t around = std::min(at - std::min(at, count / 2), found.size() - count);
    return JoinParts({write(0), write(around)});
}

}  // namespace heron
