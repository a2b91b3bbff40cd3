#pragma once

#include <array>
#include <cstdint>
#include <memory>
#include <vector>

#include "framework/animation/sound.h"
#include "platform/engine/audio_source.h"

namespace heron {

// Plays sounds on a few channels, with a volume and a mute switch for music and for effects. When
// all channels are busy, a sound takes the place of a less important one: effects give way first,
// then music that plays once, then what repeats. If nothing gives way, it stays unheard.
//
// A sound that repeats follows every change of volume; one that plays once keeps the volume with
// which it began. Belongs to the main thread.
class SoundManager {
  public:
    enum class State {
        Missing = 0,  // the sound has no clip
        Playing = 2,
        Silent = 3,
    };

    static SoundManager& GetInstance();
    static void Recreate();  // everything falls silent and is as at the start
    SoundManager();
    SoundManager(const SoundManager&) = delete;
    SoundManager& operator=(const SoundManager&) = delete;

    // From the start, also when it is playing already. A muted effect is not played at all.
    void Play(const std::shared_ptr<Sound>& sound);
    void Stop(const Sound& sound);
    void StopAll();  // all that repeat
    State GetState(const Sound& sound) const;
    // Also for the sound that is playing: with -1 it goes on and on, else it ends with this round.
    void SetLoopCount(Sound& sound, int loopCount);

    // Categories as in Sound, else std::out_of_range. Volumes go from 0 to 255 and start at 127.
    void SetVolume(int category, int volume);
    int GetVolume(int category) const { return settings.at(Index(category)).volume; }
    void SetMute(int category, bool mute);
    bool GetMute(int category) const { return settings.at(Index(category)).isMuted; }
    // Silences a category without touching its volume.
    void SetCategoryEnabled(int category, bool enabled);

    // While another program plays something, our music is silent. This asks the device anew, as do
    // the start and Resume.
    bool IsOtherAudioPlaying();
    void Pause() { isPaused = true; }
    void Resume();

    // Silences the music until a second after the end of the sound. Without one the music comes
    // back at once. Update has to be called in every frame.
    void PlayJingle(std::shared_ptr<Sound> sound);
    void Update();

    // More channels, or fewer: what plays on those stops.
    void SetChannelCount(int count);
    int GetChannelCount() const { return static_cast<int>(channels.size()); }

  private:
    struct Settings {
        int volume = 127;
        bool isMuted = false;
        bool isEnabled = true;
    };
    struct Channel {
        engine::AudioSource source;
        std::shared_ptr<Sound> sound;
        int priority = 0;

        void Bind(std::shared_ptr<Sound> newSound);
    };

    static size_t Index(int category) { return static_cast<size_t>(category); }
    float NextPitch(const Sound& sound);
    Channel* Find(const Sound& sound) const;
    Channel* FindFree(int priority);
    void ApplyVolume(Channel& channel) const;
    void ApplyVolumes(int category);

    std::array<Settings, 2> settings;
    std::vector<std::unique_ptr<Channel>> channels;
    bool isPaused = false;
    bool isOtherAudioPlaying = false;
    size_t played = 0;  // sounds since the start

    std::shared_ptr<Sound> jingle;
    enum class Ducking { Off, Jingle, Rest } ducking = Ducking::Off;
    int64_t jingleEnd = 0;      // ms
    int savedMusicVolume = -1;  // -1: none
};

}  // namespace heron
