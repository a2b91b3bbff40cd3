#include "platform/engine/texel_reader.h"

namespace engine {

TexelRange::TexelRange(int from, int to, int side, bool isRepeated)
    : first(std::clamp(from >> 8, 0, side - 1)),
      last(std::clamp(((to + 255) >> 8) - 1, first, side - 1)),
      size(side),
      repeat(isRepeated) {}

TexelReader::TexelReader(const Texture& aTexture, const Shape& shape)
    : texture(aTexture),
      columns(shape.low.u, shape.high.u, texture.width, texture.repeat),
      rows(shape.low.v, shape.high.v, texture.height, texture.repeat) {}

Color8 TexelReader::Mix(int64_t u, int64_t v) const {
    const int right = static_cast<int>(u & 255);
    const int below = static_cast<int>(v & 255);
    const int x0 = columns.Find(u >> 8);
    const int x1 = columns.Find((u >> 8) + 1);
    const Color8* above = texture.Row(rows.Find(v >> 8));
    const Color8* under = texture.Row(rows.Find((v >> 8) + 1));
    const auto mix = [&](uint8_t Color8::*channel) {
        const int upper = above[x0].*channel * (256 - right) + above[x1].*channel * right;
        const int lower = under[x0].*channel * (256 - right) + under[x1].*channel * right;
        return static_cast<uint8_t>((upper * (256 - below) + lower * below + 32768) >> 16);
    };
    return {mix(&Color8::r), mix(&Color8::g), mix(&Color8::b), mix(&Color8::a)};
}

}  // namespace engine
