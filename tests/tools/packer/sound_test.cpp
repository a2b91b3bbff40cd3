#include <gtest/gtest.h>

#include <algorithm>
#include <cmath>
#include <numbers>

#include "framework/core/bytes/whole_file.h"
#include "tests/folders.h"
#include "tests/tools/packer/loudness.h"
#include "tools/packer/sound/synthesizer.h"
#include "tools/packer/text_table.h"

namespace heron {
namespace {

std::vector<double> ReadSamples(const Bytes& wave) {
    EXPECT_EQ(AsText(ByteView(wave).first(4)), "RIFF");
    EXPECT_EQ(AsText(ByteView(wave).subspan(36, 4)), "data");
    std::vector<double> samples;
    for (size_t i = 44; i + 1 < wave.size(); i += 2) {
        samples.push_back(static_cast<int16_t>(wave[i] | (wave[i + 1] << 8)) / 32768.0);
    }
    return samples;
}

double Loudest(const std::vector<double>& samples, size_t from, size_t count) {
    double loudest = 0;
    for (size_t i = from; i < std::min(from + count, samples.size()); i++) {
        loudest = std::max(loudest, std::abs(samples[i]));
    }
    return loudest;
}

// The largest step of the wave from one sample to the next.
double SteepestStep(const std::vector<double>& samples, size_t from) {
    double steepest = 0;
    for (size_t i = from + 1; i < samples.size(); i++) {
        steepest = std::max(steepest, std::abs(samples[i] - samples[i - 1]));
    }
    return steepest;
}

struct PackedSound {
    std::string name;
    bool isMusic;
    double level;
    std::vector<double> samples;
};

std::vector<PackedSound> ReadPackedSounds() {
    const TextTable table = TextTable::Read(SOURCE_DIR "/assets/sounds/sounds.tsv");
    std::vector<PackedSound> sounds;
    for (size_t row = 0; row < table.rows.size(); row++) {
        const std::string& name = table.Text(row, "Name");
        const auto wave = WholeFile::Read(BUILD_DIR "/data/sound/" + name + ".wav");
        sounds.push_back({name, table.Text(row, "Kind") == "music",
                          table.Number(row, "Level") / 100.0, ReadSamples(wave.value())});
    }
    return sounds;
}

TEST(Sounds, AreShortOrJoinAndNeverClip) {
    const std::vector<PackedSound> sounds = ReadPackedSounds();
    ASSERT_FALSE(sounds.empty());
    for (const auto& [name, isMusic, level, samples] : sounds) {
        SCOPED_TRACE(name);
        const double seconds = static_cast<double>(samples.size()) / SampleRate;
        EXPECT_NEAR(Loudest(samples, 0, samples.size()), level * (isMusic ? 0.35 : 0.5), 0.001);
        EXPECT_GT(Loudest(samples, 0, SampleRate / 50), 0.005) << "begins with silence";
        if (!isMusic) {
            EXPECT_LE(seconds, 1.5);
            EXPECT_LT(Loudest(samples, samples.size() - SampleRate / 1000, SampleRate), 0.001)
                << "ends with a click";
            continue;
        }
        EXPECT_GT(seconds, 25);
        for (size_t start = 0; start + SampleRate * 3 < samples.size(); start += SampleRate * 3) {
            EXPECT_GT(Loudest(samples, start, SampleRate * 3), 0.02) << "a hole at " << start;
        }
        // The wave enters its start as smoothly as it went in its last 10 ms.
        EXPECT_LT(std::abs(samples.front() - samples.back()),
                  SteepestStep(samples, samples.size() - SampleRate / 100) + 0.002)
            << "clicks when it begins anew";
    }
}

// The songs are equally loud, and no effect startles whoever has set the volume by the shop's song.
TEST(Sounds, FitEachOtherInLoudness) {
    std::vector<double> tone(2 * SampleRate);
    for (size_t i = 0; i < tone.size(); i++) {
        tone[i] = std::sin(2 * std::numbers::pi * 997 * static_cast<double>(i) / SampleRate);
    }
    EXPECT_NEAR(LoudnessOfSong(tone, SampleRate), -3.01, 0.1) << "the meter is out of order";

    const std::vector<PackedSound> sounds = ReadPackedSounds();
    const double shop = LoudnessOfSong(sounds.at(1).samples, SampleRate);
    for (const auto& [name, isMusic, level, samples] : sounds) {
        if (isMusic) {
            EXPECT_NEAR(LoudnessOfSong(samples, SampleRate), shop, 2) << name;
        } else {
            EXPECT_LT(LoudnessOfEffect(samples, SampleRate), shop + 8) << name;
        }
    }
}

TEST(Synthesizer, PlaysInTuneAndInTime) {
    const auto samples = PlayScore(ReadScore("tempo 60\nvoice sine 100 5 0\nr 1 a4 1"), 0.5, false);
    EXPECT_LT(Loudest(samples, 0, SampleRate - 10), 1e-6);
    int waves = 0;
    for (size_t i = SampleRate + 1; i < 2 * SampleRate; i++) {
        waves += samples[i - 1] < 0 && samples[i] >= 0;
    }
    EXPECT_NEAR(waves, 440, 1);
}

TEST(Synthesizer, LetsTheEndOfALoopSoundOnAtItsStart) {
    const Score score = ReadScore("tempo 60\necho 300 50\nvoice wood 100 0 900\nr 1.8 c5 0.2");
    EXPECT_EQ(PlayScore(score, 0.5, true).size(), 2u * SampleRate);
    EXPECT_GT(Loudest(PlayScore(score, 0.5, true), SampleRate / 10, SampleRate / 5), 0.05);
    EXPECT_LT(Loudest(PlayScore(score, 0.5, false), 0, SampleRate), 1e-6);
}

TEST(Score, UnfoldsPhrasesAndNamesTheLineOfAMistake) {
    const Score score = ReadScore(
        "tempo 120\nphrase a\nc4+e4 1 | slide -2 g4 2\nend\n"
        "voice string 50 1 0\nplay a\nplay a 12 % an octave up\n");
    ASSERT_EQ(score.voices.at(0).tones.size(), 6u);
    EXPECT_DOUBLE_EQ(score.length, 3);
    const Tone& last = score.voices[0].tones.back();
    EXPECT_DOUBLE_EQ(last.start, 2);
    EXPECT_DOUBLE_EQ(last.pitch, 79);
    EXPECT_DOUBLE_EQ(last.slide, -2);

    for (const char* wrong :
         {"tempo 60\nc4 1", "tempo 60\nvoice trumpet 1 1 1", "\nvoice sine 50 1 1 \n h4 1",
          "\nplay b", "\nvoice sine 5", "voice sine 5 1 1\nphrase a\nplay a\nend\nplay a",
          "voice sine 5 1 1\nat 0"}) {
        try {
            ReadScore(wrong);
            ADD_FAILURE() << wrong;
        } catch (const std::invalid_argument& error) {
            EXPECT_EQ(std::string(error.what()).rfind("line ", 0), 0u) << error.what();
        }
    }
}

TEST(Score, PlaysAPhraseOnChordsAndLeansOnTheFirstBeat) {
    const Score score = ReadScore(
        "tempo 60\nphrase up\n1 1 3 1 4 2\nend\nvoice string 50 1 0\nat 3\n"
        "chords up b3+d4+g4 c4+e4\n");
    std::vector<double> pitches;
    for (const Tone& tone : score.voices.at(0).tones) {
        pitches.push_back(tone.pitch);
    }
    EXPECT_EQ(pitches, (std::vector<double>{59, 67, 71, 60, 72, 76}));
    const std::vector<Tone>& tones = score.voices[0].tones;
    EXPECT_DOUBLE_EQ(tones[0].start, 8);
    EXPECT_GT(tones[0].strength, tones[1].strength);
    EXPECT_GT(tones[0].strength, tones[2].strength);
}

}  // namespace
}  // namespace heron
