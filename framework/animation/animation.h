#pragma once

#include <memory>
#include <ranges>
#include <string>

#include "framework/animation/image_list.h"
#include "framework/animation/timeline.h"
#include "framework/core/maths/geometry_values.h"
#include "framework/graphics/graphics.h"

namespace heron {

// A small moving picture: a timeline and the pictures that it names.
//
// A time is the number of a frame. With MirrorTime added to it the frame is mirrored, left and
// right exchanged about the origin; if the whole animation is mirrored already, it is then shown as
// painted. Copies are cheap and go their own way. All of it belongs to the main thread.
class Animation {
  public:
    static constexpr int MirrorTime = 10000;
    static constexpr int AllLayers = -1;

    // Throws as Timeline does.
    explicit Animation(ByteView file, std::shared_ptr<const ImageList> images = nullptr);

    int GetFrameCount() const { return timeline->GetFrameCount(); }
    int GetLayerCount() const { return timeline->GetLayerCount(); }

    const ImageList& GetImages() const { return *images; }

    // The frame at which a clock that runs on and on has arrived; the time of that frame, mirrored
    // or not.
    int FrameAt(int clock) const;
    int LoopedTime(int t) const;

    // What the layers show at a time, from back to front. A layer without anything has the kind
    // LayerState::Empty; one that does not exist throws std::out_of_range.
    LayerState GetLayerState(int t, int layer) const;
    auto GetFrameStates(int t) const {
        return std::views::iota(0, GetLayerCount()) |
               std::views::transform([this, t](int layer) { return GetLayerState(t, layer); });
    }
    bool IsFrameEmpty(int t) const;  // nothing of it is seen

    // Rectangles from the origin. The bounds hold all layers of a frame, or of all frames. A
    // frame's area is what the file says it is, else its bounds. A frame that does not exist throws
    // std::out_of_range; one that shows nothing is an empty rectangle at the origin.
    IntRect GetLayerRect(int t, int layer) const;
    IntRect GetFrameBounds(int t) const;
    IntRect GetFrameRect(int t) const;
    IntRect GetBounds() const;
    IntRect GetUnionRect() const;  // of all areas

    void SetMirror(bool leftAndRight, bool topAndBottom) { mirror = {leftAndRight, topAndBottom}; }
    bool IsMirroredH() const { return mirror.x; }
    bool IsMirroredV() const { return mirror.y; }

    // --- Drawing, with the origin at (x, y) ---

    // One layer or all, at the time as it is. std::out_of_range when a picture is missing; then
    // nothing is drawn.
    void DrawLayers(Graphics& g, int t, float x, float y, int layer = AllLayers) const;
    // Times behind the last frame begin anew.
    void DrawLooped(Graphics& g, int t, float x, float y, int layer = AllLayers) const;
    // The same, with the frame's bounds placed by the anchor. A direction for which the anchor says
    // nothing keeps the origin.
    void DrawAnchored(Graphics& g, int t, Anchor anchor, float x, float y,
                      int layer = AllLayers) const;
    // (x, y) moved so that the anchored bounds come to lie there.
    FloatPoint GetAnchorOffset(int t, Anchor anchor, float x, float y) const;

    // --- Running ---

    // Draws the frame at which the animation has arrived. It runs by itself, a frame further with
    // each frame of the game in which it is drawn so; after a pause it begins anew.
    void DrawCurrent(Graphics& g, float x, float y) { DrawLayers(g, RunningFrame(), x, y); }
    // The same for any other way to draw.
    int RunningFrame();

    // For an animation that is drawn by number: moves on by one frame, unless it runs by itself.
    void Advance();
    int GetCurrentFrame() const;
    void SetCurrentFrame(int frame) { shownFrame = nextFrame = frame; }

    std::string name;  // of its file

  private:
    Mirror MirrorAt(int t) const { return {mirror.x != (t >= MirrorTime), mirror.y}; }
    IntRect BoundsOf(int frame) const;
    IntRect AreaOf(int frame) const;
    IntRect UniteFrames(IntRect (Animation::*rectOf)(int frame) const) const;
    void Draw(Graphics& g, int t, int layer, FloatPoint offset, float x, float y) const;

    std::shared_ptr<const Timeline> timeline;
    std::shared_ptr<const ImageList> images;
    Mirror mirror;
    // An animation that runs shows `shownFrame` in the game's frame `shownIn` and `nextFrame` in
    // the one after that.
    int nextFrame = 0;
    int shownFrame = 0;
    int shownIn = -2;
};

}  // namespace heron
