#include "framework/data/codec/binary_serializer.h"

#include <algorithm>

#include "framework/core/bytes/stream_exception.h"
#include "framework/core/text/save_texts.h"
#include "framework/core/text/text_util.h"

namespace heron {

namespace {

// Taken in one go from a stream that cannot tell how much it has.
constexpr int64_t PartSize = 4096;

}  // namespace

float BinarySerializer::ReadFixed(InputStream& in) {
    return static_cast<float>(ReadInt32(in) / 10000.0);
}

Bytes BinarySerializer::ReadBytes(InputStream& in, int64_t count) {
    if (count < 0) {
        throw StreamEndException("the data announce a length of " + std::to_string(count));
    }
    Bytes bytes;
    while (count > 0) {
        const int64_t part = std::min(count, std::max(in.Available(), PartSize));
        const size_t placed = bytes.size();
        bytes.resize(placed + static_cast<size_t>(part));
        in.ReadFully(std::span(bytes).subspan(placed));
        count -= part;
    }
    return bytes;
}

Bytes BinarySerializer::ReadToEnd(InputStream& in) {
    Bytes bytes;
    while (true) {
        const size_t placed = bytes.size();
        bytes.resize(placed + static_cast<size_t>(std::max(in.Available(), PartSize)));
        const int64_t count = in.Read(std::span(bytes).subspan(placed));
        bytes.resize(placed + static_cast<size_t>(std::max<int64_t>(count, 0)));
        if (count <= 0) {
            return bytes;
        }
    }
}

std::optional<Bytes> BinarySerializer::ReadByteArray(InputStream& in) {
    const int32_t length = ReadInt32(in);
    if (length == -1) {
        return std::nullopt;
    }
    return ReadBytes(in, length);
}

void BinarySerializer::WriteByteArray(OutputStream& out, std::optional<ByteView> bytes) {
    if (bytes && bytes->size() > std::numeric_limits<int32_t>::max()) {
        throw std::invalid_argument("too many bytes for one array");
    }
    WriteInt32(out, bytes ? static_cast<int32_t>(bytes->size()) : -1);
    if (bytes) {
        out.Write(*bytes);
    }
}

std::string BinarySerializer::ReadString(InputStream& in) {
    return ReadOptionalString(in).value_or("");
}

std::optional<std::string> BinarySerializer::ReadOptionalString(InputStream& in) {
    const std::optional<Bytes> bytes = ReadByteArray(in);
    if (!bytes) {
        return std::nullopt;
    }
    return SaveTexts::TranslateOnRead(TextUtil::DecodeText(*bytes));
}

void BinarySerializer::WriteString(OutputStream& out, std::optional<std::string_view> text) {
    if (text) {
        SaveTexts::CollectOnWrite(*text);
    }
    WriteByteArray(out, text ? std::optional(AsBytes(*text)) : std::nullopt);
}

bool BinarySerializer::ReadSerializable(InputStream& in, ISerializable& object) {
    if (in.Available() > 0) {
        if (!ReadBool(in)) {
            return false;
        }
        object.Read(in);
    }
    return true;
}

void BinarySerializer::WriteSerializable(OutputStream& out, const ISerializable* object) {
    WriteBool(out, object != nullptr);
    if (object != nullptr) {
        object->Write(out);
    }
}

Vec3 BinarySerializer::ReadVector3Fixed(InputStream& in) {
    const float x = ReadFixed(in);
    const float y = ReadFixed(in);
    return {x, y, ReadFixed(in)};
}

void BinarySerializer::WriteIntMatrix(OutputStream& out, const std::optional<IntMatrix>& matrix) {
    WriteBool(out, !matrix);
    if (matrix) {
        WriteInt32(out, static_cast<int32_t>(matrix->size()));
        for (const std::vector<int32_t>& row : *matrix) {
            WriteInt32(out, static_cast<int32_t>(row.size()));
            for (const int32_t number : row) {
                WriteInt32(out, number);
            }
        }
    }
}

}  // namespace heron
