/*
 * Decodes, cuts, joins, escapes and fills in texts. Split is the one loop behind SplitPlain,
 * SplitFields, SplitInts and Replace; its options decide whether pieces are trimmed, unescaped or
 * dropped when empty. FindSeparator and UnescapeWith have to agree on what a backslash does, since
 * the first decides where a piece ends and the second cleans that piece. Most searching goes byte
 * by byte, which suits UTF-8 because an ASCII byte never occurs inside another character.
 */
#include "framework/core/text/text_util.h"

#include <algorithm>
#include <charconv>
#include <stdexcept>

#include "framework/core/text/shift_jis.h"
#include "framework/core/text/utf8.h"
#include "framework/core/values/boxed_value.h"

namespace heron {

namespace {

constexpr std::string_view ByteOrderMark = "\uFEFF";

// Where the next separator starts that no backslash escapes, or the end of the text.
size_t FindSeparator(std::string_view text, std::string_view separator, bool escape) {
    if (!escape) {
        return std::min(text.find(separator), text.size());
    }
    size_t i = 0;
    while (i < text.size() && !text.substr(i).starts_with(separator)) {
        if (text[i] == '\\') {
            // Together with the i++ below this passes the backslash and what it escapes, a whole
            // separator or one byte. With the separator "::" the text a\::b::c is cut only at
            // index 5.
            i += text.substr(i + 1).starts_with(separator) ? separator.size() : 1;
        }
        i++;
    }
    // A backslash at the very end carries i past the text.
    return std::min(i, text.size());
}

// `separator` may be empty: then only the fixed escapes count.
std::string UnescapeWith(std::string_view text, std::string_view separator) {
    std::string plain;
    while (!text.empty()) {
        const char c = text[0];
        text.remove_prefix(1);
        if (c != '\\') {
            plain += c;
        } else if (!separator.empty() && text.starts_with(separator)) {
            plain += separator;
            text.remove_prefix(separator.size());
        } else if (!text.empty()) {
            const char32_t escaped = Utf8::Take(text);
            // An unknown escape disappears along with its character, and so does a lone backslash
            // at the end.
            plain += escaped == 't' ? "\t" : escaped == 'n' ? "\n" : escaped == '\\' ? "\\" : "";
        }
    }
    return plain;
}

std::string Padding(std::string_view text, int width, char32_t fill) {
    std::string unit;
    Utf8::Append(unit, fill);
    std::string padding;
    while (static_cast<int64_t>(text.size() + padding.size()) < width) {
        padding += unit;
    }
    return padding;
}

}  // namespace

std::string TextUtil::DecodeText(ByteView bytes) {
    // UTF-8 is tried first because it can be checked, while ShiftJis::Decode takes any bytes.
    return Utf8::IsValid(bytes) ? std::string(AsText(bytes)) : ShiftJis::Decode(bytes);
}

std::string_view TextUtil::DetectEncoding(ByteView bytes) {
    return Utf8::IsValid(bytes) ? "UTF-8" : "Shift_JIS";
}

std::vector<std::string> TextUtil::Split(std::string_view text, std::string_view separator,
                                         SplitOptions options) {
    if (separator.empty()) {
        throw std::invalid_argument("a text cannot be cut at an empty separator");
    }
    std::vector<std::string> pieces;
    bool more = !text.empty();
    while (more) {
        const size_t end = FindSeparator(text, separator, options.escape);
        const std::string_view piece = text.substr(0, end);
        // Trimmed while still escaped, so a tab or line feed written as an escape survives at the
        // edge of a piece.
        const std::string_view kept = options.trim ? TrimView(piece) : piece;
        if (!kept.empty() || !options.dropEmpty) {
            pieces.push_back(options.escape ? UnescapeWith(kept, separator) : std::string(kept));
        }
        // Stays true after a separator at the very end, so "a,b," has a third, empty piece. An
        // empty text has none.
        more = end < text.size();
        text.remove_prefix(more ? end + separator.size() : end);
    }
    return pieces;
}

std::vector<std::string> TextUtil::SplitPlain(std::string_view text, std::string_view separator) {
    return Split(text, separator, {});
}

std::vector<std::string> TextUtil::SplitFields(std::string_view text, std::string_view separator) {
    return Split(text, separator, {.trim = true});
}

std::vector<int32_t> TextUtil::SplitInts(std::string_view text, std::string_view separator) {
    std::vector<int32_t> numbers;
    // Empty pieces are dropped so that "1, 2,,3" or a final comma hands IntValue::Parse no empty
    // text.
    for (const std::string& piece : Split(text, separator, {.trim = true, .dropEmpty = true})) {
        numbers.push_back(IntValue::Parse(piece));
    }
    return numbers;
}

std::vector<std::string> TextUtil::SplitLines(std::string_view text) {
    if (text.starts_with(ByteOrderMark)) {
        text.remove_prefix(ByteOrderMark.size());
    }
    std::vector<std::string> lines;
    while (!text.empty()) {
        const size_t end = std::min(text.find('\n'), text.size());
        std::string_view line = text.substr(0, end);
        if (line.ends_with('\r')) {
            line.remove_suffix(1);
        }
        lines.emplace_back(line);
        // A line feed at the end opens no further line, unlike a separator in Split: "a", an empty
        // line and "b", each with its line feed, give three lines.
        text.remove_prefix(std::min(end + 1, text.size()));
    }
    return lines;
}

std::string TextUtil::Join(const std::vector<std::string>& pieces, std::string_view separator) {
    std::string joined;
    for (const std::string& piece : pieces) {
        if (&piece != &pieces.front()) {
            joined += separator;
        }
        joined += piece;
    }
    return joined;
}

std::string_view TextUtil::TrimView(std::string_view text) {
    // Without the cast, bytes from 0x80 up would be negative where char is signed, and count as
    // blanks.
    const auto isBlank = [](char c) { return static_cast<uint8_t>(c) <= ' '; };
    while (!text.empty() && isBlank(text.front())) {
        text.remove_prefix(1);
    }
    while (!text.empty() && isBlank(text.back())) {
        text.remove_suffix(1);
    }
    return text;
}

std::string TextUtil::Trim(std::string_view text) {
    return std::string(TrimView(text));
}

std::string TextUtil::Unescape(std::string_view text) {
    return UnescapeWith(text, {});
}

std::string TextUtil::Escape(std::string_view text) {
    std::string escaped;
    for (const char c : text) {
        if (c == '\t' || c == '\n' || c == '\\') {
            escaped += '\\';
            escaped += c == '\t' ? 't' : c == '\n' ? 'n' : '\\';
        } else {
            escaped += c;
        }
    }
    return escaped;
}

std::string TextUtil::Replace(std::string_view text, std::string_view old,
                              std::string_view replacement) {
    // Rests on empty pieces being kept, so that a match at either end is put back too: with ";"
    // for ",", the text ",a," becomes ";a;". An empty old text throws std::invalid_argument.
    return Join(SplitPlain(text, old), replacement);
}

std::string TextUtil::FormatArgs(std::string_view text, const std::vector<std::string>& values) {
    std::string filled;
    while (!text.empty()) {
        const char* end = text.data() + text.size();
        // from_chars leaves the number alone when it finds no digits or the value overflows, so
        // "{}" and a huge number fail the range check and are copied as they stand. Values put in
        // are not searched for places.
        size_t number = values.size();  // no place
        const char* last = text[0] == '{' ? std::from_chars(text.data() + 1, end, number).ptr : end;
        if (last != end && *last == '}' && number < values.size()) {
            filled += values[number];
            text.remove_prefix(static_cast<size_t>(last + 1 - text.data()));
        } else {
            filled += text[0];
            text.remove_prefix(1);
        }
    }
    return filled;
}

std::string TextUtil::PadLeft(std::string_view text, int width, char32_t fill) {
    return Padding(text, width, fill).append(text);
}

std::string TextUtil::PadRight(std::string_view text, int width, char32_t fill) {
    return std::string(text).append(Padding(text, width, fill));
}

std::string TextUtil::ToFullWidth(std::string_view text) {
    std::string wide;
    while (!text.empty()) {
        const char32_t character = Utf8::Take(text);
        // The full-width forms follow ASCII at a fixed distance: 'A' becomes 0x41 + 0xFEE0 =
        // 0xFF21. The blank lies outside the range and stays.
        Utf8::Append(wide, character > ' ' && character <= '~' ? character + 0xFEE0 : character);
    }
    return wide;
}

}  // namespace heron
