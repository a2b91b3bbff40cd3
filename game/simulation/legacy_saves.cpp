#include "game/simulation/legacy_saves.h"

#include <algorithm>
#include <array>

#include "framework/core/text/utf8.h"
#include "game/data/save_index.h"
#include "game/data/saved_section.h"
#include "game/data/state_words.h"

namespace heron {

namespace {

constexpr size_t TextSize = 64;

// Numbers lie at fixed places and have their lowest byte first.
class OldBytes {
  public:
    explicit OldBytes(ByteView stored) : bytes(stored) {}

    bool Holds(size_t offset, int64_t size) const {
        return size >= 0 && offset <= bytes.size() &&
               size <= static_cast<int64_t>(bytes.size() - offset);
    }
    Bytes Part(size_t offset, int32_t size) const {
        const ByteView part = bytes.subspan(offset, static_cast<size_t>(size));
        return {part.begin(), part.end()};
    }
    std::vector<int32_t> Ints(size_t offset, size_t count) const {
        return Numbers<int32_t>(offset, count);
    }
    std::vector<int64_t> Longs(size_t offset, size_t count) const {
        return Numbers<int64_t>(offset, count);
    }
    std::string Text(size_t offset) const {
        const ByteView field = bytes.subspan(offset, TextSize);
        return Utf8::Decode(field.first(std::ranges::find(field, 0) - field.begin()));
    }

  private:
    template <class Number>
    std::vector<Number> Numbers(size_t offset, size_t count) const {
        std::vector<Number> numbers;
        for (; numbers.size() < count; offset += sizeof(Number)) {
            uint64_t value = 0;
            for (size_t i = sizeof(Number); i > 0; i--) {
                value = value << 8 | bytes[offset + i - 1];
            }
            numbers.push_back(static_cast<Number>(value));
        }
        return numbers;
    }

    ByteView bytes;
};

}  // namespace

std::optional<DataTable> LegacySaves::ReadIndex(ByteView stored) {
    // The order of today, by the old one.
    constexpr std::array<size_t, 19> IntPlaces = {0,  1,  2,  3,  4,  5,  6,  8,  7, 9,
                                                  10, 11, 12, 13, 14, 15, 16, 17, 18};
    constexpr std::array<size_t, 11> TextPlaces = {0, 1, 2, 6, 3, 7, 4, 8, 5, 9, 10};
    constexpr std::array<size_t, 4> BlobPlaces = {864, 1120, 1632, SIZE_MAX};
    const OldBytes old(stored);
    if (!old.Holds(0, BlobPlaces[0])) {
        return std::nullopt;
    }

    DataTable table;
    table.ints.resize(IntPlaces.size());
    table.texts.resize(TextPlaces.size());
    const std::vector<int32_t> ints = old.Ints(40, IntPlaces.size());
    for (size_t i = 0; i < ints.size(); i++) {
        table.ints[IntPlaces[i]] = ints[i];
    }
    int32_t& lastSlot = table.ints[static_cast<size_t>(IndexWord::LastSlot)];
    lastSlot = lastSlot > 1 ? 1 : 0;  // each place had two games
    table.longs = old.Longs(116, 4);
    for (size_t i = 0; i < TextPlaces.size(); i++) {
        table.texts[TextPlaces[i]] = old.Text(148 + i * TextSize);
    }
    const std::vector<int32_t> sizes = old.Ints(852, 3);
    for (size_t i = 0; i < sizes.size(); i++) {
        if (!old.Holds(BlobPlaces[i], sizes[i]) ||
            static_cast<size_t>(sizes[i]) > BlobPlaces[i + 1] - BlobPlaces[i]) {
            return std::nullopt;
        }
        table.blobs.push_back(old.Part(BlobPlaces[i], sizes[i]));
    }
    return table;
}

std::optional<DataTable> LegacySaves::ReadGame(ByteView head, ByteView body) {
    constexpr size_t HeadSize = 3288;
    constexpr size_t Events = 324, Words = 86, Longs = 4, Sections = 29;
    const OldBytes numbers(head);
    const OldBytes sections(body);
    if (!numbers.Holds(0, HeadSize) || body.empty()) {
        return std::nullopt;
    }
    DataTable table = MakeSaveTemplate();
    std::ranges::copy(numbers.Ints(76, Events), table.children[0].ints.begin());
    std::ranges::copy(numbers.Ints(2668, Words), table.ints.begin());
    table.ints[static_cast<size_t>(StateWord::OldPositions)] = 1;
    std::ranges::copy(numbers.Longs(3012, Longs), table.longs.begin());
    table.texts[0] = numbers.Text(3044);
    table.texts[1] = numbers.Text(3044 + TextSize);
    const std::vector<int32_t> sizes = numbers.Ints(3172, Sections);
    size_t offset = 0;
    for (size_t i = 0; i < sizes.size(); i++) {
        if (!sections.Holds(offset, sizes[i])) {
            return std::nullopt;
        }
        table.blobs[i] = sections.Part(offset, sizes[i]);
        offset += static_cast<size_t>(sizes[i]);
    }
    return table;
}

}  // namespace heron
