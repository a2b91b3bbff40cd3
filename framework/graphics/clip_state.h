#pragma once

#include <optional>

#include "framework/core/maths/geometry_values.h"
#include "framework/graphics/saved_values.h"
#include "framework/graphics/transform_state.h"

namespace heron {

// Where a context may draw. There are two clips: one rectangle of the target for everything, and
// one in canvas units that cuts pictures only.
class ClipState : public TransformState {
  public:
    // In pixels of the target. An edge lies between two pixels; fractions are cut off.
    void SetClip(float x, float y, float w, float h);
    void ResetClip() { clip = whole; }
    const FloatRect& GetClip() const { return clip; }
    // The same for what is painted later; null when the clip lets everything through.
    FloatRect GetTaskClip() const { return GetClipPixels() ? clip : FloatRect::Null(); }
    void PushClip() { savedClips.Push(clip); }
    void PopClip();

    // In canvas units: the bounds of the transformed rectangle become the clip.
    void SetClipRect(float x, float y, float w, float h);
    void PushClipRect(float x, float y, float w, float h);
    // The same, but nothing outside the clip so far is let in. With `push` PopClip undoes it.
    void ClipRect(bool push, float x, float y, float w, float h);

    // A NaN in x or w leaves the horizontal direction free, one in y or h the vertical.
    void SetImageClip(float x, float y, float w, float h) { imageClip = {x, y, w, h}; }
    void ClearImageClip();
    const FloatRect& GetImageClip() const { return imageClip; }
    void PushImageClip() { savedImageClips.Push(imageClip); }
    void PushImageClip(float x, float y, float w, float h);
    void PopImageClip();

    // Whether the clip shall hold through a stencil, where drawings are collected. Our device clips
    // by itself, so it holds there in any case.
    static constexpr bool IsStencilSupported() { return true; }
    void SetStencilClip(bool on) { stencilClip = on; }
    bool GetStencilClip() const { return stencilClip; }
    void PushStencilClip(bool on);
    void PopStencilClip();

  protected:
    ClipState() { ClearImageClip(); }

    void ResetClips(const FloatRect& canvas);

    // The clip in whole pixels, or nothing when it lets everything through.
    std::optional<IntRect> GetClipPixels() const;

    struct PlaceDepths {
        size_t transforms, origins, clips, imageClips, stencilClips;
    };
    PlaceDepths GetPlaceDepths() const;
    void PopPlaceTo(const PlaceDepths& depths);

  private:
    FloatRect whole;
    FloatRect clip;
    FloatRect imageClip;
    bool stencilClip = false;
    SavedValues<FloatRect> savedClips;
    SavedValues<FloatRect> savedImageClips;
    SavedValues<bool> savedStencilClips;
};

}  // namespace heron
