#pragma once

#include <array>
#include <memory>
#include <optional>
#include <span>
#include <string_view>
#include <vector>

#include "framework/graphics/anchor.h"
#include "framework/graphics/clip_state.h"
#include "framework/graphics/draw_system.h"
#include "framework/graphics/draw_tasks.h"
#include "framework/graphics/grey_copies.h"
#include "framework/graphics/image.h"
#include "framework/graphics/mesh/material_cache.h"
#include "framework/graphics/mesh/shape_clipper.h"
#include "framework/graphics/paint_state.h"
#include "framework/graphics/text_style.h"
#include "platform/engine/device.h"

namespace heron {

class DrawTarget;
class MeshBatcher;

// Draws colours, shapes, pictures and texts. x runs to the right and y down, from the left top
// corner, in canvas units; TransformState says where they land.
//
// A context paints into the window's buffer or into a picture, or it collects what is drawn for an
// off-screen layer, which sorts it by depth. Texts drawn into a picture or layer wait there until
// it comes to the window, where they are painted sharp. All drawing belongs to the main thread.
class Graphics : public ClipState, public PaintState {
  public:
    enum class Road { Paint, Collect };

    // For the window. What it collects waits for DrawTarget::RenderImmediate, and its texts for
    // GetTasks().Replay.
    explicit Graphics(Road itsRoad = Road::Paint);
    explicit Graphics(Image& target,
                      Road itsRoad = Road::Paint);  // the picture outlives the context
    ~Graphics();
    Graphics(const Graphics&) = delete;
    Graphics& operator=(const Graphics&) = delete;

    // Of the target, in pixels.
    int GetWidth() const;
    int GetHeight() const;
    bool IsImmediate() const { return picture == nullptr && road == Road::Paint; }
    Image* GetPicture() const { return picture; }

    // Everything as at the start: no transforms, clips, masks or saved values, black, opaque, scale
    // 100. Flush ends the painting; until the next ResetState there are no masks.
    void ResetState();
    void Flush() { isActive = false; }

    // The frame of one painting: BeginPaint resets the state, forgets what was collected unless
    // `keep`, and makes this the current context. EndPaint prepares what was collected; the context
    // before is then the current one again.
    void BeginPaint(bool keep = false);
    void EndPaint();
    static Graphics* GetCurrent() { return current; }

    // Takes back all pushes since the last SaveStacks.
    void SaveStacks();
    void RestoreStacks();

    // A part of the target, in canvas units of the current scale, becomes the canvas.
    // CenterViewport blackens the target and takes w by h units from its middle.
    void SetViewport(float x, float y, float w, float h);
    void ResetViewport();
    void CenterViewport(float w, float h);

    // Wipe the target, or a rectangle of it in the window's background colour.
    void ClearTarget(Argb newColor = Black);
    void ClearRect(float x, float y, float w, float h);
    static inline Argb background = Black;

    // --- Shapes, in the current colour ---

    void FillRect(float x, float y, float w, float h);
    void FillRect(const IntRect& area) { FillRect(area.x, area.y, area.width, area.height); }
    // The same in a new colour, which stays the current one.
    void Fill(Argb newColor, const IntRect& area) {
        SetColor(newColor);
        FillRect(area);
    }
    void Fill(Argb newColor, float x, float y, float w, float h) {
        SetColor(newColor);
        FillRect(x, y, w, h);
    }
    void FillRectCorners(float x1, float y1, float x2, float y2) {
        FillRect(x1, y1, x2 - x1, y2 - y1);
    }
    void FillRoundRect(float x, float y, float w, float h, float radius);
    void FillTriangle(float x1, float y1, float x2, float y2, float x3, float y3);

    // Outlines one unit wide. DrawRect covers w + 1 by h + 1 units, DrawRectExact w by h.
    void DrawRect(float x, float y, float w, float h);
    void DrawRectExact(float x, float y, float w, float h) { DrawRect(x, y, w - 1, h - 1); }
    void DrawRectCorners(float x1, float y1, float x2, float y2) {
        DrawRectExact(x1, y1, x2 - x1, y2 - y1);
    }

    // A line of width 1 that is level or upright covers both end points.
    void DrawLine(float x1, float y1, float x2, float y2, float width = 1);

    // Parts of the ellipse in a rectangle. Angles are in degrees, counter-clockwise from the right.
    // DrawArcBand fills the ring between the ellipse and one that is `thickness` smaller on all
    // sides; 0 is a line as thin as the target shows it.
    void FillArc(float x, float y, float w, float h, float start, float sweep);
    void DrawArc(float x, float y, float w, float h, float start, float sweep) {
        DrawArcBand(x, y, w - 1, h - 1, start, sweep, 1);
    }
    void DrawArcBand(float x, float y, float w, float h, float start, float sweep, float thickness);

