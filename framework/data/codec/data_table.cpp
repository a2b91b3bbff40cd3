/*
 * Turns a tree of arrays into numbered sections and back. ToBytes writes five sections, each a
 * number, a count and its values, with every child as a byte array in the same form. Loading goes
 * through Replace, which lets Fill work on a copy, and Fill hands each section to FillSection with
 * the reader for its type. Children lead back into Fill, one level deeper.
 */
#include "framework/data/codec/data_table.h"

#include <utility>

#include "framework/core/bytes/byte_reader.h"
#include "framework/core/bytes/byte_writer.h"
#include "framework/core/bytes/stream_exception.h"
#include "framework/data/codec/binary_serializer.h"
#include "framework/data/codec/data_format_exception.h"

namespace heron {

namespace {

// How the sections are numbered in the stored form.
enum Section { Children, Ints, Longs, Texts, Blobs, SectionCount };

constexpr int MaxDepth = 16;  // tables inside tables; a saved game has 2

template <class T, class WriteOne>
void WriteSection(OutputStream& out, Section section, const std::vector<T>& array,
                  WriteOne writeOne) {
    BinarySerializer::WriteInt32(out, section);
    BinarySerializer::WriteInt32(out, static_cast<int32_t>(array.size()));
    for (const T& value : array) {
        writeOne(out, value);
    }
}

// `readOne` gets the value that a new one will replace.
template <class T, class ReadOne>
void FillSection(InputStream& in, std::vector<T>& array, int32_t count, ReadOne readOne) {
    // Settled before the loop, because push_back makes an empty array non-empty. With 3 elements
    // and a count of 5, three are replaced and two dropped; with a count of 2 the third stays.
    const bool keepsLength = !array.empty();
    for (int32_t i = 0; i < count; i++) {
        const auto index = static_cast<size_t>(i);
        if (index < array.size()) {
            // The old value goes in because readChild fills it further, so a child keeps what its
            // stored form lacks. The other readers ignore it.
            array[index] = readOne(in, std::move(array[index]));
        } else if (keepsLength) {
            // Still read, since the next value starts only behind this one.
            readOne(in, T());
        } else {
            array.push_back(readOne(in, T()));
        }
    }
}

void Fill(DataTable& table, ByteView bytes, bool tolerant, int depth) {
    // The outermost table has depth 0, so 16 levels of children pass and the next one throws.
    if (depth > MaxDepth) {
        throw DataFormatException("tables inside tables inside tables");
    }
    const auto readChild = [depth](InputStream& in, DataTable child) {
        if (const auto stored = BinarySerializer::ReadByteArray(in)) {
            // Children are always read strictly, even under LoadTolerant; a missing array leaves
            // the child as it was.
            Fill(child, *stored, false, depth + 1);
        }
        return child;
    };
    const auto readInt = [](InputStream& in, int32_t) { return BinarySerializer::ReadInt32(in); };
    const auto readLong = [](InputStream& in, int64_t) { return BinarySerializer::ReadInt64(in); };
    const auto readText = [](InputStream& in, const std::string&) {
        return BinarySerializer::ReadString(in);
    };
    const auto readBlob = [](InputStream& in, const std::optional<Bytes>&) {
        return BinarySerializer::ReadByteArray(in);
    };

    ByteReader in(bytes);
    const int32_t sections = BinarySerializer::ReadInt32(in);
    // Tolerance applies only here, before a section's number: once a section has begun, it has to
    // be complete.
    for (int32_t i = 0; i < sections && !(tolerant && in.Available() == 0); i++) {
        const int32_t section = BinarySerializer::ReadInt32(in);
        const int32_t count = BinarySerializer::ReadInt32(in);
        if (count < 0) {
            throw StreamEndException("a table section announces " + std::to_string(count));
        }
        switch (section) {
            case Children:
                FillSection(in, table.children, count, readChild);
                break;
            case Ints:
                FillSection(in, table.ints, count, readInt);
                break;
            case Longs:
                FillSection(in, table.longs, count, readLong);
                break;
            case Texts:
                FillSection(in, table.texts, count, readText);
                break;
            case Blobs:
                FillSection(in, table.blobs, count, readBlob);
                break;
            default:  // unknown sections are empty
                break;
        }
    }
}

void Replace(DataTable& table, ByteView bytes, bool tolerant) {
    // Fill changes its table as it reads, so it gets a copy, and an exception on the way leaves
    // the original untouched.
    DataTable filled = table;
    Fill(filled, bytes, tolerant, 0);
    table = std::move(filled);
}

}  // namespace

Bytes DataTable::ToBytes() const {
    ByteWriter out;
    BinarySerializer::WriteInt32(out, SectionCount);
    WriteSection(out, Children, children, [](OutputStream& to, const DataTable& child) {
        BinarySerializer::WriteByteArray(to, child.ToBytes());
    });
    WriteSection(out, Ints, ints, BinarySerializer::WriteInt32);
    WriteSection(out, Longs, longs, BinarySerializer::WriteInt64);
    WriteSection(out, Texts, texts, BinarySerializer::WriteString);
    WriteSection(out, Blobs, blobs, BinarySerializer::WriteByteArray);
    return std::move(out).ToArray();
}

void DataTable::Load(ByteView bytes) {
    Replace(*this, bytes, false);
}

void DataTable::LoadTolerant(ByteView bytes) {
    Replace(*this, bytes, true);
}

void DataTable::ClearBlobs() {
    for (std::optional<Bytes>& blob : blobs) {
        // A missing blob also becomes a present, empty one.
        blob.emplace();
    }
}

}  // namespace heron
