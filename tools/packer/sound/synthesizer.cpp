#include "tools/packer/sound/synthesizer.h"

#include <algorithm>
#include <cmath>

#include "framework/core/bytes/byte_writer.h"
#include "framework/core/maths/random_source.h"

namespace heron {

namespace {

constexpr double Pi = 3.14159265358979323846;
constexpr double Release = 0.06;  // seconds in which a tone ends
constexpr double Silence = 0.001;

// One overtone of a sounding thing: its place above the tone, its share, and how much faster than
// the tone it dies away.
struct Overtone {
    double ratio;
    double share;
    double fade;
};

const std::vector<Overtone>& OvertonesOf(Timbre timbre) {
    static const std::vector<Overtone> sine = {{1, 1, 1}};
    static const std::vector<Overtone> triangle = {{1, 1, 1}, {3, 0.111, 1}, {5, 0.04, 1}};
    static const std::vector<Overtone> square = {
        {1, 1, 1}, {3, 0.30, 1}, {5, 0.16, 1}, {7, 0.08, 1}, {9, 0.04, 1}};
    static const std::vector<Overtone> wood = {{1, 1, 1}, {3.93, 0.28, 4}, {9.2, 0.08, 12}};
    static const std::vector<Overtone> string = {{1, 1, 1},    {2, 0.5, 1.5}, {3, 0.28, 2.2},
                                                 {4, 0.14, 3}, {5, 0.09, 4},  {6, 0.05, 5}};
    static const std::vector<Overtone> whistle = {{1, 1, 1}, {2, 0.12, 1}, {3, 0.05, 1}};
    static const std::vector<Overtone> squeeze = {{1, 0.8, 1},     {1.004, 0.5, 1}, {2, 0.35, 1},
                                                  {2.992, 0.2, 1}, {4, 0.1, 1},     {5, 0.05, 1}};
    static const std::vector<Overtone> bell = {
        {1, 0.8, 1}, {2.0, 0.5, 1.3}, {2.76, 0.35, 1.8}, {5.4, 0.2, 3}, {8.93, 0.08, 6}};
    switch (timbre) {
        case Timbre::Triangle:
            return triangle;
        case Timbre::Square:
            return square;
        case Timbre::Wood:
            return wood;
        case Timbre::String:
            return string;
        case Timbre::Whistle:
            return whistle;
        case Timbre::Squeeze:
            return squeeze;
        case Timbre::Bell:
            return bell;
        default:
            return sine;
    }
}

double Frequency(double pitch) {
    return 440 * std::pow(2, (pitch - 69) / 12);
}

// The volume of a tone at a time since its start, without the fall of its decay.
double Shape(const Voice& voice, const Tone& tone, double time) {
    const double rise = voice.attack > 0 ? std::min(1.0, time / voice.attack) : 1;
    const double end = time > tone.length ? std::max(0.0, 1 - (time - tone.length) / Release) : 1;
    return rise * end;
}

class Player {
  public:
    Player(size_t length, bool wrapsAround) : sum(length), loops(wrapsAround) {}

    void Play(const Voice& voice, const Tone& tone) {
        const auto first = static_cast<size_t>(std::llround(tone.start * SampleRate));
        const auto count = static_cast<size_t>((tone.length + Release) * SampleRate);
        if (voice.timbre == Timbre::Noise) {
            PlayNoise(voice, tone, first, count);
            return;
        }
        for (const Overtone& overtone : OvertonesOf(voice.timbre)) {
            const double highest = Frequency(tone.pitch + std::max(0.0, tone.slide));
            if (highest * overtone.ratio > SampleRate * 0.45) {
                continue;  // above what the file can hold it would sound as another tone
            }
            // A tenth is left after the decay.
            const double fall =
                voice.decay > 0 ? std::pow(0.1, overtone.fade / (voice.decay * SampleRate)) : 1;
            double volume = voice.volume * overtone.share;
            double turn = 0;
            for (size_t i = 0; i < count && volume > Silence / 4; i++) {
                const double time = static_cast<double>(i) / SampleRate;
                double pitch = tone.pitch;
                if (tone.slide != 0) {
                    pitch += tone.slide * std::min(1.0, time / tone.length);
                }
                if (voice.timbre == Timbre::Whistle && time > 0.2) {
                    pitch += 0.12 * std::sin(2 * Pi * 5 * time);
                }
                Add(first + i, volume * Shape(voice, tone, time) * std::sin(turn));
                turn += 2 * Pi * Frequency(pitch) * overtone.ratio / SampleRate;
                volume *= fall;
            }
        }
    }

