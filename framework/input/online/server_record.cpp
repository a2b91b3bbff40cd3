#include "framework/input/online/server_record.h"

#include <algorithm>
#include <stdexcept>

#include "framework/core/text/text_util.h"
#include "framework/core/values/boxed_value.h"
#include "framework/data/codec/field_stream.h"
#include "framework/input/online/column_values.h"
#include "framework/input/online/online_texts.h"

namespace heron {

ServerRecord::ServerRecord(int32_t owner, int32_t itsSlot, std::string_view wanted,
                           bool writesFirst)
    : ownerId(owner), slot(itsSlot), firstWriteGroup(writesFirst) {
    for (const std::string& piece : TextUtil::SplitPlain(wanted, online_texts::ListSeparator)) {
        const size_t equals = piece.find('=');
        const std::string key = TextUtil::Trim(piece.substr(0, equals));
        if (equals == piece.npos) {
            AddKey(key);
        } else {
            SetString(key, piece.substr(equals + 1));
        }
    }
}

ServerRecord::Column* ServerRecord::Find(std::string_view key, bool isValue) {
    const auto found = std::ranges::find_if(columns, [&](const Column& column) {
        return column.isValue == isValue && column.key == key;
    });
    return found == columns.end() ? nullptr : &*found;
}

void ServerRecord::AddKey(std::string_view key) {
    if (!Find(key, false)) {
        columns.push_back({std::string(key)});
    }
}

void ServerRecord::SetBytes(std::string_view key, std::optional<Bytes> value) {
    if (Column* column = Find(key, true)) {
        column->value = std::move(value);
    } else {
        columns.push_back({std::string(key), std::move(value), true});
    }
}

void ServerRecord::SetString(std::string_view key, std::string_view text) {
    SetBytes(key, Bytes(text.begin(), text.end()));
}

void ServerRecord::SetLong(std::string_view key, int64_t value) {
    SetString(key, std::to_string(value));
}

void ServerRecord::DeliverValue(std::string_view key, std::optional<Bytes> value) {
    if (Column* column = Find(key, false)) {
        column->value = std::move(value);
        column->hasValue = true;
    }
}

const ServerRecord::Column* ServerRecord::FindAnswered(std::string_view key) const {
    const Column* toWrite = nullptr;
    for (const Column& column : columns) {
        if (column.key != key) {
            continue;
        }
        if (column.hasValue) {
            return &column;
        }
        if (column.isValue && !toWrite) {
            toWrite = &column;
        }
    }
    return toWrite;
}

bool ServerRecord::HasValue(std::string_view key) const {
    return FindAnswered(key) != nullptr;
}

std::optional<Bytes> ServerRecord::GetBytes(std::string_view key) const {
    const Column* column = FindAnswered(key);
    return column ? column->value : std::nullopt;
}

std::string ServerRecord::GetString(std::string_view key, std::string_view missing) const {
    const std::optional<Bytes> value = GetBytes(key);
    return std::string(value ? AsText(*value) : missing);
}

int32_t ServerRecord::GetInt(std::string_view key) const {
    const std::optional<Bytes> value = GetBytes(key);
    return value ? IntValue::Parse(AsText(*value)) : INT32_MIN;
}

int64_t ServerRecord::GetLong(std::string_view key) const {
    const std::optional<Bytes> value = GetBytes(key);
    return value ? LongValue::Parse(AsText(*value)) : INT64_MIN;
}

int32_t ServerRecord::GetInt(std::string_view key, int32_t otherwise) const {
    const std::optional<Bytes> value = GetBytes(key);
    return value ? IntValue::ParseOr(AsText(*value), otherwise) : otherwise;
}

int64_t ServerRecord::GetLong(std::string_view key, int64_t otherwise) const {
    const std::optional<Bytes> value = GetBytes(key);
    return value ? LongValue::ParseOr(AsText(*value), otherwise) : otherwise;
}

std::vector<std::string> ServerRecord::GetKeys() const {
    std::vector<std::string> keys;
    for (const Column& column : columns) {
        if (std::ranges::find(keys, column.key) == keys.end()) {
            keys.push_back(column.key);
        }
    }
    return keys;
}

void ServerRecord::Column::Fields(FieldStream& fields) {
    fields.Text(key);
    fields.Blob(value);
    fields.Bool(isValue);
    fields.Bool(hasValue);
}

void ServerRecord::Fields(FieldStream& fields) {
    fields.Int32(id, ownerId, slot);
    fields.Bool(received);
    fields.List(columns, [&](Column& column) { column.Fields(fields); });
}

void ServerRecord::WriteLocal(OutputStream& out) const {
    FieldStream fields(out);
    ServerRecord(*this).Fields(fields);
}

ServerRecord ServerRecord::ReadLocal(ByteReader& in) {
    ServerRecord record(-1, 0);
    FieldStream fields(in);
    record.Fields(fields);
    return record;
}

ServerRecord ServerRecord::CopyForUpload(bool valueColumns) const {
    ServerRecord copy(ownerId, slot, {}, firstWriteGroup);
    std::ranges::copy_if(columns, std::back_inserter(copy.columns), [&](const Column& column) {
        return column.isValue == valueColumns &&
               (!valueColumns || column.key.find('.') == column.key.npos);
    });
    return copy;
}

void ServerRecord::WriteWire(OutputStream& out) const {
    using Type = ColumnValues::Type;
    BinarySerializer::WriteInt32(out, id);
    BinarySerializer::WriteInt32(out, ownerId);
    BinarySerializer::WriteInt32(out, slot);
    BinarySerializer::WriteInt32(out, static_cast<int32_t>(columns.size()));
    for (const Column& column : columns) {
        const Type type = ColumnValues::GetColumnType(online_texts::RecordTable, column.key);
        if (type == Type::Plain && column.value && !ColumnValues::IsNumber(*column.value)) {
            throw std::invalid_argument("the column " + column.key + " takes numbers only");
        }
        BinarySerializer::WriteString(out, column.key);
        BinarySerializer::WriteByteArray(
            out, ColumnValues::Encode(online_texts::RecordTable, column.key, column.value));
    }
}

std::string ServerRecord::ToString() const {
    std::string text = "row " + std::to_string(id) + " of " + std::to_string(ownerId) + ", slot " +
                       std::to_string(slot) + ":";
    for (const Column& column : columns) {
        text += " " + column.key + (column.isValue ? "=" : "?") +
                (column.value ? std::to_string(column.value->size()) : "");
    }
    return text;
}

}  // namespace heron
