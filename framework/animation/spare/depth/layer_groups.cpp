#include "framework/animation/spare/depth/layer_groups.h"

#include <algorithm>
#include <utility>

namespace heron {

namespace {

LayerGroup Begin(int firstLayer, int scale) {
    LayerGroup group;
    group.firstLayer = firstLayer;
    group.depth = LayerGroup::defaultDepth * scale;
    return group;
}

// What comes after a marker.
LayerGroup Begin(int firstLayer, int scale, const LayerState& marker, int unsaid) {
    LayerGroup group = Begin(firstLayer, scale);
    if (marker.kind == LayerState::Points) {
        group.points = {
            {marker.x, marker.y}, {marker.sourceX, marker.sourceY}, {marker.width, marker.height}};
        group.depth = std::ranges::min(group.points, {}, &IntPoint::y).y * scale;
        return group;
    }
    const int said = marker.height == 1 ? marker.y : marker.height;
    group.isFixed = said == unsaid;
    group.depth = group.isFixed ? group.depth : said * scale;
    group.reference = {marker.x + marker.width / 2, marker.y + marker.height - 1};
    return group;
}

void Add(LayerGroup& group, const LayerState& layer) {
    ++group.layerCount;
    if (!layer.IsVisible()) {
        return;
    }
    const IntRect old = group.layerCount == 1
                            ? IntRect{layer.x, layer.y, layer.width + 1, layer.height + 1}
                            : group.area;
    const int x = std::min(old.x, layer.x);
    const int y = std::min(old.y, layer.y);
    group.area = {x, y, std::max(old.Right(), layer.x + layer.width + 1) - x,
                  std::max(old.Bottom(), layer.y + layer.height + 1) - y};
}

}  // namespace

std::vector<LayerGroup> GetGroups(const Animation& animation, int t, int scale, int unsaid) {
    const int frames = animation.GetFrameCount() < 0 ? 1 : animation.GetFrameCount();
    if (t < 0 || (frames > 0 && t % Animation::MirrorTime >= frames)) {
        return {};
    }
    std::vector<LayerGroup> groups;
    LayerGroup next = Begin(0, scale);
    const auto close = [&] {
        if (next.layerCount > 0) {
            groups.push_back(std::move(next));
        }
    };
    for (int layer = 0; layer < animation.GetLayerCount(); ++layer) {
        const LayerState state = animation.GetLayerState(t, layer);
        if (state.IsDepthMarker()) {
            close();
            next = Begin(layer + 1, scale, state, unsaid);
        } else if (next.layerCount > 0 || state.IsVisible()) {
            Add(next, state);
        } else {
            ++next.firstLayer;
        }
    }
    close();
    return groups;
}

void DrawDepthSorted(Graphics& g, const Animation& animation, int t, const FloatVector& place,
                     std::optional<float> depth, Anchor anchor, const DepthOf& depthOf) {
    for (const LayerGroup& group : GetGroups(animation, animation.LoopedTime(t))) {
        DrawGroup(g, animation, t, group, place, depth, anchor, depthOf);
    }
}

void DrawGroup(Graphics& g, const Animation& animation, int t, const LayerGroup& group,
               const FloatVector& place, std::optional<float> depth, Anchor anchor,
               const DepthOf& depthOf) {
    const float own = depth.value_or(place.y);
    const float base = depth && depthOf ? own - depthOf(place.x, place.y) : 0;
    const FloatPoint marker = ToFloat(group.reference);
    g.SetDepth(depthOf ? base + depthOf(place.x + marker.x, place.y + marker.y)
                       : own + static_cast<float>(group.depth));
    for (int i = 0; i < group.layerCount; ++i) {
        animation.DrawAnchored(g, t, anchor, place.x, place.y - place.z, group.firstLayer + i);
    }
}

void DrawGroupedAt(Graphics& g, const AnimationSet& set, int number, int t, float x, float y,
                   float depth) {
    const Animation& animation = set.GetAnimation(number);
    DrawDepthSorted(g, animation, animation.FrameAt(t), {x, y, 0}, depth);
}

void DrawGroupedAnchoredAt(Graphics& g, const AnimationSet& set, int number, int t, Anchor anchor,
                           float x, float y, float depth) {
    const Animation& animation = set.GetAnimation(number);
    DrawDepthSorted(g, animation, animation.FrameAt(t), {x, y, 0}, depth, Anchor().Merge(anchor));
}

void DrawGrouped(Graphics& g, const AnimationSet& set, int number, float x, float y, float depth) {
    DrawGroupedAt(g, set, number, set.GetAnimation(number).GetCurrentFrame(), x, y, depth);
}

void DrawGroupedAnchored(Graphics& g, const AnimationSet& set, int number, Anchor anchor, float x,
                         float y, float depth) {
    DrawGroupedAnchoredAt(g, set, number, set.GetAnimation(number).GetCurrentFrame(), anchor, x, y,
                          depth);
}

void DrawLayerAtDepth(Graphics& g, const AnimationSet& set, int number, int t, int layer, float x,
                      float y, float depth) {
    g.SetDepth(depth);
    set.DrawLayerAt(g, number, t, layer, x, y);
}

void DrawLayerAnchoredAtDepth(Graphics& g, const AnimationSet& set, int number, int t, int layer,
                              Anchor anchor, float x, float y, float depth) {
    g.SetDepth(depth);
    set.DrawAnchoredAt(g, number, t, anchor, x, y, layer);
}

}  // namespace heron
