#pragma once

#include <atomic>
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
    float heard = 1;  // the volume that glides to the wanted one
    float pitch = 1;  // 2 is an octave higher, and over in half the time
    float pace = 1;   // of that glide
    AudioClip::Parts parts = {};
};

// Adds up all voices. It is driven by the sound device's own thread, or without one by the clock,
// whenever somebody looks at a voice. Voices are touched only under its lock.
//
// A wave that jumps is heard as a click. So volumes glide, and what is cut off fades, both within
// GlideFrames. What goes round and round and is stopped takes SongFadeFrames. Nor does a wave lose
// its tops: where the voices together are louder than a sample can be, all of them are turned down
// for a moment.
class Mixer {
  public:
    static constexpr int Rate = 44100;
    static constexpr int GlideFrames = Rate / 100;
    static constexpr int SongFadeFrames = Rate * 6 / 10;

    static Mixer& Get();

    // The voices, brought up to the present.
    std::unique_lock<std::mutex> Lock();
    void Add(Voice* voice);  // these under the lock; the caller owns the voice
    void Remove(Voice* voice);
    void Start(Voice& voice, uint64_t position);  // plays nothing without a clip
    void Stop(Voice& voice);

    // Opens the sound device, if that was not tried before; until it plays, the clock goes on. Call
    // these without the lock.
    void OpenDevice();
    void CloseDevice();
    void SetPaused(bool paused);  // the device rests meanwhile

    void Mix(std::span<int16_t> stereo);  // the device's thread

  private:
    Mixer();
    ~Mixer();
    bool IsHeard() const;
    void CutOff(Voice& voice, float pace);
    void FollowClock();
    void StepAll(uint64_t frames);

    std::mutex mutex;
    std::vector<Voice*> voices;
    std::vector<Voice> fading;  // what was cut off
    std::unique_ptr<SoundDevice> device;
    std::atomic<int64_t> heardAt = 0;  // when the device last asked for sound
    bool paused = false;
    float level = 1;  // of the whole output; it glides to 0 in a pause
    float fit = 1;    // turns down what would not fit into a sample, and comes back slowly

    // Silent playing: this many frames have been played since the clock stood at clockStart.
    int64_t clockStart = 0;
    uint64_t clockFrames = 0;
};

}  // namespace engine
