/*
 * Counts, cuts and measures UTF-8 texts by character, and packs nested lists of texts into one
 * line or takes such lines apart. Positions are found by taking characters off the front of a
 * view, so the cost grows with the position. For lists, QuoteEscaped puts a backslash before each
 * separator inside a text, which lets SplitEscaped cut at the bare ones. Each level of splitting
 * hands its pieces, escapes included, to the next, until UnquoteEscaped removes them.
 */
#include "framework/core/text/string_util.h"

#include <stdexcept>

#include "framework/core/text/utf8.h"
#include "framework/core/values/boxed_value.h"

namespace heron {

namespace {

constexpr std::string_view Special = "\\\",&@";
constexpr char Quote = '"';

// Passes over `count` characters of `text`.
std::string_view After(std::string_view text, int count) {
    if (count < 0) {
        throw std::out_of_range("negative position in a text");
    }
    for (int i = 0; i < count; i++) {
        if (text.empty()) {
            throw std::out_of_range("position behind the end of a text");
        }
        Utf8::Take(text);
    }
    return text;
}

// For changes of ASCII characters, which no other character of UTF-8 contains.
std::string MapBytes(std::string_view text, char32_t (*change)(char32_t)) {
    std::string changed(text);
    for (char& c : changed) {
        // The cast to uint8_t keeps bytes from 0x80 up at 128 to 255 where char is signed. The
        // change must return those as they are, or characters of several bytes would be damaged.
        c = static_cast<char>(change(static_cast<uint8_t>(c)));
    }
    return changed;
}

template <class Items, class ToText>
std::string Join(const Items& items, char separator, ToText toText) {
    std::string joined;
    for (const auto& item : items) {
        // Compares addresses, not values, so an item equal to the first still gets its separator.
        if (&item != &items.front()) {
            joined += separator;
        }
        joined += toText(item);
    }
    return joined;
}

template <class Items, class FromText>
Items SplitEach(std::string_view text, char separator, FromText fromText) {
    Items items;
    for (const std::string_view piece : StringUtil::SplitEscaped(text, separator)) {
        items.push_back(fromText(piece));
    }
    return items;
}

std::string JoinRow(const StringUtil::List& items, char separator) {
    return Join(items, separator, StringUtil::QuoteEscaped);
}

}  // namespace

int StringUtil::Length(std::string_view text) {
    int length = 0;
    for (; !text.empty(); length++) {
        Utf8::Take(text);
    }
    return length;
}

std::string_view StringUtil::First(std::string_view text, int count) {
    std::string_view rest = text;
    for (; count > 0 && !rest.empty(); --count) {
        Utf8::Take(rest);
    }
    // What was not taken tells how many bytes the characters had. The result points into the given
    // text, which must outlive it.
    return text.substr(0, text.size() - rest.size());
}

std::string StringUtil::SubstringFrom(std::string_view text, int start) {
    return std::string(After(text, start));
}

std::string StringUtil::Substring(std::string_view text, int start, int length) {
    const std::string_view rest = After(text, start);
    // From "añb" with start 1 and length 1: rest is "ñb" with 3 bytes, After leaves "b" with 1, so
    // the first 2 bytes are kept.
    return std::string(rest.substr(0, rest.size() - After(rest, length).size()));
}

std::string StringUtil::ToLower(std::string_view text) {
    return MapBytes(text, CharValue::ToLowerCase);
}

std::string StringUtil::ToUpper(std::string_view text) {
    return MapBytes(text, CharValue::ToUpperCase);
}

int StringUtil::DisplayWidth(std::string_view text) {
    int width = 0;
    while (!text.empty()) {
        const char32_t character = Utf8::Take(text);
        width += IsHalfWidth(character) ? 1 : character > 0xFFFF ? 4 : 2;
    }
    return width;
}

bool StringUtil::IsHalfWidth(char32_t character) {
    return (character >= 0x20 && character <= 0x7E) || (character >= 0xFF61 && character <= 0xFF9F);
}

std::string StringUtil::QuoteEscaped(const std::optional<std::string>& text) {
    if (!text) {
        // No quotes at all stand for a missing text. One that is there but empty becomes two
        // quotes, so UnquoteEscaped can tell them apart.
        return "";
    }
    std::string quoted(1, Quote);
    for (const char c : *text) {
        if (Special.find(c) != std::string_view::npos) {
            quoted += '\\';
        }
        quoted += c;
    }
    return quoted + Quote;
}

std::optional<std::string> StringUtil::UnquoteEscaped(std::string_view quoted) {
    if (quoted.empty()) {
        return std::nullopt;
    }
    std::string text;
    // Runs between the outer quotes. In the output of QuoteEscaped each special character follows
    // a backslash, so the backslash is skipped and the next character taken as it is. The second
    // bound check keeps the closing quote out.
    for (size_t i = 1; i + 1 < quoted.size(); i++) {
        if (Special.find(quoted[i]) != std::string_view::npos) {
            i++;
        }
        if (i + 1 < quoted.size()) {
            text += quoted[i];
        }
    }
    return text;
}

std::vector<std::string_view> StringUtil::SplitEscaped(std::string_view text, char separator) {
    std::vector<std::string_view> pieces;
    size_t start = 0;
    for (size_t i = 0; i < text.size(); i++) {
        if (text[i] == '\\') {
            // Passes over the escaped character too, so a separator there doesn't cut: in a\,b,c
            // only the second comma does.
            i++;
        } else if (text[i] == separator) {
            pieces.push_back(text.substr(start, i - start));
            start = i + 1;
        }
    }
    pieces.push_back(text.substr(start));
    return pieces;
}

std::string StringUtil::JoinList(const List& items) {
    return JoinRow(items, ',');
}

std::string StringUtil::JoinTable(const Table& rows) {
    return Join(rows, ',', [](const List& row) { return JoinRow(row, '&'); });
}

std::string StringUtil::JoinCube(const Cube& tables) {
    return Join(tables, ',', [](const Table& table) {
        return Join(table, '&', [](const List& row) { return JoinRow(row, '@'); });
    });
}

StringUtil::List StringUtil::SplitList(std::string_view text) {
    // An empty line gives one missing text, not an empty list, since SplitEscaped returns at least
    // one piece.
    return SplitEach<List>(text, ',', UnquoteEscaped);
}

StringUtil::Table StringUtil::SplitTable(std::string_view text) {
    return SplitEach<Table>(text, '&', SplitList);
}

StringUtil::Cube StringUtil::SplitCube(std::string_view text) {
    return SplitEach<Cube>(text, '@', SplitTable);
}

}  // namespace heron
