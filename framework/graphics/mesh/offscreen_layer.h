#pragma once

#include <functional>
#include <memory>
#include <vector>

#include "framework/core/program/framework_config.h"
#include "framework/graphics/graphics.h"
#include "framework/graphics/mesh/draw_target.h"

namespace heron {

// A picture that is drawn anew each frame from two sources: content that stays as it is until
// somebody asks for it again, such as the ground of a map, and what moves on it. Both are sorted by
// depth together. The picture can then be drawn scaled; texts in it stay sharp.
//
// Belongs to the main thread. A layer lives as long as its owner keeps it.
class OffscreenLayer {
  public:
    struct Size {
        int width, height;
        int format = engine::Texture::FormatAlpha;
        int filter = 0;
        int samples = FrameworkConfig::antiAliasing;  // a pixel; 0 is one
    };
    // Draws what moves. False: the picture stays as it is.
    using Prepare = std::function<bool(Graphics&, OffscreenLayer&)>;
    // Draws the content.
    using Paint = std::function<void(Graphics&, OffscreenLayer&)>;

    // Both callbacks may be empty. Layers with a lower order are painted first. The scale is that
    // of the pixels to the canvas units; it is lowered when the picture would get too large.
    OffscreenLayer(Prepare prepareCallback, Paint paintCallback, std::function<Size()> sizeCallback,
                   int layerOrder = 0, int wantedScale = 1);
    ~OffscreenLayer();
    OffscreenLayer(const OffscreenLayer&) = delete;
    OffscreenLayer& operator=(const OffscreenLayer&) = delete;

    // Once a frame, before the window is drawn: every live layer.
    static void RenderAll();
    void RenderCamera();

    // Always the same object. Its sides are powers of two, so it is larger than asked for; pixel
    // (0, 0) is the layer's left top corner.
    const std::shared_ptr<Image>& GetImage() const { return image; }

    // Asks for the size again; a new one empties the picture.
    void UpdateSize();

    // The content is drawn before the first picture, and again after each of these. Refresh adds to
    // it.
    void PaintOnce();
    void Refresh(const Paint& addition);
    // The content may have further parts, from number 1 on, each drawn anew by itself.
    void PaintPart(size_t number, const Paint& part);
    // True from a change of size or content until the next Prepare has run.
    bool RepaintRequested() const { return repaintRequested; }
    // After a change of the window's size: asks every live layer.
    static void RequestRepaints();

    // Where content and moving things lie in the picture: moved by (x, y), z nearer, scaled.
    void SetTransform(float x, float y, float z, float sx, float sy);
    void SetPartTransform(size_t number, float x, float y, float z, float sx, float sy);
    void SetLayerTransform(float x, float y, float z, float sx, float sy);

    // Draws over the picture as it is, at once, and not again.
    void DrawNow(const Paint& addition);

    // What shows where nothing is drawn. Transparent at the start, and again in each new size.
    void SetClearColor(Argb color);

    // Draws once into an existing picture, sorted by depth like a layer.
    static void RenderToImage(Image& target, const Paint& paint);

  private:
    void Compose();
    engine::Matrix4x4 MovingPlace() const;
    void MoveTasks();

    const Prepare prepare;
    const Paint paint;
    const std::function<Size()> getSize;
    const int order;
    const int requestedScale;
    int scale = 1;
    std::shared_ptr<Image> image;
    std::unique_ptr<Graphics> moving;
    std::unique_ptr<Graphics> content;
    std::vector<engine::Matrix4x4> contentTransforms{1};  // of its parts; the others have the first
    engine::Matrix4x4 movingTransform;
    Argb clearColor = 0;
    bool wasPainted = false;
    bool repaintRequested = true;

    struct Part {
        DrawTarget::DrawEntry entry;
        const engine::Matrix4x4* transform;
        size_t number;
    };
    std::vector<Part> parts;  // of both sources, in the order of painting
};

}  // namespace heron
