/*
 * Keeps a rectangle that limits drawing, a second one for pictures and a stencil flag, with a
 * stack of saved values for each. A rectangle in canvas units goes through the base class's
 * transform before it becomes the clip, and ClipRect then cuts it with the clip that held before.
 * ResetClips starts afresh with a new canvas, and PopPlaceTo takes the stacks back to depths that
 * GetPlaceDepths reported earlier.
 */
#include "framework/graphics/clip_state.h"

#include <algorithm>
#include <limits>
#include <utility>

namespace heron {

void ClipState::SetClip(float x, float y, float w, float h) {
    clip = {x, y, w, h};
}

void ClipState::PopClip() {
    // With nothing saved the clip stays as it is, so a surplus pop has no effect.
    if (const auto saved = savedClips.Pop()) {
        clip = *saved;
    }
}

void ClipState::SetClipRect(float x, float y, float w, float h) {
    const Fold fold(*this, x, y);
    clip = TransformRect(x, y, w, h);
}

void ClipState::PushClipRect(float x, float y, float w, float h) {
    PushClip();
    SetClipRect(x, y, w, h);
}

void ClipState::ClipRect(bool push, float x, float y, float w, float h) {
    // This must be a copy, because SetClipRect overwrites the clip before the two are cut with
    // each other.
    const FloatRect old = clip;
    if (push) {
        PushClip();
    }
    SetClipRect(x, y, w, h);
    const float left = std::max(clip.x, old.x);
    const float top = std::max(clip.y, old.y);
    const float right = std::min(clip.Right(), old.Right());
    const float bottom = std::min(clip.Bottom(), old.Bottom());
    // Rectangles that do not meet give an empty clip, not a negative size: 0 to 10 cut with 20 to
    // 30 has left 20 and right 10, so the width is 0.
    SetClip(left, top, std::max(0.0f, right - left), std::max(0.0f, bottom - top));
}

void ClipState::ClearImageClip() {
    constexpr float Free = std::numeric_limits<float>::quiet_NaN();
    imageClip = {Free, Free, Free, Free};
}

void ClipState::PushImageClip(float x, float y, float w, float h) {
    PushImageClip();
    SetImageClip(x, y, w, h);
}

void ClipState::PopImageClip() {
    if (const auto saved = savedImageClips.Pop()) {
        imageClip = *saved;
    }
}

void ClipState::PushStencilClip(bool on) {
    savedStencilClips.Push(std::exchange(stencilClip, on));
}

void ClipState::PopStencilClip() {
    stencilClip = savedStencilClips.Pop().value_or(stencilClip);
}

void ClipState::ResetClips(const FloatRect& canvas) {
    // ResetClip below copies this value, so it has to be set first.
    whole = canvas;
    savedClips.Clear();
    savedImageClips.Clear();
    savedStencilClips.Clear();
    stencilClip = false;
    ClearImageClip();
    ResetClip();
}

std::optional<IntRect> ClipState::GetClipPixels() const {
    if (clip == whole) {
        return std::nullopt;
    }
    // The small addition keeps an edge such as 9.995, which rounding left just short of 10, from
    // falling to 9. Sizes are differences of cut edges, so rectangles that share an edge also
    // share it in pixels.
    const auto edge = [](float value) { return Truncate(value + 0.01f); };
    const int left = edge(clip.x);
    const int top = edge(clip.y);
    return IntRect{left, top, edge(clip.Right()) - left, edge(clip.Bottom()) - top};
}

ClipState::PlaceDepths ClipState::GetPlaceDepths() const {
    return {GetTransformDepth(), GetOriginDepth(), savedClips.Depth(), savedImageClips.Depth(),
            savedStencilClips.Depth()};
}

void ClipState::PopPlaceTo(const PlaceDepths& depths) {
    // Each stack is popped down to its recorded depth; one that is already shallower is left
    // alone.
    while (GetTransformDepth() > depths.transforms) {
        PopTransform();
    }
    while (GetOriginDepth() > depths.origins) {
        PopOrigin();
    }
    while (savedClips.Depth() > depths.clips) {
        PopClip();
    }
    while (savedImageClips.Depth() > depths.imageClips) {
        PopImageClip();
    }
    while (savedStencilClips.Depth() > depths.stencilClips) {
        PopStencilClip();
    }
}

}  // namespace heron
