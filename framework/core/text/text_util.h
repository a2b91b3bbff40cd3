#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "framework/core/bytes/bytes.h"

namespace heron {

// What tables, packs and screens do with texts: find their encoding, cut them up, fill them up.
class TextUtil {
  public:
    // Bytes of unknown origin as text: UTF-8 when they are valid UTF-8, else Shift_JIS.
    static std::string DecodeText(ByteView bytes);
    static std::string_view DetectEncoding(ByteView bytes);  // a name for TextCodec

    // Cuts at each separator; an empty text has no pieces.
    struct SplitOptions {
        bool trim = false;       // drop blanks and control characters at both ends of each piece
        bool dropEmpty = false;  // leave empty pieces out
        bool escape = false;     // a separator behind a backslash belongs to the piece; Unescape it
    };
    static std::vector<std::string> Split(std::string_view text, std::string_view separator,
                                          SplitOptions options);
    static std::vector<std::string> SplitPlain(std::string_view text, std::string_view separator);
    static std::vector<std::string> SplitFields(std::string_view text, std::string_view separator);

    // Trimmed pieces as numbers, empty ones left out. std::invalid_argument and std::out_of_range
    // as in IntValue::Parse.
    static std::vector<int32_t> SplitInts(std::string_view text, std::string_view separator);

    // The lines of a text file, without their ends and without a byte order mark. The line feed at
    // the end of the last line starts no further one.
    static std::vector<std::string> SplitLines(std::string_view text);

    static std::string Join(const std::vector<std::string>& pieces, std::string_view separator);
    // Lists in lists as one; a text that is missing leaves its place empty. See StringUtil::Table.
    template <class Item>
    static std::string JoinFlat(const std::vector<Item>& list, std::string_view separator) {
        std::vector<std::string> pieces;
        Flatten(list, pieces);
        return Join(pieces, separator);
    }

    static std::string Trim(std::string_view text);  // as the option of Split
    static std::string_view TrimView(std::string_view text);

    // \t is a tab, \n a line feed, \\ a backslash; any other backslash goes, with what follows it.
    static std::string Unescape(std::string_view text);
    static std::string Escape(std::string_view text);  // so that Unescape gives the text back

    static std::string Replace(std::string_view text, std::string_view old,
                               std::string_view replacement);

    // Puts the values in the places {0}, {1} ... of a text. A value that looks like such a place
    // stays as it is, and so does a place without a value.
    static std::string FormatArgs(std::string_view text, const std::vector<std::string>& values);

    // Fills up to `width` bytes of UTF-8; a longer text stays as it is.
    static std::string PadLeft(std::string_view text, int width, char32_t fill = ' ');
    static std::string PadRight(std::string_view text, int width, char32_t fill = ' ');

    // ASCII characters in their wide form; blanks stay.
    static std::string ToFullWidth(std::string_view text);

  private:
    static void Flatten(const std::optional<std::string>& text, std::vector<std::string>& pieces) {
        pieces.push_back(text.value_or(""));
    }
    template <class Item>
    static void Flatten(const std::vector<Item>& list, std::vector<std::string>& pieces) {
        for (const Item& item : list) {
            Flatten(item, pieces);
        }
    }
};

}  // namespace heron
