#pragma once

#include "platform/engine/shape.h"

namespace engine {

// The texels of one row or column that a shape may show: those between its own smallest and largest
// coordinate, so that no neighbour in the picture bleeds in. A repeated picture has no such ends.
class TexelRange {
  public:
    TexelRange(int from, int to, int side, bool isRepeated);  // from and to in 1/256 texel

    int Find(int64_t index) const {
        if (repeat) {
            const int64_t rest = index % size;
            return static_cast<int>(rest < 0 ? rest + size : rest);
        }
        return static_cast<int>(std::clamp<int64_t>(index, first, last));
    }

    // Whether Find changes none of `count` neighbours.
    bool Holds(int64_t index, int count) const {
        return index >= first && index + count - 1 <= last;
    }

  private:
    int first, last, size;
    bool repeat;
};

// Reads a picture at points in 1/256 texel, for one shape that shows it.
class TexelReader {
  public:
    TexelReader(const Texture& texture, const Shape& shape);

    // Without a filter a point gets the texel that holds it.
    bool IsSmooth() const { return texture.filter != 0; }
    const TexelRange& Columns() const { return columns; }
    const TexelRange& Rows() const { return rows; }

    Color8 At(int64_t u, int64_t v) const {
        return IsSmooth() ? Mix(u - 128, v - 128)
                          : texture.Row(rows.Find(v >> 8))[columns.Find(u >> 8)];
    }

  private:
    Color8 Mix(int64_t u, int64_t v) const;

    const Texture& texture;
    TexelRange columns;
    TexelRange rows;
};

}  // namespace engine
