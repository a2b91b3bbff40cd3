#include "framework/data/codec/huffman_codec.h"

#include <algorithm>
#include <array>
#include <chrono>
#include <stdexcept>
#include <string>
#include <utility>
#include <vector>

#include "framework/core/program/debug_log.h"
#include "framework/core/program/framework_config.h"
#include "framework/core/values/boxed_value.h"
#include "framework/data/codec/byte_order.h"
#include "framework/data/codec/data_format_exception.h"

namespace heron {

namespace {

constexpr size_t HeaderSize = sizeof(int32_t);
constexpr int MaxDepth = 256;  // a tree with one leaf a byte value is never deeper

// Logs how long its scope took, while FrameworkConfig::logTimings is set.
class Timing {
  public:
    explicit Timing(const char* work) : name(work) {}
    ~Timing() {
        if (FrameworkConfig::logTimings) {
            const std::chrono::duration<double, std::milli> time = Clock::now() - start;
            DebugLog::Log(std::string(name) + ": " + DoubleValue::ToString(time.count()) + " ms");
        }
    }
    Timing(const Timing&) = delete;
    Timing& operator=(const Timing&) = delete;

  private:
    using Clock = std::chrono::steady_clock;
    const char* name;
    Clock::time_point start = Clock::now();
};

struct Node {
    uint64_t weight = 0;
    int left = -1;  // -1 in both marks a leaf
    int right = -1;
    uint8_t symbol = 0;

    bool IsLeaf() const { return left < 0; }
};

// Nodes name each other by their index; the last one is the root.
using Tree = std::vector<Node>;

// Takes the lightest node off the list; of equal ones the last.
int TakeLightest(const Tree& tree, std::vector<int>& list) {
    size_t lightest = 0;
    for (size_t i = 1; i < list.size(); i++) {
        if (tree[list[i]].weight <= tree[list[lightest]].weight) {
            lightest = i;
        }
    }
    const int node = list[lightest];
    list.erase(list.begin() + static_cast<std::ptrdiff_t>(lightest));
    return node;
}

Tree BuildTree(ByteView data) {
    const Timing timing("compression, tree");
    std::array<uint64_t, 256> counts{};
    for (const uint8_t byte : data) {
        counts[byte]++;
    }
    Tree tree;
    std::vector<int> open;  // the nodes that have no parent yet
    const auto add = [&](const Node& node) {
        open.push_back(static_cast<int>(tree.size()));
        tree.push_back(node);
    };
    for (size_t value = 0; value < counts.size(); value++) {
        if (counts[value] > 0) {
            add({.weight = counts[value], .symbol = static_cast<uint8_t>(value)});
        }
    }
    if (open.size() == 1) {  // a single byte value still needs a code of one bit
        tree.push_back({.left = 0, .right = 0});
    }
    while (open.size() > 1) {
        const int right = TakeLightest(tree, open);
        const int left = TakeLightest(tree, open);
        add({.weight = tree[left].weight + tree[right].weight, .left = left, .right = right});
    }
    return tree;
}

class BitSink {
  public:
    // Adds the low `count` bits of `value`, at most 56, the lowest first.
    void Put(uint64_t value, int count) {
        pending |= value << pendingCount;
        pendingCount += count;
        size += count;
        while (pendingCount >= 8) {
            bytes.push_back(static_cast<uint8_t>(pending));
            pending >>= 8;
            pendingCount -= 8;
        }
    }

    // Everything behind the number of bits.
    Bytes Finish() {
        if (pendingCount > 0) {
            bytes.push_back(static_cast<uint8_t>(pending));
        }
        const auto header = ByteOrder::GetBytes(static_cast<int32_t>(size));
        std::copy(header.begin(), header.end(), bytes.begin());
        return std::move(bytes);
    }

