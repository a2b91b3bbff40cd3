#pragma once

#include <vector>

#include "framework/core/bytes/bytes.h"
#include "platform/engine/texture.h"

namespace heron {

using engine::Color8;

// A rectangle of whole pixels.
struct Box {
    int x = 0;
    int y = 0;
    int width = 0;
    int height = 0;

    bool operator==(const Box&) const = default;
};

// A small picture by value: rows from the top, straight alpha, transparent at first.
class Bitmap {
  public:
    Bitmap() = default;
    Bitmap(int width, int height);

    int Width() const { return width; }
    int Height() const { return height; }
    bool Contains(int x, int y) const { return x >= 0 && y >= 0 && x < width && y < height; }

    // A pixel outside is transparent to read, and std::out_of_range to change.
    Color8 Get(int x, int y) const;
    Color8& At(int x, int y);

    bool IsEmpty() const;  // nothing to be seen
    bool operator==(const Bitmap&) const = default;

  private:
    int width = 0;
    int height = 0;
    std::vector<Color8> pixels;
};

// Paints `color` over what is there, by its alpha; pixels outside are left out.
void Put(Bitmap& target, int x, int y, Color8 color);

// Replaces the pixels of `target` at (x, y) by those of `source`, alpha included.
void Copy(const Bitmap& source, Bitmap& target, int x, int y);

// The same, but transparent pixels leave the target alone.
void Blit(const Bitmap& source, Bitmap& target, int x, int y);

Bitmap Crop(const Bitmap& source, int x, int y, int width, int height);
Bitmap MirrorColumns(const Bitmap& source);
Bitmap Enlarge(const Bitmap& source, int factor);

// A PNG file: 8 bits a channel with alpha.
Bytes EncodePng(const Bitmap& picture);

}  // namespace heron
