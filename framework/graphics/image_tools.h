#pragma once

#include <memory>
#include <optional>

#include "framework/graphics/image.h"

// What makes new pictures out of old ones.
namespace heron {

// The region as a picture of its own, in the same format.
std::shared_ptr<Image> Crop(const Image& image, int x, int y, int w, int h);

// Replaces pixels of `target` from (x, y) on, alpha included. What lies outside is left out.
void CopyPixels(const Image& image, Image& target, int x, int y);

// The smallest rectangle that holds all visible pixels; nothing when there is none.
std::optional<IntRect> FindOpaqueBounds(const Image& image);
// Only in that part of the image, which lies inside it.
std::optional<IntRect> FindOpaqueBounds(const Image& image, const IntRect& part);

// Changes the number of pixels: each new one is the nearest old one, or mixed from the four around
// it.
void ScaleImage(Image& image, int newWidth, int newHeight, bool smooth);
// The same with a region of the picture and the nearest pixels.
void ResampleImage(Image& image, int newWidth, int newHeight, const IntRect& region);

// Makes the pixels of one colour invisible. A picture without alpha gets it.
void MakeColorTransparent(Image& image, Argb color);
// Makes every pixel solid; the picture loses its alpha.
void RemoveAlpha(Image& image);

}  // namespace heron
