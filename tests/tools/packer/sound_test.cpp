#include <gtest/gtest.h>

#include <algorithm>
#include <cmath>
#include <numeric>

#include "framework/core/bytes/whole_file.h"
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

// Listens to every packed sound.
TEST(Sounds, AreShortOrJoinAndNeverClip) {
    const TextTable table = TextTable::Read(SOURCE_DIR "/assets/sounds/sounds.tsv");
    EXPECT_EQ(table.rows.size(), 14u);
    for (size_t row = 0; row < table.rows.size(); row++) {
        const std::string& name = table.Text(row, "Name");
        SCOPED_TRACE(name);
        const std::vector<double> samples =
            ReadSamples(WholeFile::Read(BUILD_DIR "/data/sound/" + name + ".wav").value());
        const bool isMusic = table.Text(row, "Kind") == "music";
        const double seconds = static_cast<double>(samples.size()) / SampleRate;
        EXPECT_NEAR(Loudest(samples, 0, samples.size()), isMusic ? 0.25 : 0.5, 0.001);
        EXPECT_GT(Loudest(samples, 0, SampleRate / 50), 0.005) << "begins with silence";
        if (!isMusic) {
            EXPECT_LE(seconds, 1.5);
            EXPECT_LT(std::abs(samples.back()), 0.01) << "ends with a click";
            continue;
        }
        EXPECT_GT(seconds, 25);
        for (size_t start = 0; start + SampleRate * 3 < samples.size(); start += SampleRate * 3) {
            EXPECT_GT(Loudest(samples, start, SampleRate * 3), 0.02) << "a hole at " << start;
        }
        // From the end to the start the wave goes on as smoothly as elsewhere.
        double step = 0;
        for (size_t i = 1; i < SampleRate / 10; i++) {
            step = std::max(step, std::abs(samples[i] - samples[i - 1]));
        }
        EXPECT_LE(std::abs(samples.front() - samples.back()), step);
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

    for (const char* wrong : {"tempo 60\nc4 1", "tempo 60\nvoice trumpet 1 1 1",
                              "\nvoice sine 50 1 1 \n h4 1", "\nplay b", "\nvoice sine 5"}) {
        try {
            ReadScore(wrong);
            ADD_FAILURE() << wrong;
        } catch (const std::invalid_argument& error) {
            EXPECT_EQ(std::string(error.what()).rfind("line ", 0), 0u) << error.what();
        }
    }
}

}  // namespace
}  // namespace heron
