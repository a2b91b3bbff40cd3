#pragma once

#include <memory>

#include "platform/engine/audio_clip.h"

namespace engine {

struct Voice;

// Plays one clip at a time. Without a sound device, and in a headless run, it plays silently and
// ends by the clock. All sources stand still while the program is paused.
class AudioSource {
  public:
    AudioSource();
    ~AudioSource();
    AudioSource(const AudioSource&) = delete;
    AudioSource& operator=(const AudioSource&) = delete;

    void SetClip(std::shared_ptr<const AudioClip> clip);  // stops; null for none
    std::shared_ptr<const AudioClip> Clip() const;

    void Play(float seconds = 0);  // from that place; without a clip nothing happens
    void Stop();
    bool IsPlaying() const;

    void SetLoop(bool loop);
    bool Loop() const;
    void SetVolume(float volume);  // 0 to 1
    float Volume() const;
    void SetPitch(float pitch);   // 1 as recorded; 2 is an octave higher, and over in half the time
    void SetTime(float seconds);  // place in the clip
    float Time() const;

  private:
    std::unique_ptr<Voice> voice;
};

}  // namespace engine
