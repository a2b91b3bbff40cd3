/*
 * Reads or writes one field per call, depending on which stream is set. Check and Refuse also
 * serve the templates in the header, and Refuse picks the exception type by direction.
 */
#include "framework/data/codec/field_stream.h"

#include <cmath>
#include <stdexcept>

#include "framework/core/text/string_util.h"
#include "framework/data/codec/data_format_exception.h"

namespace heron {

void FieldStream::Bool(bool& field) {
    if (IsLoading()) {
        field = BinarySerializer::ReadBool(*in);
    } else {
        BinarySerializer::WriteBool(*out, field);
    }
}

void FieldStream::Float(float& field) {
    const float value = IsLoading() ? BinarySerializer::ReadFloat(*in) : field;
    // Tested before anything is stored, so a NaN or infinity reaches neither the field nor the
    // output.
    if (!std::isfinite(value)) {
        Refuse("a number that is not finite");
    }
    if (IsLoading()) {
        field = value;
    } else {
        BinarySerializer::WriteFloat(*out, value);
    }
}

void FieldStream::Text(std::string& field) {
    if (IsLoading()) {
        field = BinarySerializer::ReadString(*in);
    } else {
        BinarySerializer::WriteString(*out, field);
    }
}

void FieldStream::Text(std::string& field, int longest) {
    Text(field);
    if (IsLoading()) {
        // Only loading shortens: saving writes the whole text, however long. First counts in
        // characters, while resize needs the length in bytes.
        field.resize(StringUtil::First(field, longest).size());
    }
}

void FieldStream::Blob(Bytes& field) {
    if (IsLoading()) {
        // A missing array becomes an empty one here, as this field cannot tell them apart.
        field = BinarySerializer::ReadByteArray(*in).value_or(Bytes());
    } else {
        BinarySerializer::WriteByteArray(*out, field);
    }
}

void FieldStream::Blob(std::optional<Bytes>& field) {
    if (IsLoading()) {
        field = BinarySerializer::ReadByteArray(*in);
    } else {
        BinarySerializer::WriteByteArray(*out, field);
    }
}

void FieldStream::ExpectEnd() const {
    if (IsLoading() && in->Available() > 0) {
        Refuse(std::to_string(in->Available()) + " bytes too many");
    }
}

// Number also calls this with equal ends to notice narrowing: a stored 300 put into a uint8_t
// field becomes 44, which is not between 300 and 300.
void FieldStream::Check(int64_t value, Range range) const {
    if (value < range.lowest || value > range.highest) {
        Refuse(std::to_string(value) + " is not between " + std::to_string(range.lowest) + " and " +
               std::to_string(range.highest));
    }
}

void FieldStream::Refuse(const std::string& reason) const {
    if (IsLoading()) {
        throw DataFormatException(reason);
    }
    throw std::out_of_range(reason);
}

}  // namespace heron
