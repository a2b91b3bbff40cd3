/*
 * Parses the bytes of an animation into layers of keyframes and answers what a layer shows at a
 * given frame. The constructor takes the version from the first byte, reads the keyframes with the
 * function for that version, checks their order, and then walks through tagged chunks until the
 * bytes run out. After that nothing changes: GetState searches the sorted keyframes, mirrors
 * copies of the ones it needs and moves the position between them.
 */
#include "framework/animation/timeline.h"

#include <algorithm>
#include <iterator>

#include "framework/core/bytes/big_endian_reader.h"
#include "framework/core/bytes/byte_reader.h"
#include "framework/core/bytes/stream_exception.h"
#include "framework/data/codec/data_format_exception.h"

namespace heron {

namespace {

constexpr int RectanglesTag = 0x52454354;  // "RECT"

constexpr int LastShape = -6;  // kinds from FilledRect to here have a colour

// The shortest keyframe of each version, and a rectangle, in bytes.
constexpr int SmallestKey[] = {20, 13};
constexpr int RectSize = 8;

class FileReader {
  public:
    explicit FileReader(ByteView bytes) : file(bytes), source(bytes), in(source) {}

    int Byte() { return in.ReadUnsignedByte(); }
    int Short() { return in.ReadShort(); }
    int Int() { return in.ReadInt(); }
    bool HasMore() const { return in.Available() > 0; }

    // Refuses a count of things that need more bytes than there are, at least `size` each.
    int Checked(int count, int size) const {
        // The product has 64 bits, so a large count cannot wrap around and pass the comparison.
        if (count < 0 || static_cast<int64_t>(count) * size > in.Available()) {
            throw StreamEndException("an animation file ends too early");
        }
        return count;
    }

    ByteView Take(int size) {
        const auto start = static_cast<size_t>(in.GetPosition());
        in.Skip(Checked(size, 1));
        return file.subspan(start, static_cast<size_t>(size));
    }

    IntRect Rect() {
        IntRect rect;
        for (int* value : {&rect.x, &rect.y, &rect.width, &rect.height}) {
            *value = Short();
        }
        return rect;
    }

