/*
 * Holds small pictures as plain pixels and moves them about. Get and At guard the edges, and the
 * free functions are built on them: Blit mixes through Put, Copy replaces, and Crop is a Copy with
 * a negative shift. Callers may thus place pictures partly outside a target, and those pixels are
 * dropped. EncodePng hands the pixels to an engine texture, which does the encoding.
 */
#include "tools/packer/sketch/bitmap.h"

#include <algorithm>
#include <stdexcept>

namespace heron {

Bitmap::Bitmap(int w, int h) : width(w), height(h), pixels(static_cast<size_t>(w) * h) {}

Color8 Bitmap::Get(int x, int y) const {
    return Contains(x, y) ? pixels[static_cast<size_t>(y) * width + x] : Color8{};
}

Color8& Bitmap::At(int x, int y) {
    if (!Contains(x, y)) {
        throw std::out_of_range("a pixel outside the picture");
    }
    return pixels[static_cast<size_t>(y) * width + x];
}

bool Bitmap::IsEmpty() const {
    return std::all_of(pixels.begin(), pixels.end(), [](Color8 color) { return color.a == 0; });
}

void Put(Bitmap& target, int x, int y, Color8 color) {
    if (color.a == 0 || !target.Contains(x, y)) {
        return;
    }
    Color8& pixel = target.At(x, y);
    // Nothing needs mixing here. Below, the new alpha is at least 1, so `sum` cannot be 0 when it
    // divides.
    if (color.a == 255 || pixel.a == 0) {
        pixel = color;
        return;
    }
    // What is below counts only as far as the new colour lets it through. Alpha 128 over an opaque
    // pixel gives under 127 and sum 255; 200 over 100 then becomes 150. Adding half of `sum`
    // rounds to the nearest value.
    const int under = pixel.a * (255 - color.a) / 255;
    const int sum = color.a + under;
    const auto mix = [&](int above, int below) {
        return static_cast<uint8_t>((above * color.a + below * under + sum / 2) / sum);
    };
    pixel = {mix(color.r, pixel.r), mix(color.g, pixel.g), mix(color.b, pixel.b),
             static_cast<uint8_t>(sum)};
}

void Copy(const Bitmap& source, Bitmap& target, int x, int y) {
    for (int row = 0; row < source.Height(); row++) {
        for (int column = 0; column < source.Width(); column++) {
            if (target.Contains(x + column, y + row)) {
                target.At(x + column, y + row) = source.Get(column, row);
            }
        }
    }
}

void Blit(const Bitmap& source, Bitmap& target, int x, int y) {
    for (int row = 0; row < source.Height(); row++) {
        for (int column = 0; column < source.Width(); column++) {
            Put(target, x + column, y + row, source.Get(column, row));
        }
    }
}

Bitmap Crop(const Bitmap& source, int x, int y, int width, int height) {
    Bitmap piece(width, height);
    // The shift brings (x, y) of the source to (0, 0). Where the piece reaches beyond the source
    // it stays transparent.
    Copy(source, piece, -x, -y);
    return piece;
}

Bitmap MirrorColumns(const Bitmap& source) {
    Bitmap mirrored(source.Width(), source.Height());
    for (int y = 0; y < source.Height(); y++) {
        for (int x = 0; x < source.Width(); x++) {
            mirrored.At(source.Width() - 1 - x, y) = source.Get(x, y);
        }
    }
    return mirrored;
}

Bitmap Enlarge(const Bitmap& source, int factor) {
    Bitmap large(source.Width() * factor, source.Height() * factor);
    for (int y = 0; y < large.Height(); y++) {
        for (int x = 0; x < large.Width(); x++) {
            // Whole division repeats pixels: with factor 3, columns 0 to 2 all read column 0.
            large.At(x, y) = source.Get(x / factor, y / factor);
        }
    }
    return large;
}

Bytes EncodePng(const Bitmap& picture) {
    const auto texture =
        engine::Texture::Create(picture.Width(), picture.Height(), engine::Texture::FormatAlpha, 0);
    for (int y = 0; y < picture.Height(); y++) {
        for (int x = 0; x < picture.Width(); x++) {
            texture->Row(y)[x] = picture.Get(x, y);
        }
    }
    return texture->EncodePng();
}

}  // namespace heron
