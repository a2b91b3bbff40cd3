#include "tools/packer/sound/synthesizer.h"

#include <algorithm>
#include <cmath>

#include "framework/core/bytes/byte_writer.h"
#include "framework/core/maths/random_source.h"

namespace heron {

namespace {

constexpr double Pi = 3.14159265358979323846;
constexpr size_t Step = 32;  // samples in which the pitch stays and the volume moves evenly
constexpr double Silence = 0.0002;
constexpr double Mellow = 0.25;   // how much of its overtones a soft note loses
constexpr double Tail = 3;        // seconds that tones and echoes may need behind the last note
constexpr double FadeOut = 0.06;  // seconds at the end of what does not loop

double Frequency(double pitch) {
    return 440 * std::pow(2, (pitch - 69) / 12);
}

double Seconds(size_t samples) {
    return static_cast<double>(samples) / SampleRate;
}

size_t SamplesIn(double seconds) {
    return static_cast<size_t>(std::llround(seconds * SampleRate));
}

// From 0 to 1 without a corner.
double Smooth(double way) {
    const double part = std::clamp(way, 0.0, 1.0);
    return part * part * (3 - 2 * part);
}

double PitchAt(const Voice& voice, const Tone& tone, double time) {
    const double sway = voice.instrument->vibrato * Smooth((time - 0.2) / 0.6);
    return tone.pitch + tone.slide * std::min(1.0, time / tone.length) +
           sway * std::sin(2 * Pi * 5 * time);
}

double VolumeAt(const Voice& voice, const Tone& tone, double time, double fade) {
    const double rise = voice.attack > 0 ? Smooth(time / voice.attack) : 1;
    const double end = 1 - Smooth((time - tone.length) / voice.instrument->release);
    // A tenth is left after the decay.
    return rise * end * (voice.decay > 0 ? std::pow(0.1, fade * time / voice.decay) : 1);
}

// A wheel of radius 1 that turns with the tone. Its height is the wave.
class Wheel {
  public:
    explicit Wheel(double angle) : x(std::cos(angle)), y(std::sin(angle)) {}

    void SetFrequency(double frequency) {
        const double turn = 2 * Pi * frequency / SampleRate;
        cosine = std::cos(turn);
        sine = std::sin(turn);
    }
    double Next() {
        const double height = y;
        y = height * cosine + x * sine;
        x = x * cosine - height * sine;
        return height;
    }

  private:
    double x, y;
    double cosine = 1, sine = 0;
};

// Chance, of which the two octaves below the frequency are heard most.
class Hiss {
  public:
    explicit Hiss(double seed) : random(static_cast<int64_t>(seed * SampleRate)) {}

    void SetFrequency(double frequency) { share = std::min(1.0, 2 * Pi * frequency / SampleRate); }
    double Next() {
        wide += (random.Next() / 1073741824.0 - 1 - wide) * share;
        low += (wide - low) * share / 4;
        return wide - low;
    }

  private:
    RandomSource random;
    double share = 1;
    double wide = 0;
    double low = 0;
};

template <typename Wave>
void Add(const Voice& voice, const Tone& tone, const Overtone& overtone, Wave wave,
         Frames& frames) {
    const double share =
        voice.volume * overtone.share * std::pow(tone.strength, 1 + Mellow * (overtone.ratio - 1));
    const auto volumeAt = [&](size_t i) {
        return share * VolumeAt(voice, tone, Seconds(i), overtone.fade);
    };
    // Whatever its place, both speakers together play a voice as loud as from the middle.
    const Frame place{1 - voice.side, 1 + voice.side};
    const size_t first = SamplesIn(tone.start);
    double volume = volumeAt(0);
    for (size_t i = 0; i == 0 || volume > Silence || Seconds(i) < voice.attack; i += Step) {
        wave.SetFrequency(Frequency(PitchAt(voice, tone, Seconds(i))) * overtone.ratio);
        const double next = volumeAt(i + Step);
        const double change = (next - volume) / Step;
        for (size_t j = first + i; j < std::min(first + i + Step, frames.size()); j++) {
            frames[j] += place * (wave.Next() * volume);
            volume += change;
        }
        volume = next;
    }
}

void Add(const Voice& voice, const Tone& tone, Frames& frames) {
    const double highest = Frequency(tone.pitch + std::max(0.0, tone.slide));
    for (const Overtone& overtone : voice.instrument->overtones) {
        if (overtone.hisses) {
            Add(voice, tone, overtone, Hiss(tone.start), frames);
        } else if (highest * overtone.ratio < SampleRate * 0.45) {
            // What the file cannot hold would sound as another tone. Waves that all began at one
            // angle would pile up.
            const double angle = 1000 * tone.start + tone.pitch * overtone.ratio;
            Add(voice, tone, overtone, Wheel(angle), frames);
        }
    }
}

}  // namespace

Frames PlayScore(const Score& score, double peak, bool loops) {
    const size_t length = SamplesIn(score.length);
    Frames frames(length + SamplesIn(Tail));
    for (const Voice& voice : score.voices) {
        for (const Tone& tone : voice.tones) {
            Add(voice, tone, frames);
        }
    }
    AddEcho(frames, SamplesIn(score.echoDelay), score.echoVolume);
    if (loops) {
        for (size_t i = length; i < frames.size(); i++) {
            frames[i % length] += frames[i];
        }
        frames.resize(length);
    } else {
        frames.resize(length + SamplesIn(FadeOut + 3 * score.echoDelay));
    }
    AddRoom(frames, score.room, score.width, loops);
    Master(frames, peak, loops);
    for (size_t i = 0; !loops && i < SamplesIn(FadeOut); i++) {
        Frame& frame = frames[frames.size() - 1 - i];
        frame = frame * Smooth(Seconds(i) / FadeOut);
    }
    return frames;
}

Bytes WriteWave(const Frames& frames) {
    const bool isWide =
        std::ranges::any_of(frames, [](const Frame& frame) { return frame.left != frame.right; });
    const uint32_t channels = isWide ? 2 : 1;
    ByteWriter file;
    const auto text = [&](std::string_view letters) { file.Write(AsBytes(letters)); };
    const auto number = [&](uint32_t value, int size) {  // lowest byte first
        for (int i = 0; i < size; i++) {
            file.Write(static_cast<int>(value >> (8 * i) & 0xff));
        }
    };
    const auto sample = [&](double value) {
        const long whole = std::lround(std::clamp(value, -1.0, 1.0) * 32767);
        number(static_cast<uint32_t>(whole), 2);
    };
    const auto size = static_cast<uint32_t>(frames.size()) * channels * 2;
    text("RIFF");
    number(36 + size, 4);
    text("WAVEfmt ");
    number(16, 4);
    number(1, 2);  // plain samples
    number(channels, 2);
    number(SampleRate, 4);
    number(SampleRate * channels * 2, 4);
    number(channels * 2, 2);
    number(16, 2);
    text("data");
    number(size, 4);
    for (const Frame& frame : frames) {
        sample(frame.left);
        if (isWide) {
            sample(frame.right);
        }
    }
    return std::move(file).ToArray();
}

}  // namespace heron
