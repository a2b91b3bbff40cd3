#pragma once

#include <functional>

#include "framework/animation/animation.h"

namespace heron {

// A frame of an animation that somebody keeps, with where it lies and two numbers of his own.
struct AnimationFrameRef {
    const Animation* animation;
    int frame = 0;
    int a = 0, b = 0;
    IntRect bounds = animation->GetFrameBounds(frame);
};

// Something in a list of things to draw: an animation at a time, or whatever the callback draws.
struct AnimationDrawItem {
    const Animation* animation = nullptr;  // outlives the item
    int time = 0;
    TintSettings tint;
    IntRect bounds;  // for the owner of the list
    std::function<void(Graphics& g, float x, float y)> callback;

    void Draw(Graphics& g, float x, float y) const;
};

}  // namespace heron
