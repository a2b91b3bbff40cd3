#pragma once

#include <memory>
#include <string>

#include "platform/engine/audio_clip.h"

namespace heron {

// A sound of the game. SoundManager plays it.
struct Sound {
    static constexpr int Music = 0;  // the categories: each has a volume of its own
    static constexpr int Effects = 1;

    // The shipped sound file of that name; its ending counts for nothing. An effect that is played
    // once.
    static std::shared_ptr<Sound> Load(const std::string& file);

    std::string name;
    std::shared_ptr<const engine::AudioClip> clip;  // null when there is nothing to be heard
    int category = Effects;
    int loopCount = 0;    // 0 plays it once, anything else again and again
    float sway = 0;       // the share by which its pitch differs from one time to the next
    bool goesOn = false;  // begins where it was stopped last
    float place = 0;      // seconds from its start, where it begins
};

}  // namespace heron