  private:
    ByteView file;
    ByteReader source;
    BigEndianReader in;
};

bool HasSource(int kind) {
    return kind >= 0 || kind == LayerState::Points;
}

// The first version of the format: ten numbers, the last two with two meanings.
LayerState ReadOldKey(FileReader& in) {
    LayerState key;
    for (int* value : {&key.time, &key.kind, &key.sourceX, &key.sourceY, &key.width, &key.height,
                       &key.x, &key.y}) {
        *value = in.Short();
    }
    const int first = in.Short();
    const int second = in.Short();
    if (key.kind >= 0) {
        key.flipX = first != 0;
        key.flipY = second != 0;
        return key;
    }
    switch (first >> 8 & 0xFF) {
        case 0x20:
            key.blend = 1;
            break;
        case 0x40:
            key.blend = 2;
            break;
        case 0x80:
            key.blend = 3;
            break;
        default:
            break;
    }
    // Needs the blend that the switch has set. With 0x4012 and 0x3456 the blend is 2, the colour
    // bytes are 0x12, 0x34 and 0x56, and the last argument is 0x80.
    key.color = GetColorOfARGB(first & 0xFF, second >> 8 & 0xFF, second & 0xFF,
                               key.blend == 0 ? 0xFF : 0x80);
    return key;
}

LayerState ReadKey(FileReader& in) {
    LayerState key;
    for (int* value : {&key.time, &key.kind, &key.x, &key.y}) {
        *value = in.Short();
    }
    key.blend = in.Byte();
    const bool isImage = key.kind >= 0;
    const bool isShape = key.kind <= LayerState::FilledRect && key.kind >= LastShape;
    if (isShape || (isImage && key.blend != 0)) {
        key.color = static_cast<Argb>(in.Int());
    }
    if (HasSource(key.kind)) {
        key.sourceX = in.Short();
        key.sourceY = in.Short();
    }
    key.width = in.Short();
    key.height = in.Short();
    if (isImage) {
        const int flips = in.Byte();
        key.flipX = (flips & 1) != 0;
        key.flipY = (flips & 2) != 0;
    }
    // Comes after the reads, because the blend as stored decides whether an image has a colour in
    // the file.
    if (key.blend == 1 && ToColor8(key.color).a == 255) {
        key.blend = 0;
    }
    return key;
}

bool IsEarlier(const LayerState& a, const LayerState& b) {
    return a.time < b.time;
}

void Reflect(LayerState& state, Mirror mirror) {
    if (state.kind == LayerState::Points) {
        // For this kind x, sourceX and width are all treated as horizontal positions, so each only
        // changes its sign.
        for (int* value : {&state.x, &state.sourceX, &state.width}) {
            *value = mirror.x ? -*value : *value;
        }
        for (int* value : {&state.y, &state.sourceY, &state.height}) {
            *value = mirror.y ? -*value : *value;
        }
    } else {
        const IntRect rect = MirrorRect({state.x, state.y, state.width, state.height}, mirror);
        state.x = rect.x;
        state.y = rect.y;
    }
    state.flipX ^= mirror.x;
    state.flipY ^= mirror.y;
}

}  // namespace

IntRect MirrorRect(IntRect rect, Mirror mirror) {
    if (mirror.x) {
        // The minus binds before the division, which drops the fraction: x 3 and width 5 give -5 /
        // 2 * 2 - 3 = -7, as width 4 does. Mirroring -7 again returns 3.
        rect.x = -rect.width / 2 * 2 - rect.x;
    }
    if (mirror.y) {
        rect.y = -rect.height / 2 * 2 - rect.y;
    }
    return rect;
}

Timeline::Timeline(ByteView file) {
    FileReader in(file);
    const int first = in.Byte();
    // A first byte below 0x80 is already the high half of the layer count in version 0. 0xFF means
    // version 1, and 0xFE would be version 2, which is refused.
    const int version = first < 0x80 ? 0 : 0x100 - first;
    if (version > 1) {
        throw DataFormatException("an animation file of an unknown version");
    }
    const int layerCount = version == 0 ? first << 8 | in.Byte() : in.Short();
    frameCount = in.Short();
    if (frameCount < -1) {
        throw DataFormatException("an animation with a wrong number of frames");
    }
    layers.resize(static_cast<size_t>(in.Checked(layerCount, 2)));
    for (std::vector<LayerState>& keys : layers) {
        const int count = in.Short();
        if (version == 0) {
            in.Short();  // unused
        }
        // A key of version 0 is ten shorts, 20 bytes; one of version 1 has at least six shorts and
        // a byte, 13.
        keys.resize(static_cast<size_t>(in.Checked(count, SmallestKey[version])));
        for (LayerState& key : keys) {
            key = version == 0 ? ReadOldKey(in) : ReadKey(in);
        }
        // The binary search in GetState needs this order. Equal times pass.
        if (!std::is_sorted(keys.begin(), keys.end(), IsEarlier)) {
            throw DataFormatException("an animation whose keyframes go back in time");
        }
    }
    while (in.HasMore()) {
        // The outer reader moves past the whole chunk at once, so an unknown tag or leftover bytes
        // inside do not disturb the next chunk.
        FileReader chunk(in.Take(in.Int()));
        if (chunk.Int() == RectanglesTag) {
            for (int left = chunk.Checked(chunk.Short(), RectSize); left > 0; --left) {
                frameRects.push_back(chunk.Rect());
            }
        }
    }
}

LayerState Timeline::GetState(int frame, int layer, Mirror mirror) const {
    const std::vector<LayerState>& keys = layers.at(static_cast<size_t>(layer));
    LayerState state;
    state.time = frame;
    // Finds the first keyframe at or after the frame. Of several with the same time the first is
    // shown at that time, but the last is where the movement to the next one starts.
    const auto next = std::lower_bound(keys.begin(), keys.end(), state, IsEarlier);
    if (next == keys.end() || (next == keys.begin() && next->time != frame)) {
        return state;
    }
    if (next->time == frame) {
        state = *next;
        Reflect(state, mirror);
        return state;
    }

    state = *std::prev(next);
    LayerState goal = *next;
    Reflect(state, mirror);
    Reflect(goal, mirror);
    // In 4096ths of a pixel, so that the picture is the same on every machine.
    const int64_t duration = goal.time - state.time;
    const int64_t elapsed = frame - state.time;
    const auto move = [&](int from, int to) {
        // The duration is not 0, since the frame lies strictly between both times. From 10 to 20
        // in 3 frames a step is 40960 / 3 = 13653, so after 2 frames 27306 / 4096 = 6 is added,
        // giving 16.
        const int64_t step = int64_t{to - from} * 4096 / duration;
        return from + static_cast<int>(step * elapsed / 4096);
    };
    state.x = move(state.x, goal.x);
    state.y = move(state.y, goal.y);
    state.time = frame;
    return state;
}

}  // namespace heron
