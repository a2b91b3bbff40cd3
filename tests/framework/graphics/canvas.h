/*
 * Gives the graphics tests a picture filled with one ground colour, together with the Graphics
 * that draws into it. A test draws through g and reads the outcome back from image. Grey and Plain
 * supply matching colours and pictures of a single colour.
 */
#pragma once

#include <memory>

#include "framework/graphics/graphics.h"
#include "framework/graphics/image.h"

namespace heron {

// A small picture to draw into, and short ways to read it.
struct Canvas {
    Canvas(int width, int height, Argb ground, int format = engine::Texture::FormatAlpha)
        : image(Image::CreateBlank(width, height, format)), g(*image->GetGraphics()) {
        image->Fill(ground);
    }
    Argb At(int x, int y) const { return image->GetPixel(x, y); }
    int Red(int x, int y) const { return ToColor8(At(x, y)).r; }

    // The rectangle that differs from the ground of the left top corner's colour.
    IntRect Painted(Argb ground) const {
        int left = image->GetWidth(), top = image->GetHeight(), right = 0, bottom = 0;
        for (int y = 0; y < image->GetHeight(); ++y) {
            for (int x = 0; x < image->GetWidth(); ++x) {
                if (At(x, y) != ground) {
                    left = std::min(left, x);
                    top = std::min(top, y);
                    right = std::max(right, x + 1);
                    bottom = std::max(bottom, y + 1);
                }
            }
        }
        // A hit at x sets right to at least x + 1, so 0 means that no pixel differed. One pixel at
        // (2, 3) gives {2, 3, 1, 1}.
        return right == 0 ? IntRect() : IntRect{left, top, right - left, bottom - top};
    }

    // Must stand before g: members are initialised in the order of their declaration, and g comes
    // from this picture.
    std::shared_ptr<Image> image;
    Graphics& g;
};

constexpr Argb Grey(int level) {
    return GetColorOfRGB(level, level, level);
}

inline std::shared_ptr<Image> Plain(int width, int height, Argb color) {
    auto image = Image::CreateBlank(width, height, engine::Texture::FormatAlpha);
    image->Fill(color);
    return image;
}

}  // namespace heron
