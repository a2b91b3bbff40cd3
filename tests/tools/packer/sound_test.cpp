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

Frames ReadFrames(const Bytes& wave) {
    EXPECT_EQ(AsText(ByteView(wave).first(4)), "RIFF");
    EXPECT_EQ(AsText(ByteView(wave).subspan(36, 4)), "data");
    const size_t size = wave[32];  // of a frame, in bytes
    const auto sample = [&](size_t at) {
        return static_cast<int16_t>(wave[at] | (wave[at + 1] << 8)) / 32768.0;
    };
    Frames frames;
    for (size_t at = 44; at + size <= wave.size(); at += size) {
        frames.push_back({sample(at), sample(at + size - 2)});
    }
    return frames;
}

// What is heard with `left` of the left speaker, and the rest of the right one.
std::vector<double> Listen(const Frames& frames, double left) {
    std::vector<double> samples;
    for (const Frame& frame : frames) {
        samples.push_back(frame.left * left + frame.right * (1 - left));
    }
    return samples;
}

double Loudest(const Frames& frames, size_t from, size_t count) {
    double loudest = 0;
    for (size_t i = from; i < std::min(from + count, frames.size()); i++) {
        loudest = std::max(loudest, frames[i].Loudest());
    }
    return loudest;
}

double Step(const Frame& from, const Frame& to) {
    return Frame{to.left - from.left, to.right - from.right}.Loudest();
}

// The largest step of the wave from one frame to the next.
double SteepestStep(const Frames& frames, size_t from) {
    double steepest = 0;
    for (size_t i = from + 1; i < frames.size(); i++) {
        steepest = std::max(steepest, Step(frames[i - 1], frames[i]));
    }
    return steepest;
}

struct PackedSound {
    std::string name;
    bool isMusic;
    double level;
    Frames frames;
};

std::vector<PackedSound> ReadPackedSounds() {
    const TextTable table = TextTable::Read(SOURCE_DIR "/assets/sounds/sounds.tsv");
    std::vector<PackedSound> sounds;
    for (size_t row = 0; row < table.rows.size(); row++) {
        const std::string& name = table.Text(row, "Name");
        const auto wave = WholeFile::Read(BUILD_DIR "/data/sound/" + name + ".wav");
        sounds.push_back({name, table.Text(row, "Kind") == "music",
                          table.Number(row, "Level") / 100.0, ReadFrames(wave.value())});
    }
    return sounds;
}

TEST(Sounds, AreShortOrJoinAndNeverClip) {
    const std::vector<PackedSound> sounds = ReadPackedSounds();
    ASSERT_FALSE(sounds.empty());
    for (const auto& [name, isMusic, level, frames] : sounds) {
        SCOPED_TRACE(name);
        const double seconds = static_cast<double>(frames.size()) / SampleRate;
        EXPECT_NEAR(Loudest(frames, 0, frames.size()), level * (isMusic ? 0.35 : 0.5), 0.001);
        EXPECT_GT(Loudest(frames, 0, SampleRate / 50), 0.005) << "begins with silence";
        if (!isMusic) {
            EXPECT_LE(seconds, 1.5);
            EXPECT_LT(Loudest(frames, frames.size() - SampleRate / 1000, SampleRate), 0.001)
                << "ends with a click";
            continue;
        }
        EXPECT_GT(seconds, 25);
        for (size_t start = 0; start + SampleRate * 3 < frames.size(); start += SampleRate * 3) {
            EXPECT_GT(Loudest(frames, start, SampleRate * 3), 0.02) << "a hole at " << start;
        }
        if (name == "proud-song") {  // which is played once
            EXPECT_LT(Loudest(frames, frames.size() - SampleRate / 100, SampleRate), 0.003)
                << "is cut off";
        }
        // The wave enters its start as smoothly as it went in its last 10 ms.
        EXPECT_LT(Step(frames.back(), frames.front()),
                  SteepestStep(frames, frames.size() - SampleRate / 100) + 0.002)
            << "clicks when it begins anew";
    }
}

// The songs are equally loud, for each ear and from a single speaker, and no effect startles
// whoever has set the volume by the shop's song.
TEST(Sounds, FitEachOtherInLoudness) {
    std::vector<double> tone(2 * SampleRate);
    for (size_t i = 0; i < tone.size(); i++) {
        tone[i] = std::sin(2 * std::numbers::pi * 997 * static_cast<double>(i) / SampleRate);
    }
    EXPECT_NEAR(LoudnessOfSong(tone, SampleRate), -3.01, 0.1) << "the meter is out of order";

    const std::vector<PackedSound> sounds = ReadPackedSounds();
    const double shop = LoudnessOfSong(Listen(sounds.at(1).frames, 0.5), SampleRate);
    for (const auto& [name, isMusic, level, frames] : sounds) {
        for (const double left : {0.0, 0.5, 1.0}) {
            if (isMusic) {
                EXPECT_NEAR(LoudnessOfSong(Listen(frames, left), SampleRate), shop, 2) << name;
            } else {
                EXPECT_LT(LoudnessOfEffect(Listen(frames, left), SampleRate), shop + 8) << name;
            }
        }
    }
}

TEST(Synthesizer, PlaysInTuneAndInTime) {
    const Frames frames =
        PlayScore(ReadScore("tempo 60\nvoice sine 100 5 0\nr 1 a4 1"), 0.5, false);
    EXPECT_LT(Loudest(frames, 0, SampleRate - 10), 1e-6);
    int waves = 0;
    for (size_t i = SampleRate + 1; i < 2 * SampleRate; i++) {
        waves += frames[i - 1].left < 0 && frames[i].left >= 0;
    }
    EXPECT_NEAR(waves, 440, 1);
}

TEST(Synthesizer, PlacesAVoiceBetweenTheSpeakers) {
    const Frames frames =
        PlayScore(ReadScore("tempo 60\nvoice sine 100 5 0 -50\na4 1"), 0.6, false);
    const Frame& sample = frames.at(SampleRate / 2);
    EXPECT_NEAR(sample.left, 3 * sample.right, 1e-9);
    EXPECT_EQ(ReadFrames(WriteWave(frames)).size(), frames.size());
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