    // --- Pictures; a null picture draws nothing ---

    void DrawImage(Image* image, float x, float y);
    void DrawImageRegion(Image* image, int sx, int sy, int w, int h, float x, float y);
    void DrawImageScaled(Image* image, int sx, int sy, int sw, int sh, float x, float y, float w,
                         float h);
    // Only the sector between two angles, clockwise from the right, seen from the middle.
    void DrawImageWedge(Image* image, float x, float y, float start, float sweep);
    void DrawImageRegionWedge(Image* image, int sx, int sy, int w, int h, float x, float y,
                              float start, float sweep);

    // Triangles with corners in canvas units and, when there is a picture, points in its pixels.
    // `indices` names three corners a triangle; colours change evenly between them. Pushed
    // transforms act around the pivot, or else around the left top of all corners.
    struct Corner {
        float x = 0, y = 0;
        float u = 0, v = 0;
        std::optional<Argb> color{};  // without one a picture is as it is, all else as GetColor
    };
    void DrawTriangles(Image* image, std::span<const Corner> corners,
                       std::span<const uint32_t> indices, std::optional<FloatPoint> pivot = {});
    // A region as two triangles at the origin.
    void DrawImageRegionTriangles(Image* image, int sx, int sy, int w, int h);

    // How pictures are turned: bit 0 mirrors left and right, bit 1 top and bottom; 4 and 5 turn by
    // a quarter to the left instead.
    void SetFlipMode(int mode) { flipMode = mode; }
    int GetFlipMode() const { return flipMode; }

    // Paints everything with a shader of the caller's instead of blend and tint; null ends that.
    void SetCustomMaterial(std::shared_ptr<const Shader> shader, ShaderValues values = {});

    // --- Texts, in the current font and colour; looked up before they are drawn ---

    void DrawString(const TextStyle& style, std::string_view text, Anchor anchor, float x, float y);
    void DrawString(const TextStyle& style, int64_t value, Anchor anchor, float x, float y);
    void DrawStringColored(const TextStyle& style, std::string_view text, Anchor anchor,
                           Argb textColor, float x, float y);
    void DrawStringOutlined(TextStyle style, std::string_view text, Anchor anchor, Argb outline,
                            float x, float y);
    // Wrapped into lines of `width` units from x on. Without a vertical bit y is the middle.
    void DrawLayoutString(const TextStyle& style, std::string_view text, Anchor anchor, float x,
                          float y, float width);
    void DrawLayoutStringOutlined(TextStyle style, std::string_view text, Anchor anchor,
                                  Argb outline, float x, float y, float width);

    // The same in the usual style.
    void DrawString(std::string_view text, Anchor anchor, float x, float y) {
        DrawString(TextStyle(), text, anchor, x, y);
    }
    void DrawString(std::string_view text, float x, float y) { DrawString(text, Anchor(), x, y); }
    void DrawString(int64_t value, Anchor anchor, float x, float y) {
        DrawString(TextStyle(), value, anchor, x, y);
    }
    void DrawStringColored(std::string_view text, Anchor anchor, Argb textColor, float x, float y) {
        DrawStringColored(TextStyle(), text, anchor, textColor, x, y);
    }
    void DrawStringOutlined(std::string_view text, Anchor anchor, Argb outline, float x, float y) {
        DrawStringOutlined(TextStyle(), text, anchor, outline, x, y);
    }
    void DrawLayoutString(std::string_view text, Anchor anchor, float x, float y, float width) {
        DrawLayoutString(TextStyle(), text, anchor, x, y, width);
    }
    void DrawLayoutStringOutlined(std::string_view text, Anchor anchor, Argb outline, float x,
                                  float y, float width) {
        DrawLayoutStringOutlined(TextStyle(), text, anchor, outline, x, y, width);
    }

    int StringWidth(std::string_view text) const { return GetFont().StringWidth(text); }
    float MeasureWidth(std::string_view text) const { return GetFont().MeasureWidth(text); }

    // Draws a finished layout where the anchor says: in an area, or about its corner when the area
    // has no width or height.
    struct TextBlock {
        FloatRect area;
        Anchor anchor;
        Argb color = Black;
        Argb outline = 0;  // around all letters; the colours and edges of tags then stay away
        int letters = -1;  // how many are shown, -1 all
        bool staysBelowTop = false;  // a text that is too high for the area starts at its top
    };
    void DrawLayout(const TextLayout& layout, const TextBlock& block);
    // Paints a text that waited in a picture.
    void ReplayText(const TextTask& task, const ImagePlacement& placement);

    // --- Masks ---

    // What is drawn until EndMask is not seen but makes up the mask; what follows then shows only
    // inside it, or outside, until ClearMask. skipClip: the clip does not cut the mask.
    void BeginMask(bool skipClip);
    void EndMask();
    void SetMaskInside(bool inside);
    void ClearMask();

