#pragma once

#include <functional>
#include <memory>
#include <span>
#include <string>
#include <vector>

#include "framework/core/bytes/bytes.h"
#include "framework/core/maths/geometry_values.h"
#include "framework/graphics/color.h"
#include "framework/graphics/draw_tasks.h"
#include "platform/engine/texture.h"

namespace heron {

class AtlasPage;
class Graphics;
class ImageParts;
class InputStream;
class WorkerThread;

// Which opacities a picture holds.
enum class Transparency {
    Unknown = -1,
    Opaque,
    Cutout,  // each pixel is solid or invisible
    Soft,    // no pixel is solid
    Mixed
};

// A picture. It is made from a PNG file, at once or when it is first needed, or blank to be drawn
// into. Pixels are counted from the left top corner. A picture without pixels reads white and
// ignores writes; outside the edges the next pixel inside is read, and writes are ignored.
//
// One thread uses a picture at a time. Drawing, and loading on demand, belong to the main thread.
// image_tools.h has what makes new pictures out of old ones.
class Image {
  public:
    using Loader = std::function<Bytes()>;  // answers a PNG file, or no bytes when there is none

    // Formats and filters are those of engine::Texture; -1 stands for the usual one.
    // A blank picture is transparent, or black in a format without alpha (the usual one here).
    // Throws std::invalid_argument on a side below 1 or above 8192.
    static std::shared_ptr<Image> CreateBlank(int width, int height, int format = -1,
                                              int filter = -1);
    // The colours come in rows from the top. Throws std::invalid_argument when there are too few.
    static std::shared_ptr<Image> CreateFromPixels(int width, int height,
                                                   std::span<const Argb> colors,
                                                   int format = engine::Texture::FormatAlpha,
                                                   int filter = -1);
    // A damaged file, or one that is no PNG, is logged and gives a picture without pixels.
    static std::shared_ptr<Image> CreateFromBytes(ByteView png, int format = -1, int filter = -1,
                                                  const std::string& name = {});
    static std::shared_ptr<Image> CreateFromStream(InputStream& png, int format = -1,
                                                   int filter = -1);  // all that is left of it
    // Loaded when first needed; until then the size is 240 by 240.
    static std::shared_ptr<Image> CreateDeferred(const std::string& name, Loader loader,
                                                 int format = -1, int filter = -1);
    // Decoded by a worker; until the main thread has taken the pixels over there are none.
    static std::shared_ptr<Image> LoadAsync(Loader loader, int format = -1, int filter = -1);
    // The same as CreateDeferred for a shipped file. Start-up sets the reader that finds it.
    static std::shared_ptr<Image> CreateFromResource(const std::string& name, int format = -1,
                                                     int filter = -1);
    static void SetResourceReader(std::function<Bytes(const std::string& name)> reader);

    ~Image();
    Image(const Image&) = delete;
    Image& operator=(const Image&) = delete;

    void EnsureLoaded();
    void Unload();   // drops the pixels when they can be loaded again
    void Dispose();  // gives everything back; what stays is a picture of size 0 by 0
    bool IsDisposed() const { return disposed; }
    // Whether ImageCache may drop the pixels, and after how many frames without use: 0 is never, -1
    // after as many as for all others.
    void SetCacheable(bool cacheable, int frames = -1) { keepFrames = cacheable ? frames : 0; }

    int GetWidth() const { return width; }
    int GetHeight() const { return height; }
    uint64_t GetId() const { return id; }  // no other picture ever has it

    // The pixels; null while there are none. EditTexture is for changing them.
    const std::shared_ptr<engine::Texture>& GetTexture() const { return texture; }
    engine::Texture* EditTexture();

    // The size that a picture fills when it is drawn whole; 0 is one unit a pixel. Regions are
    // given in the same units.
    void SetDisplaySize(int w, int h) { displaySize = {w, h}; }
    IntPoint GetDisplaySize() const;

    // A context that draws into this picture, always the same one. Null without pixels.
    Graphics* GetGraphics();
    // What was drawn into the picture and waits until it comes to the screen.
    DrawTasks& GetTasks() { return tasks; }

    Argb GetPixel(int x, int y) const;
    Argb GetPixelBilinear(float x, float y) const;
    void SetPixel(int x, int y, Argb color);
    std::vector<Argb> GetPixels(int x, int y, int w, int h) const;
    // Throws std::invalid_argument when there are fewer colours than pixels.
    void SetPixels(int x, int y, int w, int h, std::span<const Argb> colors);
    void Fill(Argb color);
    void FillRect(int x, int y, int w, int h, Argb color);
    // Takes other pixels, and their size.
    void SetTexture(std::shared_ptr<engine::Texture> newTexture);

    void SetFilter(int filter);
    void SetRepeat(bool on);

    // Worked out from the pixels when it is not known.
    Transparency GetTransparency();
    void SetTransparency(Transparency newClass) { transparency = newClass; }

    // The pieces of a picture that is cut up; null for all others.
    const ImageParts* GetParts() const { return parts.get(); }
    void SetParts(std::shared_ptr<const ImageParts> newParts) { parts = std::move(newParts); }

    // The page from which the picture is drawn, and its corner there; null for most. AtlasPage sets
    // it, with a corner below 0 for a picture that waits for room.
    AtlasPage* GetAtlasPage() const { return atlasCorner.x < 0 ? nullptr : atlasPage; }
    IntPoint GetAtlasCorner() const { return atlasCorner; }
    void SetAtlasPlace(AtlasPage* page, IntPoint corner);
    void LeaveAtlas();

    std::string name;
    int alpha = 255;    // of the whole picture
    int drawOrder = 0;  // see PaintState::PushDrawOrder

  private:
    friend class ImageCache;
    Image();
    void Hold(std::shared_ptr<engine::Texture> newTexture);

    const uint64_t id;
    std::shared_ptr<engine::Texture> texture;
    int width = 0;
    int height = 0;
    IntPoint displaySize;
    int requestedFormat = -1;
    int requestedFilter = -1;
    Loader loader;
    bool disposed = false;
    int lastUsedFrame = 0;
    int keepFrames = -1;
    Transparency transparency = Transparency::Unknown;
    std::shared_ptr<const ImageParts> parts;
    std::unique_ptr<Graphics> graphics;
    DrawTasks tasks;
    std::unique_ptr<WorkerThread> worker;  // of LoadAsync
    AtlasPage* atlasPage = nullptr;
    IntPoint atlasCorner;
};

}  // namespace heron
