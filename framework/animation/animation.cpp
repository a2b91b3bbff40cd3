#include "framework/animation/animation.h"

#include <algorithm>
#include <stdexcept>

#include "framework/animation/layer_painter.h"
#include "framework/graphics/frame.h"

namespace heron {

namespace {

int FrameOf(int t) {
    return t % Animation::MirrorTime;
}

IntRect Unite(const IntRect& a, const IntRect& b) {
    const int x = std::min(a.x, b.x);
    const int y = std::min(a.y, b.y);
    return {x, y, std::max(a.Right(), b.Right()) - x, std::max(a.Bottom(), b.Bottom()) - y};
}

}  // namespace

Animation::Animation(ByteView file, std::shared_ptr<const ImageList> pictures)
    : timeline(std::make_shared<Timeline>(file)), images(std::move(pictures)) {
    if (!images) {
        images = std::make_shared<ImageList>();
    }
}

int Animation::FrameAt(int clock) const {
    const int frames = GetFrameCount();
    return frames == 0 ? clock : frames < 0 ? 0 : clock % frames;
}

int Animation::LoopedTime(int t) const {
    return t - FrameOf(t) + FrameAt(FrameOf(t));
}

LayerState Animation::GetLayerState(int t, int layer) const {
    return timeline->GetState(FrameOf(t), layer, MirrorAt(t));
}

bool Animation::IsFrameEmpty(int t) const {
    return std::ranges::none_of(GetFrameStates(t), [](const LayerState& state) {
        return state.IsVisible() && (state.width != 0 || state.height != 0);
    });
}

IntRect Animation::GetLayerRect(int t, int layer) const {
    const LayerState state = GetLayerState(t, layer);
    return {state.x, state.y, state.width, state.height};
}

IntRect Animation::GetFrameBounds(int t) const {
    return MirrorRect(BoundsOf(FrameOf(t)), MirrorAt(t));
}

IntRect Animation::GetFrameRect(int t) const {
    return MirrorRect(AreaOf(FrameOf(t)), MirrorAt(t));
}

IntRect Animation::GetBounds() const {
    return UniteFrames(&Animation::BoundsOf);
}

IntRect Animation::GetUnionRect() const {
    return UniteFrames(&Animation::AreaOf);
}

IntRect Animation::BoundsOf(int frame) const {
    const int frames = GetFrameCount() < 0 ? 1 : GetFrameCount();
    if (frame < 0 || (frames > 0 && frame >= frames)) {
        throw std::out_of_range("an animation has no frame " + std::to_string(frame));
    }
    IntRect bounds = IntRect::Null();
    for (int layer = 0; layer < GetLayerCount(); ++layer) {
        const LayerState state = timeline->GetState(frame, layer);
        if (state.kind != LayerState::Empty && !state.IsDepthMarker()) {
            const IntRect rect{state.x, state.y, state.width, state.height};
            bounds = bounds.isNull ? rect : Unite(bounds, rect);
        }
    }
    return bounds.isNull ? IntRect() : bounds;
}

IntRect Animation::AreaOf(int frame) const {
    const std::vector<IntRect>& areas = timeline->GetFrameRects();
    const bool isGiven = frame >= 0 && static_cast<size_t>(frame) < areas.size();
    return isGiven ? areas[static_cast<size_t>(frame)] : BoundsOf(frame);
}

IntRect Animation::UniteFrames(IntRect (Animation::*rectOf)(int frame) const) const {
    const int frames = GetFrameCount() < 0 ? 1 : GetFrameCount();
    IntRect all = frames == 0 ? IntRect() : (this->*rectOf)(0);
    for (int frame = 1; frame < frames; ++frame) {
        all = Unite(all, (this->*rectOf)(frame));
    }
    return MirrorRect(all, mirror);
}

void Animation::DrawLayers(Graphics& g, int t, float x, float y, int layer) const {
    Draw(g, t, layer, {}, x, y);
}

void Animation::DrawLooped(Graphics& g, int t, float x, float y, int layer) const {
    DrawLayers(g, LoopedTime(t), x, y, layer);
}

void Animation::DrawAnchored(Graphics& g, int t, Anchor anchor, float x, float y, int layer) const {
    const int time = LoopedTime(t);
    Draw(g, time, layer, GetAnchorOffset(time, anchor, 0, 0), x, y);
}

FloatPoint Animation::GetAnchorOffset(int t, Anchor anchor, float x, float y) const {
    const FloatRect bounds = ToFloat(GetFrameBounds(t));
    if (anchor.Has(Anchor::Horizontal)) {
        x -= bounds.x;
    }
    if (anchor.Has(Anchor::Vertical)) {
        y -= bounds.y;
    }
    AnchorPoint(anchor, x, y, bounds.width, bounds.height);
    return {x, y};
}

void Animation::Draw(Graphics& g, int t, int layer, FloatPoint offset, float x, float y) const {
    const int first = layer == AllLayers ? 0 : layer;
    const int end = layer == AllLayers ? GetLayerCount() : layer + 1;
    for (int i = first; i < end; ++i) {
        if (const int kind = GetLayerState(t, i).kind; kind >= 0) {
            images->Get(kind);  // a missing picture is found before anything is drawn
        }
    }
    for (int i = first; i < end; ++i) {
        LayerState state = GetLayerState(t, i);
        state.x += Truncate(offset.x);
        state.y += Truncate(offset.y);
        DrawLayerState(g, state, state.kind >= 0 ? images->Find(state.kind) : nullptr, x, y);
    }
}

int Animation::RunningFrame() {
    const int now = Frame::Number();
    if (now == shownIn) {
        return shownFrame;
    }
    shownFrame = now == shownIn + 1 ? nextFrame : 0;
    shownIn = now;
    nextFrame = GetFrameCount() > 0 ? FrameAt(shownFrame + 1) : shownFrame;
    return shownFrame;
}

void Animation::Advance() {
    if (Frame::Number() > shownIn + 1) {
        nextFrame = FrameAt(nextFrame + 1);
    }
}

int Animation::GetCurrentFrame() const {
    return Frame::Number() == shownIn ? shownFrame : nextFrame;
}

}  // namespace heron
