/*
 * Turns an AnimationData into big-endian bytes: a header, then the states layer by layer, then an
 * optional block of rectangles. Short guards the 16-bit numbers on their way out, so a value that
 * does not fit throws before any bytes are returned.
 */
#include "tools/packer/animation_file.h"

#include <limits>
#include <stdexcept>

#include "framework/core/bytes/big_endian_writer.h"
#include "framework/core/bytes/byte_writer.h"

namespace heron {

namespace {

void Short(BigEndianWriter& out, int value) {
    if (value < std::numeric_limits<int16_t>::min() ||
        value > std::numeric_limits<int16_t>::max()) {
        throw std::invalid_argument("an animation cannot hold " + std::to_string(value));
    }
    out.WriteShort(value);
}

void WriteState(BigEndianWriter& out, int time, const KeyState& state) {
    const bool isImage = state.kind >= 0;
    // Mixing at full opacity looks like plain drawing, so it is stored as blend 0 and saves the
    // four bytes below.
    const int blend = state.blend == 1 && state.opacity == 255 ? 0 : state.blend;
    Short(out, time);
    Short(out, state.kind);
    Short(out, state.x);
    Short(out, state.y);
    out.WriteByte(blend);
    // The length of a state depends on its kind: a plain image takes 18 bytes, a blended one 22, a
    // Point 17 and the others 13.
    if ((isImage && blend != 0) || state.kind == KeyState::Point) {
        out.WriteByte(state.opacity);
        out.Write(Bytes(3));  // red, green and blue, which neither uses
    }
    if (isImage) {
        Short(out, state.sourceX);
        Short(out, state.sourceY);
    }
    Short(out, state.width);
    Short(out, state.height);
    if (isImage) {
        out.WriteByte(state.mirrored ? 1 : 0);
    }
}

}  // namespace

Bytes WriteAnimation(const AnimationData& animation) {
    ByteWriter bytes;
    BigEndianWriter out(bytes);
    out.WriteByte(-1);  // version 1
    Short(out, static_cast<int>(animation.layers.size()));
    Short(out, animation.frames);
    for (const std::vector<KeyState>& layer : animation.layers) {
        if (layer.size() != static_cast<size_t>(animation.frames)) {
            throw std::invalid_argument("a layer needs a state for each frame");
        }
        Short(out, animation.frames);
        for (int time = 0; time < animation.frames; time++) {
            WriteState(out, time, layer[time]);
        }
    }
    if (!animation.rectangles.empty()) {
        const auto count = static_cast<int>(animation.rectangles.size());
        // The length leaves out its own four bytes: 4 for the tag, 2 for the count and four shorts
        // for each rectangle, so 3 rectangles give 30.
        out.WriteInt(6 + 8 * count);
        out.Write(AsBytes("RECT"));
        Short(out, count);
        for (const FrameBounds& bounds : animation.rectangles) {
            for (const int value : {bounds.x, bounds.y, bounds.width, bounds.height}) {
                Short(out, value);
            }
        }
    }
    return std::move(bytes).ToArray();
}

}  // namespace heron
