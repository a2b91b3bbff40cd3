#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace heron {

// Operations on texts. Positions and lengths count characters, not bytes.
class StringUtil {
  public:
    static int Length(std::string_view text);

    // Parts of a text; std::out_of_range when the range does not lie inside it.
    static std::string SubstringFrom(std::string_view text, int start);
    static std::string Substring(std::string_view text, int start, int length);

    // The first `count` characters; all of a text that has fewer.
    static std::string_view First(std::string_view text, int count);

    // ASCII letters only, whatever the language.
    static std::string ToLower(std::string_view text);
    static std::string ToUpper(std::string_view text);

    // Cells that the text takes on a screen of half-width cells: 1 for ASCII and half-width
    // katakana, 2 for the rest, 4 beyond U+FFFF.
    static int DisplayWidth(std::string_view text);
    static bool IsHalfWidth(char32_t character);

    // A text in double quotes, with a backslash before each of \ " , & @, so that it can stand in a
    // list. A missing text is the empty text.
    static std::string QuoteEscaped(const std::optional<std::string>& text);
    static std::optional<std::string> UnquoteEscaped(std::string_view quoted);

    // Cuts at each separator that has no backslash before it; escapes and quotes stay in the
    // pieces. There is always one piece more than there are separators.
    static std::vector<std::string_view> SplitEscaped(std::string_view text, char separator);

    // Lists of one, two and three levels as one line of quoted texts. Mind the order: JoinTable and
    // JoinCube put `,` between the outermost elements, SplitTable and SplitCube look for it between
    // the innermost, so neither pair reads back its own lines.
    using List = std::vector<std::optional<std::string>>;
    using Table = std::vector<List>;
    using Cube = std::vector<Table>;
    static std::string JoinList(const List& items);
    static std::string JoinTable(const Table& rows);
    static std::string JoinCube(const Cube& tables);
    static List SplitList(std::string_view text);
    static Table SplitTable(std::string_view text);
    static Cube SplitCube(std::string_view text);
};

}  // namespace heron