  private:
    Bytes bytes = Bytes(HeaderSize);
    int64_t size = 0;
    uint64_t pending = 0;
    int pendingCount = 0;
};

// The way from the root to a leaf: bit i tells whether step i goes right. Weights grow on the way
// up at least like Fibonacci numbers, so that even 2^31 bytes give no way longer than 45 steps.
struct Code {
    uint64_t bits = 0;
    int length = 0;
};

using CodeTable = std::array<Code, 256>;

// Writes the tree below `index`, each node before its children, and notes the code of each leaf.
void WriteTree(const Tree& tree, int index, Code way, BitSink& sink, CodeTable& codes) {
    const Node& node = tree[index];
    if (node.IsLeaf()) {
        sink.Put(1, 1);
        sink.Put(node.symbol, 8);
        codes[node.symbol] = way;
        return;
    }
    const uint64_t right = node.left == node.right ? 0 : uint64_t{1} << way.length;
    sink.Put(0, 1);
    WriteTree(tree, node.left, {way.bits, way.length + 1}, sink, codes);
    sink.Put(0, 1);
    WriteTree(tree, node.right, {way.bits | right, way.length + 1}, sink, codes);
}

class BitSource {
  public:
    explicit BitSource(ByteView data) : bytes(data.subspan(HeaderSize)) {
        const int64_t announced = ByteOrder::To<int32_t>(data);
        if (announced < 0 || announced > static_cast<int64_t>(bytes.size()) * 8) {
            throw DataFormatException("compressed data with a wrong length");
        }
        size = static_cast<size_t>(announced);
    }

    bool AtEnd() const { return position == size; }

    int Take() {
        if (AtEnd()) {
            throw DataFormatException("compressed data end in the middle of a code");
        }
        const int bit = bytes[position / 8] >> position % 8 & 1;
        position++;
        return bit;
    }

  private:
    ByteView bytes;
    size_t size = 0;
    size_t position = 0;
};

// Reads what WriteTree wrote. Children come before their parent. Returns the node's index.
int ReadTree(BitSource& source, Tree& tree, int depth) {
    if (depth > MaxDepth) {
        throw DataFormatException("compressed data with a tree that is too deep");
    }
    Node node;
    if (source.Take() == 1) {
        for (int bit = 0; bit < 8; bit++) {
            node.symbol = static_cast<uint8_t>(node.symbol | source.Take() << bit);
        }
    } else {
        node.left = ReadTree(source, tree, depth + 1);
        if (source.Take() == 1) {
            throw DataFormatException("compressed data with half a node");
        }
        node.right = ReadTree(source, tree, depth + 1);
    }
    tree.push_back(node);
    return static_cast<int>(tree.size()) - 1;
}

}  // namespace

Bytes HuffmanCodec::Compress(ByteView data) {
    if (data.empty()) {
        return {};
    }
    if (data.size() > MostBytes) {
        throw std::invalid_argument("too much data to compress");
    }
    const Tree tree = BuildTree(data);
    const Timing timing("compression, codes");
    BitSink sink;
    CodeTable codes;
    WriteTree(tree, static_cast<int>(tree.size()) - 1, {}, sink, codes);
    for (const uint8_t byte : data) {
        sink.Put(codes[byte].bits, codes[byte].length);
    }
    return sink.Finish();
}

std::optional<Bytes> HuffmanCodec::CompressIfSmaller(ByteView data) {
    if (data.size() > MostBytes) {
        return std::nullopt;
    }
    Bytes packed = Compress(data);
    return packed.size() < data.size() ? std::optional(std::move(packed)) : std::nullopt;
}

Bytes HuffmanCodec::Decompress(ByteView data) {
    if (data.empty()) {
        return {};
    }
    if (data.size() < HeaderSize) {
        throw DataFormatException("compressed data without a length");
    }
    const Timing timing("decompression");
    BitSource source(data);
    Tree tree;
    const int root = ReadTree(source, tree, 0);
    if (tree[root].IsLeaf()) {
        throw DataFormatException("compressed data without codes");
    }
    Bytes result;
    while (!source.AtEnd()) {
        int node = root;
        while (!tree[node].IsLeaf()) {
            node = source.Take() == 0 ? tree[node].left : tree[node].right;
        }
        if (result.size() == MostBytes) {
            throw DataFormatException("compressed data that hold too much");
        }
        result.push_back(tree[node].symbol);
    }
    return result;
}

}  // namespace heron
