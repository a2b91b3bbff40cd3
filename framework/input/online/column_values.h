#pragma once

#include <optional>
#include <string>
#include <string_view>

#include "framework/core/bytes/bytes.h"

namespace heron {

// How values travel to the tables of the game's server and back. The name of a column tells what it
// holds: `t_shop` a text, `b_picture` bytes, `grade` a number. Texts go quoted, bytes compressed
// where that makes them shorter, numbers as they are.
class ColumnValues {
  public:
    enum class Type { Unknown, Plain, Text, Binary };
    static Type GetColumnType(std::string_view table, std::string_view column);

    // A missing value stays missing. Decode throws DataFormatException for damaged compressed
    // bytes.
    static std::optional<Bytes> Encode(std::string_view table, std::string_view column,
                                       const std::optional<Bytes>& value);
    static std::optional<Bytes> Decode(std::string_view table, std::string_view column,
                                       const std::optional<Bytes>& value);

    // Whether the server takes the value of a plain column: a decimal number, maybe with a sign.
    static bool IsNumber(ByteView value);

    // Conditions of a search, such as `grade>=12`, one behind the other with ListSeparator between
    // them: quotes the values of text columns.
    static std::string QuoteConditions(std::string_view conditions);

    // Names of columns without the blanks around them.
    static std::string NormalizeNameList(std::string_view names);

    // A text that a player typed, so that it stays one element of such a list.
    static std::string ForList(std::string_view text);
};

}  // namespace heron
