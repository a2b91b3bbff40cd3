#include "platform/engine/audio_source.h"

#include <algorithm>
#include <utility>

#include "platform/engine/mixer.h"

namespace engine {

namespace {

uint64_t PositionAt(const AudioClip& clip, float seconds) {
    const auto frame =
        static_cast<uint64_t>(std::max(seconds, 0.0f) * static_cast<float>(clip.rate));
    return std::min(frame, clip.Frames() - 1) * Mixer::Rate;
}

}  // namespace

AudioSource::AudioSource() : voice(std::make_unique<Voice>()) {
    const auto lock = Mixer::Get().Lock();
    Mixer::Get().Add(voice.get());
}

AudioSource::~AudioSource() {
    const auto lock = Mixer::Get().Lock();
    Mixer::Get().Remove(voice.get());
}

void AudioSource::SetClip(std::shared_ptr<const AudioClip> clip) {
    const auto lock = Mixer::Get().Lock();
    Mixer::Get().Stop(*voice);
    voice->clip = std::move(clip);
}

std::shared_ptr<const AudioClip> AudioSource::Clip() const {
    return voice->clip;
}

void AudioSource::Play(float seconds) {
    Mixer::Get().OpenDevice();
    const auto lock = Mixer::Get().Lock();
    Mixer::Get().Start(*voice, voice->clip ? PositionAt(*voice->clip, seconds) : 0);
    if (voice->position > 0) {  // swells, since its part of the file may come a moment late
        voice->pace = static_cast<float>(Mixer::GlideFrames) / Mixer::SongFadeFrames;
    }
}

void AudioSource::Stop() {
    const auto lock = Mixer::Get().Lock();
    Mixer::Get().Stop(*voice);
}

bool AudioSource::IsPlaying() const {
    const auto lock = Mixer::Get().Lock();
    return voice->playing;
}

void AudioSource::SetLoop(bool loop) {
    const auto lock = Mixer::Get().Lock();
    voice->loop = loop;
}

bool AudioSource::Loop() const {
    return voice->loop;
}

void AudioSource::SetVolume(float volume) {
    const auto lock = Mixer::Get().Lock();
    voice->volume = std::clamp(volume, 0.0f, 1.0f);
}

float AudioSource::Volume() const {
    return voice->volume;
}

void AudioSource::SetPitch(float pitch) {
    const auto lock = Mixer::Get().Lock();
    voice->pitch = pitch;
}

void AudioSource::SetTime(float seconds) {
    const auto lock = Mixer::Get().Lock();
    if (voice->clip) {
        const uint64_t position = PositionAt(*voice->clip, seconds);
        if (voice->playing) {
            Mixer::Get().Start(*voice, position);
        } else {
            voice->position = position;
        }
    }
}

float AudioSource::Time() const {
    const auto lock = Mixer::Get().Lock();
    return voice->clip ? static_cast<float>(static_cast<double>(voice->position) / Mixer::Rate /
                                            voice->clip->rate)
                       : 0;
}

}  // namespace engine
