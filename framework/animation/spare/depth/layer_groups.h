#pragma once

#include <functional>
#include <limits>
#include <optional>
#include <vector>

#include "framework/animation/animation_set.h"

// Animations whose layers lie at several distances, for contexts that sort by distance. A marker
// among the layers tells how far away those are that come after it, up to the next marker.
namespace heron {

// Layers of one distance.
struct LayerGroup {
    int firstLayer = 0;
    int layerCount = 0;
    int depth = 0;                 // what the marker says
    bool isFixed = true;           // no marker says anything: the depth is defaultDepth
    IntPoint reference;            // the marker's place, from the animation's origin
    std::vector<IntPoint> points;  // of a marker with three places; the topmost one gives the depth
    IntRect area;                  // of the layers, with the last row and column of its neighbours

    static inline int defaultDepth = 0;
};

// The groups of a frame from back to front; none when there is no such frame. Their depths are
// multiplied by `scale`. A marker that says `unsaid` stands for one that says nothing.
std::vector<LayerGroup> GetGroups(const Animation& animation, int t, int scale = 1,
                                  int unsaid = std::numeric_limits<int>::max());

// Draws each group at its own distance, z units above the place. The distance is `depth` and the
// group's together; without a depth it is the place's y. With `depthOf`, which tells the distance
// of a place, `depth` is that of the animation and a group has that of its marker. Times behind the
// last frame begin anew, as in Animation::DrawAnchored.
using DepthOf = std::function<float(float x, float y)>;
void DrawDepthSorted(Graphics& g, const Animation& animation, int t, const FloatVector& place,
                     std::optional<float> depth = {}, Anchor anchor = Anchor(0),
                     const DepthOf& depthOf = nullptr);
// One of these groups, for callers that draw something of their own between them.
void DrawGroup(Graphics& g, const Animation& animation, int t, const LayerGroup& group,
               const FloatVector& place, std::optional<float> depth = {}, Anchor anchor = Anchor(0),
               const DepthOf& depthOf = nullptr);

// --- Animation `number` of a set, with its origin at (x, y), or anchored as in DrawAnchoredAt ---

// `depth` is added to that of each group. Without a time it is the frame that the animation shows.
void DrawGroupedAt(Graphics& g, const AnimationSet& set, int number, int t, float x, float y,
                   float depth);
void DrawGroupedAnchoredAt(Graphics& g, const AnimationSet& set, int number, int t, Anchor anchor,
                           float x, float y, float depth);
void DrawGrouped(Graphics& g, const AnimationSet& set, int number, float x, float y, float depth);
void DrawGroupedAnchored(Graphics& g, const AnimationSet& set, int number, Anchor anchor, float x,
                         float y, float depth);

// One layer, whatever its group says.
void DrawLayerAtDepth(Graphics& g, const AnimationSet& set, int number, int t, int layer, float x,
                      float y, float depth);
void DrawLayerAnchoredAtDepth(Graphics& g, const AnimationSet& set, int number, int t, int layer,
                              Anchor anchor, float x, float y, float depth);

}  // namespace heron