    void Echo(double delay, double volume) {
        const auto shift = static_cast<size_t>(delay * SampleRate);
        if (shift == 0) {
            return;
        }
        const std::vector<double> dry = sum;
        for (double level = volume, step = 1; level > 0.03; level *= volume, step++) {
            const size_t distance = shift * static_cast<size_t>(step);
            for (size_t i = 0; i < dry.size(); i++) {
                Add(i + distance, dry[i] * level);
            }
        }
    }

    std::vector<double> sum;

  private:
    void Add(size_t place, double value) {
        if (loops) {
            sum[place % sum.size()] += value;
        } else if (place < sum.size()) {
            sum[place] += value;
        }
    }

    // The pitch tells how bright the noise is.
    void PlayNoise(const Voice& voice, const Tone& tone, size_t first, size_t count) {
        RandomSource random(static_cast<int64_t>(first));
        double low = 0;
        double volume = voice.volume;
        const double fall = voice.decay > 0 ? std::pow(0.1, 1 / (voice.decay * SampleRate)) : 1;
        for (size_t i = 0; i < count; i++) {
            const double time = static_cast<double>(i) / SampleRate;
            const double pitch = tone.pitch + tone.slide * std::min(1.0, time / tone.length);
            const double share = std::min(1.0, 2 * Pi * Frequency(pitch) / SampleRate);
            const double white = random.Next() / 1073741824.0 - 1;
            low += (white - low) * share;
            Add(first + i, volume * Shape(voice, tone, time) * low);
            volume *= fall;
        }
    }

    bool loops;
};

}  // namespace

std::vector<double> PlayScore(const Score& score, double peak, bool loops) {
    const double tail = loops ? 0 : Release + 3 * score.echoDelay;
    Player player(static_cast<size_t>(std::llround((score.length + tail) * SampleRate)), loops);
    for (const Voice& voice : score.voices) {
        for (const Tone& tone : voice.tones) {
            player.Play(voice, tone);
        }
    }
    player.Echo(score.echoDelay, score.echoVolume);

    double loudest = 1e-9;
    for (const double sample : player.sum) {
        loudest = std::max(loudest, std::abs(sample));
    }
    for (double& sample : player.sum) {
        sample *= peak / loudest;
    }
    return std::move(player.sum);
}

Bytes WriteWave(const std::vector<double>& samples) {
    ByteWriter file;
    const auto text = [&](std::string_view letters) { file.Write(AsBytes(letters)); };
    const auto number = [&](uint32_t value, int size) {  // lowest byte first
        for (int i = 0; i < size; i++) {
            file.Write(static_cast<int>(value >> (8 * i) & 0xff));
        }
    };
    const auto size = static_cast<uint32_t>(samples.size() * 2);
    text("RIFF");
    number(36 + size, 4);
    text("WAVEfmt ");
    number(16, 4);
    number(1, 2);  // plain samples
    number(1, 2);  // channels
    number(SampleRate, 4);
    number(SampleRate * 2, 4);
    number(2, 2);
    number(16, 2);
    text("data");
    number(size, 4);
    for (const double sample : samples) {
        const auto value = static_cast<int32_t>(std::lround(std::clamp(sample, -1.0, 1.0) * 32767));
        number(static_cast<uint32_t>(value), 2);
    }
    return std::move(file).ToArray();
}

}  // namespace heron
