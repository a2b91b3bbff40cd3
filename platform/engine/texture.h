#pragma once

#include <cstdint>
#include <memory>
#include <span>
#include <vector>

namespace engine {

struct Color8 {
    uint8_t r, g, b, a;  // straight alpha

    bool operator==(const Color8&) const = default;
};

// A picture or a render target: 8 bits a channel, rows from the top.
// Formats 2 and 5 have alpha; 3 and 7 have none, their alpha stays 255.
// Filter 0 takes the nearest texel, 1 and 2 mix the four nearest.
class Texture {
  public:
    static constexpr int FormatAlpha = 5;
    static constexpr int FormatOpaque = 7;

    // Starts transparent, or black without alpha. Throws std::invalid_argument on a side below 1 or
    // above 8192.
    static std::shared_ptr<Texture> Create(int width, int height, int format, int filter);

    // Null when the bytes are no sound PNG picture. May run on any thread.
    static std::shared_ptr<Texture> Decode(std::span<const uint8_t> png, int format, int filter);
    std::vector<uint8_t> EncodePng() const;

    int width = 0;
    int height = 0;
    int format = FormatAlpha;
    int filter = 0;
    bool repeat = false;

    bool HasAlpha() const { return format == 2 || format == 5; }
    Color8* Row(int y) { return pixels.data() + static_cast<size_t>(y) * width; }
    const Color8* Row(int y) const { return pixels.data() + static_cast<size_t>(y) * width; }

    // What the device remembers of a texture that it paints into: the clip, in pixels with the ends
    // excluded, and one byte a pixel for the mask, or none while that is empty.
    struct TargetState {
        int left = 0;
        int top = 0;
        int right = 0x7fffffff;
        int bottom = 0x7fffffff;
        std::vector<uint8_t> mask;
    };
    TargetState target;

    // Gives the pixels back early; what still names the texture then draws nothing.
    void Destroy();
    bool IsAlive() const { return !pixels.empty(); }

  private:
    std::vector<Color8> pixels;
};

}  // namespace engine
