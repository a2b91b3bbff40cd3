#pragma once

#include <cstdint>
#include <memory>
#include <mutex>
#include <span>
#include <vector>

#include "platform/engine/audio_clip.h"

namespace engine {

class SoundDevice;

struct Voice {
    std::shared_ptr<const AudioClip> clip;
    uint64_t position = 0;  // in parts of a clip frame, of which there are Mixer::Rate
    float volume = 1;
    bool loop = false;
    bool playing = false;
};

// Adds up all voices. It is driven by the sound device's own thread, or without one by the clock,
// whenever somebody looks at a voice. Voices are touched only under its lock.
class Mixer {
  public:
    static constexpr int Rate = 44100;

    static Mixer& Get();

    // The voices, brought up to the present.
    std::unique_lock<std::mutex> Lock();
    void Add(Voice* voice);  // these two under the lock; the caller owns the voice
    void Remove(Voice* voice);

    // Opens the sound device, if that was not tried before. Call it without the lock.
    void OpenDevice();
    void CloseDevice();
    void SetPaused(bool paused);

    void Mix(std::span<int16_t> stereo);  // the device's thread

  private:
    Mixer();
    ~Mixer();
    void FollowClock();

    std::mutex mutex;
    std::vector<Voice*> voices;
    std::vector<int32_t> sums;
    std::unique_ptr<SoundDevice> device;
    bool tried = false;
    bool paused = false;

    // Silent playing: this many frames have been played since the clock stood at clockStart.
    int64_t clockStart = 0;
    uint64_t clockFrames = 0;
};

}  // namespace engine
