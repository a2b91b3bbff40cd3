/*
 * Measures how fast 5000 made-up records are written to bytes, read back, checksummed, compressed
 * and decompressed. One field list serves both saving and loading, and the bytes of one first save
 * are the input of the later measurements. The five speeds all refer to the size of those unpacked
 * bytes, decompression too, so they can be compared with each other.
 */
#include <string>
#include <vector>

#include "bench/bench.h"
#include "framework/core/bytes/byte_writer.h"
#include "framework/data/codec/checksum.h"
#include "framework/data/codec/field_stream.h"
#include "framework/data/codec/huffman_codec.h"

// What saving and loading cost: serializing records, packing and checking their bytes.

using namespace heron;

namespace {

struct Record {
    int id = 0;
    int level = 0;
    int64_t money = 0;
    float x = 0;
    bool isOpen = false;
    std::string name;
    std::vector<int> counts = std::vector<int>(20);

    // The order of these calls is the layout of the bytes, for writing and reading alike.
    void Fields(FieldStream& fields) {
        fields.Int32(id);
        fields.UInt8(level, {0, 30});
        fields.Int64(money);
        fields.Float(x);
        fields.Bool(isOpen);
        fields.Text(name);
        fields.List(counts, [&](int& count) { fields.Int32(count); });
    }
};

Bytes Save(std::vector<Record>& records) {
    ByteWriter out;
    FieldStream fields(out);
    fields.List(records, [&](Record& record) { record.Fields(fields); });
    return std::move(out).ToArray();
}

// `time` in nanoseconds.
void PrintSpeed(const char* what, size_t size, double time) {
    // Bytes per nanosecond times 1000 are megabytes per second: 2,000,000 bytes in 4,000,000 ns
    // give 500.
    bench::Print(what, static_cast<double>(size) * 1000 / time, "MB/s");
}

void Run() {
    std::vector<Record> records(5000);
    for (size_t i = 0; i < records.size(); i++) {
        const int number = static_cast<int>(i);
        // The remainder keeps level between 0 and 29, within the range given in Fields. The braces
        // replace the twenty default counts with two.
        records[i] = {number, number % 30, number * 1000, 0.5f, i % 2 == 0, "Guest", {1, number}};
    }
    const Bytes saved = Save(records);
    const size_t size = saved.size();
    PrintSpeed("save records", size, bench::Time([&] { Save(records); }));
    PrintSpeed("load records", size, bench::Time([&] {
                   ByteReader in{ByteView(saved)};
                   FieldStream fields(in);
                   fields.List(records, [&](Record& record) { record.Fields(fields); });
               }));
    PrintSpeed("checksum", size, bench::Time([&] { Checksum::Compute(saved); }));
    const Bytes packed = HuffmanCodec::Compress(saved);
    PrintSpeed("compress", size, bench::Time([&] { HuffmanCodec::Compress(saved); }));
    PrintSpeed("decompress", size, bench::Time([&] { HuffmanCodec::Decompress(packed); }));
}

const bench::Measurement measurement("codec", Run);

}  // namespace
