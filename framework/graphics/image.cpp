/*
 * Keeps a picture's pixels in a texture that is given, decoded, loaded on first use or brought by
 * a worker. A loader marks pixels that can be read again: such pictures are listed in ImageCache
 * once loaded and may be unloaded. Changing pixels goes through EditTexture, which takes the
 * picture off that list and drops the loader. Hold exchanges the texture for the other methods,
 * destroys the old one and keeps the pixel count right.
 */
#include "framework/graphics/image.h"

#include <algorithm>
#include <atomic>
#include <cmath>
#include <stdexcept>

#include "framework/core/program/debug_log.h"
#include "framework/core/threads/dispatcher.h"
#include "framework/core/threads/worker_thread.h"
#include "framework/data/codec/binary_serializer.h"
#include "framework/graphics/frame.h"
#include "framework/graphics/graphics.h"
#include "framework/graphics/image_cache.h"
#include "framework/graphics/image_file.h"
#include "framework/graphics/image_parts.h"
#include "framework/graphics/texture_atlas.h"

namespace heron {

namespace {

constexpr int OpaqueFormat = 3;
// Both sides of a deferred picture until its real size is known from loading.
constexpr int UnloadedSide = 240;

// A static inside the function exists from the first call on, so the reader can be used even while
// other statics are being set up. Until one is set, resources read as empty.
std::function<Bytes(const std::string&)>& ResourceReader() {
    static std::function<Bytes(const std::string&)> reader = [](const std::string&) {
        return Bytes();
    };
    return reader;
}

// A picture that is cut up has a second file, "name.parts", and further pictures "name_0",
// "name_1".
std::shared_ptr<const ImageParts> FindParts(const std::string& name) {
    // Without a dot, rfind gives npos and substr keeps the whole name.
    const std::string base = name.substr(0, name.rfind('.'));
    const Bytes file = ResourceReader()(base + ".parts");
    if (file.empty()) {
        return nullptr;
    }
    try {
        return ImageParts::Read(file, [&](int index) {
            // These pictures are deferred too, so their pixels are not read yet.
            return Image::CreateFromResource(base + "_" + std::to_string(index));
        });
    } catch (const std::invalid_argument& error) {
        DebugLog::WriteNative("The picture \"" + name + "\" is drawn whole: " + error.what());
        return nullptr;
    }
}

// Atomic, so that pictures made on different threads get different numbers. The first is 1.
uint64_t NextId() {
    static std::atomic<uint64_t> last{0};
    return ++last;
}

// The part of a rectangle that lies inside a texture.
IntRect Inside(const engine::Texture& texture, int x, int y, int w, int h) {
    const int left = std::clamp(x, 0, texture.width);
    const int top = std::clamp(y, 0, texture.height);
    return {left, top, std::clamp(x + w, left, texture.width) - left,
            std::clamp(y + h, top, texture.height) - top};
}

// Alpha below 3 counts as clear and 255 as solid; StateFor draws the same lines for colours. One
// soft pixel is enough for Soft, or for Mixed if solid ones are there as well.
Transparency Classify(const engine::Texture& texture) {
    if (!texture.HasAlpha()) {
        return Transparency::Opaque;
    }
    bool hasClear = false;
    bool hasSoft = false;
    bool hasSolid = false;
    for (int y = 0; y < texture.height; ++y) {
        for (const engine::Color8& pixel : std::span(texture.Row(y), texture.width)) {
            hasClear |= pixel.a < 3;
            hasSoft |= pixel.a >= 3 && pixel.a < 255;
            hasSolid |= pixel.a == 255;
        }
    }
    if (hasSoft) {
        return hasSolid ? Transparency::Mixed : Transparency::Soft;
    }
    return hasClear ? Transparency::Cutout : Transparency::Opaque;
}

}  // namespace

std::shared_ptr<Image> Image::CreateBlank(int width, int height, int format, int filter) {
    const std::shared_ptr<Image> image(new Image);
    image->SetTexture(engine::Texture::Create(width, height, format == -1 ? OpaqueFormat : format,
                                              std::max(filter, 0)));
    return image;
}

std::shared_ptr<Image> Image::CreateFromPixels(int width, int height, std::span<const Argb> colors,
                                               int format, int filter) {
    const std::shared_ptr<Image> image = CreateBlank(width, height, format, filter);
    image->SetPixels(0, 0, width, height, colors);
    return image;
}

std::shared_ptr<Image> Image::CreateFromStream(InputStream& png, int format, int filter) {
    return CreateFromBytes(BinarySerializer::ReadToEnd(png), format, filter);
}

std::shared_ptr<Image> Image::CreateFromBytes(ByteView png, int format, int filter,
                                              const std::string& name) {
    const std::shared_ptr<Image> image(new Image);
    image->name = name;
    image->SetTexture(DecodePicture(png, name, format, filter));
    return image;
}

// Reads nothing yet; the loader first runs in EnsureLoaded, with the format and filter stored
// here.
std::shared_ptr<Image> Image::CreateDeferred(const std::string& name, Loader loader, int format,
                                             int filter) {
    const std::shared_ptr<Image> image(new Image);
    image->name = name;
    image->loader = std::move(loader);
    image->requestedFormat = format;
    image->requestedFilter = filter;
    image->width = image->height = UnloadedSide;
    return image;
}

std::shared_ptr<Image> Image::CreateFromResource(const std::string& name, int format, int filter) {
    const std::shared_ptr<Image> image = CreateDeferred(name, nullptr, format, filter);
    // Holds a plain pointer, since a shared one would make the picture own itself and never go
    // away. The loader belongs to the picture, which is therefore still there when it runs. The
    // parts are looked up again at each load.
    image->loader = [name, owner = image.get()] {
        owner->SetParts(FindParts(name));
        return ResourceReader()(name);
    };
    return image;
}

std::shared_ptr<Image> Image::LoadAsync(Loader loader, int format, int filter) {
    const std::shared_ptr<Image> image(new Image);
    // Decoding happens on the worker, and the Dispatcher passes the texture on. The weak pointer
    // lets the picture go in the meantime; the result is then dropped. The loader moves into the
    // worker, so EnsureLoaded does not load a second time.
    const auto load = [read = std::move(loader), format, filter, target = std::weak_ptr(image)] {
        auto texture = DecodePicture(read(), "", format, filter);
        const auto handOver = [target, texture = std::move(texture)] {
            if (const auto waiting = target.lock()) {
                waiting->SetTexture(texture);
            }
        };
        Dispatcher::Invoke(handOver, false);
    };
    image->worker = std::make_unique<WorkerThread>(load);
    image->worker->Start();
    return image;
}

void Image::SetResourceReader(std::function<Bytes(const std::string& name)> reader) {
    ResourceReader() = std::move(reader);
}

Image::Image() : id(NextId()) {}

Image::~Image() {
    Dispose();
}

void Image::EnsureLoaded() {
    // Set before the early return, so that using a loaded picture counts as well.
    lastUsedFrame = Frame::Number();
    if (texture || !loader) {
        return;
    }
    // Hold and not SetTexture, which would drop the loader and with it the chance to unload.
    Hold(DecodePicture(loader(), name, requestedFormat, requestedFilter));
    if (texture) {
        width = texture->width;
        height = texture->height;
        ImageCache::Get().Add(*this);
    } else {
        loader = nullptr;  // it was logged, and will not get better
    }
}

// Pictures without a loader keep their pixels, as nothing could bring them back. Width and height
// stay, so layouts do not change while the pixels are away.
void Image::Unload() {
    if (loader && texture) {
        ImageCache::Get().Remove(*this);
        Hold(nullptr);
    }
}

// The pixels before are destroyed: materials that still name them draw nothing.
void Image::Hold(std::shared_ptr<engine::Texture> newTexture) {
    const auto pixels = [](const auto& held) {
        return held ? int64_t{held->width} * held->height : 0;
    };
    // Counts the difference: replacing 100 by 50 pixels with nothing adds -5000. The 64-bit width
    // keeps large products from overflowing.
    DebugLog::AddTexturePixels(pixels(newTexture) - pixels(texture));
    // The same texture handed in again must survive.
    if (texture && texture != newTexture) {
        texture->Destroy();
    }
    texture = std::move(newTexture);
}

void Image::Dispose() {
    LeaveAtlas();
    // Must run while the loader is still set, or Unload would skip the removal from ImageCache.
    // Pictures without a loader lose their pixels in the Hold below. A second call, as from the
    // destructor, finds nothing left to free.
    Unload();
    loader = nullptr;
    graphics = nullptr;
    Hold(nullptr);
    tasks.Clear();
    parts = nullptr;
    name.clear();
    width = height = 0;
    disposed = true;
}

// Each side falls back to the pixel size on its own when it is not set above 0.
IntPoint Image::GetDisplaySize() const {
    return {displaySize.x > 0 ? displaySize.x : width, displaySize.y > 0 ? displaySize.y : height};
}

// The Graphics is made on the first call and belongs to the picture. The result is null as long as
// there is no texture, for example after failed loading.
Graphics* Image::GetGraphics() {
    EnsureLoaded();
    if (!graphics && texture) {
        graphics = std::make_unique<Graphics>(*this);
    }
    return graphics.get();
}

// Points outside read the nearest edge pixel. This does not load: without a texture the answer is
// White.
Argb Image::GetPixel(int x, int y) const {
    if (!texture) {
        return White;
    }
    const int row = std::clamp(y, 0, texture->height - 1);
    return ToArgb(texture->Row(row)[std::clamp(x, 0, texture->width - 1)]);
}

// Mixes the four pixels around the point, first across, then down. At x 2.25, values of 100 and
// 200 give 125. GetPixel repeats the edge for neighbours outside, and adding 0.5 rounds to the
// nearest number.
Argb Image::GetPixelBilinear(float x, float y) const {
    const float left = std::floor(x);
    const float top = std::floor(y);
    const auto at = [&](int dx, int dy) {
        return ToColor8(GetPixel(static_cast<int>(left) + dx, static_cast<int>(top) + dy));
    };
    const engine::Color8 corners[] = {at(0, 0), at(1, 0), at(0, 1), at(1, 1)};
    const auto mix = [&](uint8_t engine::Color8::*channel) {
        const float upper = std::lerp(static_cast<float>(corners[0].*channel),
                                      static_cast<float>(corners[1].*channel), x - left);
        const float lower = std::lerp(static_cast<float>(corners[2].*channel),
                                      static_cast<float>(corners[3].*channel), x - left);
        return static_cast<int>(std::lerp(upper, lower, y - top) + 0.5f);
    };
    return GetColorOfARGB(mix(&engine::Color8::r), mix(&engine::Color8::g), mix(&engine::Color8::b),
                          mix(&engine::Color8::a));
}

void Image::SetPixel(int x, int y, Argb color) {
    FillRect(x, y, 1, 1, color);
}

std::vector<Argb> Image::GetPixels(int x, int y, int w, int h) const {
    std::vector<Argb> colors;
    // A negative size would turn into a huge number when cast, so it is raised to 0 first.
    colors.reserve(static_cast<size_t>(std::max(w, 0)) * static_cast<size_t>(std::max(h, 0)));
    for (int row = y; row < y + h; ++row) {
        for (int column = x; column < x + w; ++column) {
            colors.push_back(GetPixel(column, row));
        }
    }
    return colors;
}

void Image::SetPixels(int x, int y, int w, int h, std::span<const Argb> colors) {
    // Checked before EditTexture, so that a refused call leaves the picture as it was. Negative
    // sizes are caught before the cast could make them large.
    if (w < 0 || h < 0 || colors.size() < static_cast<size_t>(w) * static_cast<size_t>(h)) {
        throw std::invalid_argument("there are fewer colours than pixels to set");
    }
    engine::Texture* target = EditTexture();
    if (!target) {
        return;
    }
    const IntRect area = Inside(*target, x, y, w, h);
    for (int row = area.y; row < area.Bottom(); ++row) {
        for (int column = area.x; column < area.Right(); ++column) {
            // Counts from the rectangle asked for, not from the part inside: with x -2, column 0
            // takes the third colour of its row.
            const size_t index = static_cast<size_t>(row - y) * w + (column - x);
            engine::Color8 color = ToColor8(colors[index]);
            // A texture without alpha keeps 255 in every pixel.
            color.a = target->HasAlpha() ? color.a : uint8_t{255};
            target->Row(row)[column] = color;
        }
    }
}

void Image::Fill(Argb color) {
    FillRect(0, 0, width, height, color);
    // Recorded drawing goes as well, unlike in FillRect.
    tasks.Clear();
}

void Image::FillRect(int x, int y, int w, int h, Argb color) {
    if (engine::Texture* target = EditTexture()) {
        engine::Color8 filled = ToColor8(color);
        filled.a = target->HasAlpha() ? filled.a : uint8_t{255};
        const IntRect area = Inside(*target, x, y, w, h);
        for (int row = area.y; row < area.Bottom(); ++row) {
            std::fill_n(target->Row(row) + area.x, area.width, filled);
        }
    }
}

void Image::SetTexture(std::shared_ptr<engine::Texture> newTexture) {
    LeaveAtlas();
    // Comes before the loader is dropped, for the same reason as in Dispose. Afterwards the
    // picture has no loader and keeps the new texture for good.
    Unload();
    loader = nullptr;
    Hold(std::move(newTexture));
    width = texture ? texture->width : 0;
    height = texture ? texture->height : 0;
    transparency = Transparency::Unknown;
}

void Image::SetFilter(int filter) {
    // Stored for later loads too, since each load creates a new texture.
    requestedFilter = filter;
    if (texture) {
        texture->filter = std::max(filter, 0);
    }
}

void Image::SetRepeat(bool on) {
    EnsureLoaded();
    if (texture) {
        texture->repeat = on;
    }
}

Transparency Image::GetTransparency() {
    // The picture's own alpha decides without a look at the pixels: 0 gives Cutout, 128 gives
    // Soft.
    if (alpha < 255) {
        return alpha == 0 ? Transparency::Cutout : Transparency::Soft;
    }
    if (transparency == Transparency::Unknown && texture) {
        transparency = Classify(*texture);
    }
    // Without a texture the answer is Opaque, but this is not stored, so the pixels are still
    // examined once they are there.
    return transparency == Transparency::Unknown ? Transparency::Opaque : transparency;
}

void Image::SetAtlasPlace(AtlasPage* page, IntPoint corner) {
    atlasPage = page;
    atlasCorner = corner;
}

void Image::LeaveAtlas() {
    if (atlasPage) {
        atlasPage->Remove(*this);
    }
}

// Pixels that somebody changed can no longer be loaded again, so they stay from now on.
engine::Texture* Image::EditTexture() {
    // Tested first, so a refused change neither loads the picture nor drops its loader.
    if (GetAtlasPage()) {
        throw std::invalid_argument("a picture cannot be changed while an atlas page holds it");
    }
    EnsureLoaded();
    if (texture && loader) {
        ImageCache::Get().Remove(*this);
        loader = nullptr;
    }
    // The caller may write through the pointer, so the transparency must be found anew. The
    // pointer is null without a texture, and ends when Hold replaces the texture.
    transparency = Transparency::Unknown;
    return texture.get();
}

}  // namespace heron
