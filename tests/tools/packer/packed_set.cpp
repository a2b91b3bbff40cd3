/*
 * Takes an archive apart into its named entries and decodes those that its two lists mention. The
 * constructor reads the entries first, then follows each list from slot to entry name and fills
 * the map of images or of animations. All numbers are big-endian and read strictly in sequence, so
 * a field that isn't needed must still be read, or all that follow would shift.
 */
#include "tests/tools/packer/packed_set.h"

#include <stdexcept>

#include "framework/core/big_endian_reader.h"
#include "framework/core/byte_reader.h"
#include "framework/core/text_util.h"
#include "framework/core/whole_file.h"
#include "tools/packer/animation_file.h"

using namespace heron;

namespace {

// The second number is the size of the block of contents at the end of the file. With 1000 bytes
// and a block of 800 it begins at 200. An entry with offset 50 then has its length at 250 and its
// content from 254 on.
std::map<std::string, Bytes> ReadEntries(const std::string& file) {
    const Bytes bytes = WholeFile::Read(file).value();
    ByteReader source(bytes);
    BigEndianReader in(source);
    in.ReadInt();
    const size_t block = bytes.size() - in.ReadInt();
    std::vector<std::string> names(in.ReadInt());
    for (std::string& name : names) {
        Bytes text(in.ReadInt());
        source.ReadFully(text);
        name = AsText(text);
    }
    std::map<std::string, Bytes> entries;
    // The offsets follow the names in the same order, so this goes through the list and not the
    // sorted map.
    for (const std::string& name : names) {
        const size_t start = block + in.ReadInt();
        // A reader of its own fetches the length, so that `in` keeps its place among the offsets.
        ByteReader lengthSource(ByteView(bytes).subspan(start, 4));
        const int length = BigEndianReader(lengthSource).ReadInt();
        const ByteView content = ByteView(bytes).subspan(start + 4, length);
        entries[name] = {content.begin(), content.end()};
    }
    return entries;
}

PackedSet::Animation ReadAnimation(const Bytes& bytes) {
    ByteReader source(bytes);
    BigEndianReader in(source);
    if (in.ReadByte() != -1) {
        throw std::runtime_error("not version 1");
    }
    PackedSet::Animation animation;
    animation.layers.resize(in.ReadShort());
    animation.frames = in.ReadShort();
    for (auto& layer : animation.layers) {
        layer.resize(in.ReadShort());
        for (PackedSet::State& state : layer) {
            state = {};
            state.time = in.ReadShort();
            state.kind = in.ReadShort();
            state.x = in.ReadShort();
            state.y = in.ReadShort();
            const bool isBlended = in.ReadByte() != 0;
            // This value is present for blended images and for points, and is skipped.
            if ((isBlended && state.kind >= 0) || state.kind == KeyState::Point) {
                in.ReadInt();
            }
            // Kinds below 0 show no image and store no source position, which stays 0 for them.
            if (state.kind >= 0) {
                state.sourceX = in.ReadShort();
                state.sourceY = in.ReadShort();
            }
            state.width = in.ReadShort();
            state.height = in.ReadShort();
            if (state.kind >= 0) {
                in.ReadByte();
            }
        }
    }
    return animation;
}

}  // namespace

PackedSet::PackedSet(const std::string& file, const std::string& imageList,
                     const std::string& animationList) {
    const std::map<std::string, Bytes> entries = ReadEntries(file);
    const auto forEach = [&](const std::string& list, auto use) {
        // A missing list leaves its map empty, while a listed entry that is missing throws.
        if (entries.contains(list)) {
            for (const std::string& line : TextUtil::SplitLines(AsText(entries.at(list)))) {
                const auto parts = TextUtil::SplitPlain(line, "\t");
                use(std::stoi(parts.at(0)), entries.at(parts.at(1)));
            }
        }
    };
    forEach(imageList, [&](int slot, const Bytes& png) {
        images[slot] = engine::Texture::Decode(png, engine::Texture::FormatAlpha, 0);
    });
    forEach(animationList,
            [&](int slot, const Bytes& bytes) { animations[slot] = ReadAnimation(bytes); });
}
