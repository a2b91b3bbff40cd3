#include "framework/input/online/column_values.h"

#include <algorithm>
#include <functional>
#include <stdexcept>

#include "framework/core/text/text_util.h"
#include "framework/core/values/boxed_value.h"
#include "framework/data/codec/huffman_codec.h"
#include "framework/input/online/online_texts.h"

namespace heron {

namespace {

using namespace online_texts;

// Whether the name's first piece is the word, or the letter alone or with a number behind it.
bool HasPrefix(std::string_view piece, std::string_view letter, std::string_view word) {
    if (piece == letter || piece == word) {
        return true;
    }
    if (!piece.starts_with(letter)) {
        return false;
    }
    try {
        IntValue::Parse(piece.substr(letter.size()));
        return true;
    } catch (const std::logic_error&) {
        return false;
    }
}

Bytes ToBytes(std::string_view text) {
    return Bytes(text.begin(), text.end());
}

// Japanese letters have a blank of their own.
std::string_view TrimAll(std::string_view text) {
    constexpr std::string_view WideBlank = "\u3000";
    text = TextUtil::TrimView(text);
    if (text.starts_with(WideBlank)) {
        return TrimAll(text.substr(WideBlank.size()));
    }
    if (text.ends_with(WideBlank)) {
        return TrimAll(text.substr(0, text.size() - WideBlank.size()));
    }
    return text;
}

Bytes Quote(ByteView value) {
    const std::string_view text = TrimAll(AsText(value));
    return text == NullWord ? Bytes(value.begin(), value.end())
                            : ToBytes("'" + TextUtil::Replace(text, "'", "''") + "'");
}

Bytes Pack(const Bytes& value) {
    constexpr uint8_t Raw = 0, Compressed = 1;
    const std::optional<Bytes> packed = HuffmanCodec::CompressIfSmaller(value);
    Bytes marked = packed.value_or(value);
    marked.insert(marked.begin(), packed ? Compressed : Raw);
    return marked;
}

// The pieces of a list, each changed, as a list again.
std::string MapList(std::string_view list,
                    const std::function<std::string(const std::string&)>& map) {
    std::vector<std::string> pieces = TextUtil::SplitPlain(list, ListSeparator);
    std::ranges::transform(pieces, pieces.begin(), map);
    return TextUtil::Join(pieces, ListSeparator);
}

std::string QuoteCondition(const std::string& condition) {
    // The operator that stands first counts, the longest of those, whatever the value holds.
    size_t at = condition.npos;
    std::string_view found;
    for (const std::string_view mark : Operators) {
        if (const size_t place = condition.find(mark); place < at) {
            at = place;
            found = mark;
        }
    }
    if (at == condition.npos || at == 0 || at + 1 == condition.size()) {
        return condition;
    }
    const std::string name = condition.substr(0, at);
    if (ColumnValues::GetColumnType(RecordTable, name) != ColumnValues::Type::Text) {
        return condition;
    }
    const Bytes value = Quote(AsBytes(std::string_view(condition).substr(at + found.size())));
    return name + std::string(found) + std::string(AsText(value));
}

}  // namespace

ColumnValues::Type ColumnValues::GetColumnType(std::string_view table, std::string_view column) {
    const std::string name = TextUtil::Trim(column);
    if (table == MessageTable) {
        return name == MessageColumn ? Type::Text : Type::Unknown;
    }
    if (table != RecordTable) {
        return Type::Unknown;
    }
    const std::string_view piece = std::string_view(name).substr(0, name.find(NameSeparator));
    if (std::ranges::find(TextColumns, name) != std::end(TextColumns) ||
        HasPrefix(piece, TextPrefix, TextWord)) {
        return Type::Text;
    }
    return HasPrefix(piece, BinaryPrefix, BinaryWord) ? Type::Binary : Type::Plain;
}

std::optional<Bytes> ColumnValues::Encode(std::string_view table, std::string_view column,
                                          const std::optional<Bytes>& value) {
    const Type type = GetColumnType(table, column);
    if (!value) {
        return value;
    }
    return type == Type::Text ? Quote(*value) : type == Type::Binary ? Pack(*value) : *value;
}

std::optional<Bytes> ColumnValues::Decode(std::string_view table, std::string_view column,
                                          const std::optional<Bytes>& value) {
    if (!value || value->empty() || GetColumnType(table, column) != Type::Binary) {
        return value;
    }
    const ByteView body = ByteView(*value).subspan(1);
    return value->front() == 1 ? HuffmanCodec::Decompress(body) : Bytes(body.begin(), body.end());
}

bool ColumnValues::IsNumber(ByteView value) {
    std::string_view text = AsText(value);
    const auto takeDigits = [&text] {
        const size_t end = std::min(text.find_first_not_of("0123456789"), text.size());
        text.remove_prefix(end);
        return end > 0;
    };
    if (text.starts_with('+') || text.starts_with('-')) {
        text.remove_prefix(1);
    }
    if (!takeDigits()) {
        return false;
    }
    if (text.starts_with('.')) {
        text.remove_prefix(1);
        return takeDigits() && text.empty();
    }
    return text.empty();
}

std::string ColumnValues::QuoteConditions(std::string_view conditions) {
    return MapList(conditions, QuoteCondition);
}

std::string ColumnValues::NormalizeNameList(std::string_view names) {
    return MapList(names, [](const std::string& name) { return TextUtil::Trim(name); });
}

std::string ColumnValues::ForList(std::string_view text) {
    return TextUtil::Replace(text, ListSeparator, "");
}

}  // namespace heron