    // --- Depth, for contexts that collect; see DrawTarget. On the others these change nothing ---

    void SetDepth(float level);
    void AddDepth(float nearer);  // until PopDepth
    void PopDepth();
    float GetDepth() const { return depth; }
    // Levels count in whole numbers. With a scale above 1 also those between them do.
    void SetDepthScale(float scale);
    // Moves everything farther away, so that large levels come near 0.
    void SetDepthBase(int newBase) { depthBase = newBase; }
    int GetDepthBase() const { return depthBase; }

    // A context may collect into several targets; the selected one is made when it is missing.
    void SetMeshLayer(size_t index) { meshLayer = index; }
    size_t GetMeshLayer() const { return meshLayer; }
    DrawTarget& GetMesh();
    std::span<const std::unique_ptr<DrawTarget>> GetMeshes() const { return meshes; }

    // Where texts go that are not painted at once. Touch areas and balloons add their own tasks.
    DrawTasks& GetTasks() {
        return picture && road == Road::Paint ? picture->GetTasks() : collectedTasks;
    }

  private:
    struct StackDepths {
        PlaceDepths place;
        PaintDepths paint;
    };
    // Takes back all pushes of a draw on every way out of it.
    class PushGuard {
      public:
        explicit PushGuard(Graphics& graphics) : g(graphics) { g.SaveStacks(); }
        ~PushGuard() { g.RestoreStacks(); }
        PushGuard(const PushGuard&) = delete;
        PushGuard& operator=(const PushGuard&) = delete;

      private:
        Graphics& g;
    };

    struct Look {  // what chooses the passes and materials of a draw
        const engine::Texture* texture;
        Transparency transparency;
        engine::Mask mask;
        const DrawTarget* mesh;  // null: painted at once
        uint32_t meshGeneration;
        uint32_t version;
        uint8_t alpha;
        bool isWhite;
        bool operator==(const Look&) const = default;
    };
    struct PreparedPass {
        DrawPass pass;
        std::shared_ptr<MaterialEntry> material;
        MeshBatcher* batcher = nullptr;
    };
    // The passes of the last draw. The next one often looks the same.
    struct DrawCache {
        Look look{};
        std::shared_ptr<engine::Texture> texture;  // as long as it lives no other has its address
        std::array<PreparedPass, 2> passes;
        int count = 0;
    };

    bool CheckActive() const;

    // Where every draw ends: paints what was collected.
    void Paint(Image* image);
    void Wipe(const ShaderState& state, Argb newColor);
    void StartMaskStep();
    void PreparePasses(const Look& look, Image* image);
    bool BindTarget();
    std::optional<IntRect> GetShapeClip() const;  // none for a mask that ignores the clip

    void DrawImageCore(Image& image, const FloatRect& source, const FloatRect& target);
    void DrawParts(Image& image, const FloatRect& source, const FloatRect& target);
    void DrawImageQuad(Image& image, FloatRect source, const FloatRect& target);
    void ReplayTasks(Image& image, const FloatRect& source, const FloatRect& target);
    void PaintText(std::string_view text, TextLook look, FloatPoint place, bool edgeOnly);
    void PaintNativeText(std::string_view text, const TextLook& look, FloatPoint place);
    void RecordText(std::string_view text, const TextLook& look, FloatPoint place);
    Argb Blended(Argb textColor) const;

    // Collect the geometry of a draw, in canvas units.
    void StartShape();
    void AddCorner(float x, float y, Argb cornerColor, float u = 0, float v = 0);
    void AddRect(float x, float y, float w, float h);
    void AddArc(float centreX, float centreY, float radiusX, float radiusY, float start, float end);

    static inline Graphics* current = nullptr;
    static inline int refusedMasks = 0;

    Image* const picture;
    const Road road;
    Graphics* outer = nullptr;  // the current context before this one
    int flipMode = 0;
    engine::Mask mask = engine::Mask::Off;
    bool maskIgnoresClip = false;
    bool isActive = false;
    std::shared_ptr<const Shader> customShader;
    ShaderValues shaderValues;
    std::vector<StackDepths> savedStacks;
    std::vector<engine::Vertex> corners;  // of the current draw: pixels of the target, y down
    std::vector<uint32_t> triangles;
    std::vector<engine::Vertex> painted;  // the same for one pass
    DrawCache cache;
    ShapeClipper clipper;
    std::vector<std::unique_ptr<DrawTarget>> meshes;
    size_t meshLayer = 0;
    DrawTasks collectedTasks;
    float depth = 0;
    float depthScale = 1;
    int depthBase = 0;
    SavedValues<float> savedDepths;
    GreyCopies greyCopies;
};

}  // namespace heron
