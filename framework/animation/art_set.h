#pragma once

#include "framework/animation/animation_set.h"

namespace heron {

// A set that knows its animations by name. Art is its enumeration in art_ids.h; the name of a
// picture that lies in another set does not compile.
template <class Art>
class ArtSet : public AnimationSet {
  public:
    Animation& Get(Art name) const { return GetAnimation(static_cast<int>(name)); }
    void DrawAt(Graphics& g, Art name, int t, float x, float y) const {
        AnimationSet::DrawAt(g, static_cast<int>(name), t, x, y);
    }
    void Draw(Graphics& g, Art name, float x, float y) const { Get(name).DrawCurrent(g, x, y); }
};

}  // namespace heron
