#pragma once

#include <array>
#include <cstdint>
#include <memory>
#include <span>

#include "platform/engine/font_face.h"
#include "platform/engine/texture.h"

namespace engine {

// Sixteen floats for row vectors: x' = x*m[0] + y*m[4] + z*m[8] + m[12], and so on.
struct Matrix4x4 {
    std::array<float, 16> m{1, 0, 0, 0, 0, 1, 0, 0, 0, 0, 1, 0, 0, 0, 0, 1};
};

// A corner in pixels of the target, y up; u and v run from 0 to 1, v up.
struct Vertex {
    float x, y, z, u, v;
    Color8 color;
};

enum class Blend { Over, Add, Darken, Subtract, OverSubtract };
enum class Mask { Off, Write, Inside, Outside };

// Which texels a pass draws.
enum class Pixels { All, Solid, Soft };  // Solid: alpha 255 only; Soft: the others only

// How the shapes that follow are painted. `clearDepth`, `fill` and `clearMask` replace the painting
// of a shape: any one shape does what they say, to the whole target.
struct PassState {
    Blend blend = Blend::Over;
    Mask mask = Mask::Off;
    Pixels pixels = Pixels::All;
    bool isCutout = false;  // no texel is soft: what is not solid is invisible
    bool tinted = false;
    bool clearDepth = false;
    bool fill = false;  // every pixel of the target takes the colour, without blending or clip
    bool clearMask = false;
    Texture* texture = nullptr;  // must live until the primitives are painted
    Color8 tint{0, 0, 0, 0};     // tint.a is the amount

    bool operator==(const PassState&) const = default;
};

// The software rasteriser. One object, on the main thread. It keeps one clip and one mask for each
// target, so that contexts may take turns.
//
// A pixel belongs to a shape when its centre lies inside, or on a left or top edge: neighbours
// neither overlap nor leave a gap. Everything is computed in whole numbers, from corners that are
// rounded to 1/256 pixel and texel, so that pictures are equal on every machine.
class Device {
  public:
    static Device& Get();

    Texture& Window();  // the window's buffer: captures and PNG files read it
    void ResizeWindow(int width, int height);

    // Chooses where to paint; null is the window's buffer. The target lives until the next Begin.
    void Begin(Texture* target);
    void SetClip(int left, int top, int right, int bottom);  // target pixels, y down, ends excluded
    void SetPass(const PassState& pass);

    // Colours change evenly from corner to corner. Corners that are indexed 0, 1, 2, 0, 2, 3 make
    // one quad, and upright quads of one colour are by far the fastest. Throws std::out_of_range on
    // an index without a corner.
    void Triangles(std::span<const Vertex> vertices, std::span<const uint32_t> indices,
                   const Matrix4x4& matrix);

    // One pixel wide, without texture; each two points make a line, which ends before the second.
    void Lines(std::span<const Vertex> vertices, const Matrix4x4& matrix);

    // Over the target, under its clip and the mask of the pass; rows count from the top.
    void Glyph(const GlyphBitmap& glyph, int x, int baseline, Color8 color);

    // Between BeginDepth and EndDepth shapes wait and are painted far to near, the largest z first
    // and equal ones in order of arrival. ClearDepth paints what came so far; what follows lies in
    // front of it. A change of the target or of its mask does the same.
    void BeginDepth();
    void ClearDepth();
    void EndDepth();

  private:
    Device();
    ~Device();
    struct State;
    std::unique_ptr<State> state;
};

}  // namespace engine
