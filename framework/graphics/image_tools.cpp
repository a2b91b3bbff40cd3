/*
 * Makes cropped copies of pictures and changes pictures in place. The changes follow one pattern:
 * load the picture, give up if it has no pixels, collect the new colours in a vector, then write
 * them back. The vector must be complete before Replace puts a new texture in, because the colours
 * are read from the old one. Crop, CopyPixels and FindOpaqueBounds take the picture as const and
 * do not load it, so a caller has to do that first.
 */
#include "framework/graphics/image_tools.h"

#include <vector>

namespace heron {

namespace {

constexpr int OpaqueFormat = 3;

std::vector<Argb> AllPixels(const Image& image) {
    return image.GetPixels(0, 0, image.GetWidth(), image.GetHeight());
}

// Gives the picture other pixels, in rows from the top.
void Replace(Image& image, int width, int height, int format, const std::vector<Argb>& colors) {
    // The filter is carried over from the old texture, so the picture must have one.
    image.SetTexture(engine::Texture::Create(width, height, format, image.GetTexture()->filter));
    image.SetPixels(0, 0, width, height, colors);
}

}  // namespace

std::shared_ptr<Image> Crop(const Image& image, int x, int y, int w, int h) {
    const auto& texture = image.GetTexture();
    return Image::CreateFromPixels(w, h, image.GetPixels(x, y, w, h),
                                   texture ? texture->format : engine::Texture::FormatAlpha);
}

void CopyPixels(const Image& image, Image& target, int x, int y) {
    // The pixels are copied out first, so both arguments may be the same picture.
    target.SetPixels(x, y, image.GetWidth(), image.GetHeight(), AllPixels(image));
}

std::optional<IntRect> FindOpaqueBounds(const Image& image) {
    return FindOpaqueBounds(image, {0, 0, image.GetWidth(), image.GetHeight()});
}

// Rows are read without clipping, so the part must lie inside the picture. Any alpha above 0
// counts, not just solid pixels.
std::optional<IntRect> FindOpaqueBounds(const Image& image, const IntRect& part) {
    if (!image.GetTexture()) {
        return std::nullopt;
    }
    // Starts inside out, so that the first hit sets all four sides. Hits at (3, 2) and (5, 4) give
    // left 3, top 2, right 6, bottom 5, a rectangle of 3 by 3.
    int left = part.Right(), top = part.Bottom(), right = part.x, bottom = part.y;
    for (int y = part.y; y < part.Bottom(); ++y) {
        const engine::Color8* row = image.GetTexture()->Row(y);
        for (int x = part.x; x < part.Right(); ++x) {
            if (row[x].a > 0) {
                left = std::min(left, x);
                right = std::max(right, x + 1);
                top = std::min(top, y);
                bottom = y + 1;
            }
        }
    }
    // A hit moves right to at least part.x + 1, so an unchanged value means that there was none.
    return right == part.x ? std::nullopt
                           : std::optional(IntRect{left, top, right - left, bottom - top});
}

void ScaleImage(Image& image, int newWidth, int newHeight, bool smooth) {
    image.EnsureLoaded();
    if (!image.GetTexture()) {
        return;
    }
    // Smoothly, the corners stay where they are.
    const auto ratio = [&](int oldSide, int newSide) {
        return static_cast<float>(smooth ? oldSide - 1 : oldSide) / static_cast<float>(newSide);
    };
    const float ratioX = ratio(image.GetWidth(), newWidth);
    const float ratioY = ratio(image.GetHeight(), newHeight);
    std::vector<Argb> colors;
    for (int y = 0; y < newHeight; ++y) {
        for (int x = 0; x < newWidth; ++x) {
            const float oldX = static_cast<float>(x) * ratioX;
            const float oldY = static_cast<float>(y) * ratioY;
            // Without smoothing the position is cut off: from 4 to 8 pixels the ratio is 0.5, and
            // new column 5 takes old column 2.
            colors.push_back(smooth
                                 ? image.GetPixelBilinear(oldX, oldY)
                                 : image.GetPixel(static_cast<int>(oldX), static_cast<int>(oldY)));
        }
    }
    Replace(image, newWidth, newHeight, image.GetTexture()->format, colors);
}

void ResampleImage(Image& image, int newWidth, int newHeight, const IntRect& region) {
    image.EnsureLoaded();
    if (!image.GetTexture()) {
        return;
    }
    std::vector<Argb> colors;
    for (int y = 0; y < newHeight; ++y) {
        for (int x = 0; x < newWidth; ++x) {
            // Columns round down and rows round up, so the first column and the last row of the
            // region are always taken. From 5 to 2, the columns are 0 and 2 but the rows 2 and 4.
            const int oldX = region.x + x * region.width / newWidth;
            const int oldY = region.y + ((y + 1) * region.height + newHeight - 1) / newHeight - 1;
            colors.push_back(image.GetPixel(oldX, oldY));
        }
    }
    Replace(image, newWidth, newHeight, image.GetTexture()->format, colors);
}

void MakeColorTransparent(Image& image, Argb color) {
    image.EnsureLoaded();
    if (!image.GetTexture()) {
        return;
    }
    std::vector<Argb> colors = AllPixels(image);
    for (Argb& pixel : colors) {
        // Compares without alpha and clears only the alpha of a match: for the colour 0xFF00FF,
        // 0xFFFF00FF becomes 0x00FF00FF.
        pixel = ((pixel ^ color) & 0xFFFFFF) == 0 ? pixel & 0xFFFFFF : pixel;
    }
    if (image.GetTexture()->HasAlpha()) {
        image.SetPixels(0, 0, image.GetWidth(), image.GetHeight(), colors);
    } else {
        // A format without alpha could not hold the result, so the picture changes to one that
        // can.
        Replace(image, image.GetWidth(), image.GetHeight(), engine::Texture::FormatAlpha, colors);
    }
}

void RemoveAlpha(Image& image) {
    image.EnsureLoaded();
    if (image.GetTexture() && image.GetTexture()->HasAlpha()) {
        Replace(image, image.GetWidth(), image.GetHeight(), OpaqueFormat, AllPixels(image));
    }
}

}  // namespace heron
