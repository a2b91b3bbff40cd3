#include "platform/engine/texture.h"

#include <png.h>

#include <stdexcept>
#include <string>

namespace engine {

namespace {

constexpr int MaxSide = 8192;

// libpng's simple interface, whose state is freed on every way out.
struct PngImage {
    png_image image{};

    PngImage() { image.version = PNG_IMAGE_VERSION; }
    ~PngImage() { png_image_free(&image); }
    PngImage(const PngImage&) = delete;
    PngImage& operator=(const PngImage&) = delete;
};

// A few bytes may claim a huge picture. Packed data grow by a factor of 1032 at most, and a pixel
// takes at least one bit, so that a picture larger than this can't be whole.
bool CanHold(size_t bytes, uint64_t width, uint64_t height) {
    return width * height / 8 / 1032 <= bytes;
}

}  // namespace

std::shared_ptr<Texture> Texture::Create(int width, int height, int format, int filter) {
    if (width < 1 || height < 1 || width > MaxSide || height > MaxSide) {
        throw std::invalid_argument("A texture cannot be " + std::to_string(width) + " x " +
                                    std::to_string(height));
    }
    auto texture = std::make_shared<Texture>();
    texture->width = width;
    texture->height = height;
    texture->format = format;
    texture->filter = filter;
    const uint8_t alpha = texture->HasAlpha() ? 0 : 255;
    texture->pixels.assign(static_cast<size_t>(width) * height, Color8{0, 0, 0, alpha});
    return texture;
}

std::shared_ptr<Texture> Texture::Decode(std::span<const uint8_t> png, int format, int filter) {
    PngImage source;
    if (png.empty() || !png_image_begin_read_from_memory(&source.image, png.data(), png.size())) {
        return nullptr;
    }
    const uint32_t width = source.image.width;
    const uint32_t height = source.image.height;
    if (width < 1 || height < 1 || width > MaxSide || height > MaxSide ||
        !CanHold(png.size(), width, height)) {
        return nullptr;
    }

    const std::shared_ptr<Texture> texture =
        Create(static_cast<int>(width), static_cast<int>(height), format, filter);
    source.image.format = PNG_FORMAT_RGBA;
    source.image.flags |=
        PNG_IMAGE_FLAG_16BIT_sRGB;  // deep pictures have the same shades as others
    if (!png_image_finish_read(&source.image, nullptr, texture->pixels.data(), 0, nullptr)) {
        return nullptr;
    }
    if (!texture->HasAlpha()) {
        for (Color8& pixel : texture->pixels) {
            pixel.a = 255;
        }
    }
    return texture;
}

std::vector<uint8_t> Texture::EncodePng() const {
    if (!IsAlive()) {
        throw std::invalid_argument("A destroyed texture has no picture");
    }
    PngImage output;
    output.image.width = static_cast<uint32_t>(width);
    output.image.height = static_cast<uint32_t>(height);
    const void* data = pixels.data();
    std::vector<uint8_t> rgb;
    if (HasAlpha()) {
        output.image.format = PNG_FORMAT_RGBA;
    } else {
        output.image.format = PNG_FORMAT_RGB;
        rgb.reserve(pixels.size() * 3);
        for (const Color8& pixel : pixels) {
            rgb.insert(rgb.end(), {pixel.r, pixel.g, pixel.b});
        }
        data = rgb.data();
    }

    png_alloc_size_t size = PNG_IMAGE_PNG_SIZE_MAX(output.image);
    std::vector<uint8_t> png(size);
    if (!png_image_write_to_memory(&output.image, png.data(), &size, 0, data, 0, nullptr)) {
        throw std::runtime_error(std::string("No PNG file could be made: ") + output.image.message);
    }
    png.resize(size);
    return png;
}

void Texture::Destroy() {
    pixels = {};
    target = {};
}

}  // namespace engine
