#include "platform/engine/audio_clip.h"

#include <gtest/gtest.h>
#include <sys/stat.h>

#include <chrono>
#include <cstdint>
#include <filesystem>
#include <fstream>
#include <functional>
#include <string>
#include <thread>
#include <tuple>
#include <vector>

#include "platform/engine/audio_source.h"
#include "platform/engine/mixer.h"
#include "tests/support/temp_folder.h"

namespace engine {

namespace {

std::string Little(uint32_t value, int size) {
    std::string bytes;
    for (int i = 0; i < size; ++i) {
        bytes += static_cast<char>(value >> 8 * i);
    }
    return bytes;
}

std::string Wav(uint32_t coding, uint32_t channels, uint32_t rate, uint32_t bits,
                const std::string& data) {
    const std::string format = Little(coding, 2) + Little(channels, 2) + Little(rate, 4) +
                               Little(rate * channels * bits / 8, 4) +
                               Little(channels * bits / 8, 2) + Little(bits, 2);
    const std::string chunks = "WAVEfmt " + Little(16, 4) + format + "note" + Little(3, 4) + "abc" +
                               '\0' + "data" + Little(static_cast<uint32_t>(data.size()), 4) + data;
    return "RIFF" + Little(static_cast<uint32_t>(chunks.size()), 4) + chunks;
}

std::shared_ptr<const AudioClip> Decode(const std::string& wav) {
    const TempFolder folder;
    const std::string path = folder.path / "sound";
    std::ofstream(path + ".wav", std::ios::binary) << wav;
    return AudioClip::Load(path);
}

TEST(AudioClip, ReadsEightAndSixteenBits) {
    const auto wide =
        Decode(Wav(1, 2, 44100, 16, std::string("\x01\x00\xff\xff\x00\x80\xff\x7f", 8)));
    ASSERT_TRUE(wide);
    EXPECT_EQ(wide->samples, (std::vector<int16_t>{1, -1, -32768, 32767}));
    EXPECT_EQ(wide->Frames(), 2u);
    EXPECT_EQ(wide->rate, 44100);

    const auto narrow = Decode(Wav(1, 1, 8000, 8, std::string("\x00\x80\xff", 3)));
    ASSERT_TRUE(narrow);
    EXPECT_EQ(narrow->samples, (std::vector<int16_t>{-32768, 0, 32512}));
}

TEST(AudioClip, RefusesWhatIsDamagedOrUnknown) {
    const std::string good = Wav(1, 1, 22050, 16, "abcd");
    ASSERT_TRUE(Decode(good));
    for (size_t length = 0; length < good.size(); ++length) {
        EXPECT_FALSE(Decode(good.substr(0, length))) << length;
    }
    EXPECT_FALSE(Decode(Wav(3, 1, 22050, 16, "abcd")));
    EXPECT_FALSE(Decode(Wav(1, 3, 22050, 16, "abcdef")));
    EXPECT_FALSE(Decode(Wav(1, 0, 22050, 16, "abcd")));
    EXPECT_FALSE(Decode(Wav(1, 1, 0, 16, "abcd")));
    EXPECT_FALSE(Decode(Wav(1, 1, 22050, 24, "abcdef")));
    EXPECT_FALSE(Decode(Wav(1, 1, 22050, 16, "")));
    EXPECT_FALSE(AudioClip::Load("/no/such/file"));
}

// Forwards and back, from a disk that stands still for a while. What it keeps back is silent.
TEST(AudioClip, ReadsASongWhileItPlaysAndWaitsForNoDisk) {
    const auto value = [](size_t number) { return static_cast<int>(number % 30011 + 1); };
    std::string data;
    for (size_t i = 0; i < 300000; ++i) {
        data += Little(static_cast<uint32_t>(value(i)), 2);
    }
    const TempFolder folder;
    const std::string path = folder.path / "song";
    const std::string file = path + ".wav";
    std::ofstream(file, std::ios::binary) << Wav(1, 2, 22050, 16, data);
    const auto song = AudioClip::Load(path);
    ASSERT_TRUE(song);
    EXPECT_LT(song->samples.size(), 100000u);
    EXPECT_EQ(song->Frames(), 150000u);

    AudioClip::Parts parts;
    const auto isHeard = [&](size_t number) {
        for (int i = 0; i < 10000 && song->Sample(number, parts) == 0; ++i) {
            std::this_thread::sleep_for(std::chrono::milliseconds(1));
        }
        return song->Sample(number, parts) == value(number);
    };
    for (const size_t number : {0, 1, 150001, 150000, 2, 100000, 299999}) {  // nothing follows that
        EXPECT_TRUE(isHeard(number)) << number;
    }

    std::filesystem::rename(file, path);
    ASSERT_EQ(mkfifo(file.c_str(), 0600), 0);
    parts = {};  // a player for whom nothing is read yet
    ASSERT_EQ(song->Sample(250000, parts), 0);
    EXPECT_EQ(song->Sample(1, parts), value(1));
    std::ofstream(file).close();  // waits until somebody reads, who then finds nothing
    std::filesystem::rename(path, file);
    EXPECT_TRUE(isHeard(299999));
}

TEST(Mixer, AddsVoicesAtTheirOwnRatesAndVolumes) {
    const auto half = std::make_shared<AudioClip>();
    half->rate = Mixer::Rate / 2;
    half->channels = 1;
    half->samples = {1000, 2000};
    const auto loud = std::make_shared<AudioClip>();
    loud->rate = Mixer::Rate;
    loud->channels = 2;
    loud->samples = {32000, -32000};

    Voice slow{half, 0, 0.5f};
    Voice looping{loud, 0, 1, true};
    Mixer& mixer = Mixer::Get();
    {
        const auto lock = mixer.Lock();
        for (Voice* voice : {&slow, &looping}) {
            mixer.Add(voice);
            mixer.Start(*voice, 0);
        }
    }
    std::vector<int16_t> stereo(10);
    mixer.Mix(stereo);
    {
        const auto lock = mixer.Lock();
        mixer.Remove(&slow);
        looping.loop = false;  // it would fade into the next test
        mixer.Remove(&looping);
    }
    // 33000 is more than a sample can be, so all of it is turned down, and slowly up again.
    EXPECT_EQ(stereo, (std::vector<int16_t>{32500, -31500, 32750, -31250, 32767, -30781, 32767,
                                            -30781, 31788, -31788}));
    EXPECT_FALSE(slow.playing);
}

// A second without a wave, so that each jump is the mixer's.
std::shared_ptr<const AudioClip> FlatClip() {
    auto clip = std::make_shared<AudioClip>();
    clip->rate = 1000;
    clip->channels = 1;
    clip->samples.assign(1000, 10000);
    return clip;
}

// Whatever the game does to a source, the wave doesn't jump, and is where it should be after 10 ms.
TEST(Mixer, NeverClicks) {
    AudioSource source;
    source.SetClip(FlatClip());
    source.SetLoop(true);
    source.Play();
    std::vector<int16_t> stereo(2 * (Mixer::GlideFrames + 1));
    Mixer::Get().Mix(stereo);

    const std::vector<std::tuple<const char*, std::function<void()>, int>> cases = {
        {"volume", [&] { source.SetVolume(0.3f); }, 3000},
        {"off", [&] { source.SetVolume(0); }, 0},
        {"on", [&] { source.SetVolume(1); }, 10000},
        {"another place", [&] { source.SetTime(0.5f); }, 10000},
        {"pause", [] { Mixer::Get().SetPaused(true); }, 0},
        {"resume", [] { Mixer::Get().SetPaused(false); }, 10000},
        {"stop",
         [&] {
             source.SetLoop(false);
             source.Stop();
         },
         0}};
    for (const auto& [name, act, expected] : cases) {
        SCOPED_TRACE(name);
        int16_t last = stereo.back();
        act();
        Mixer::Get().Mix(stereo);
        for (const int16_t sample : stereo) {
            ASSERT_NEAR(sample, last, 10000 / Mixer::GlideFrames + 2);
            last = sample;
        }
        EXPECT_EQ(last, expected);
    }
    EXPECT_FALSE(source.IsPlaying());
}

TEST(Mixer, LetsASongFade) {
    AudioSource source;
    source.SetClip(FlatClip());
    source.SetLoop(true);
    source.SetVolume(0.4f);
    source.Play();
    source.Stop();
    EXPECT_FALSE(source.IsPlaying());
    std::vector<int16_t> stereo(Mixer::SongFadeFrames);  // half of it
    for (const int expected : {2000, 0}) {
        Mixer::Get().Mix(stereo);
        EXPECT_NEAR(stereo.back(), expected, 2);
    }
}

// Also when the music is only turned up after its start.
TEST(Mixer, LetsASongThatGoesOnSwell) {
    Mixer::Get().SetPaused(true);
    AudioSource source;
    source.SetClip(FlatClip());
    source.SetLoop(true);
    source.SetVolume(0);
    source.Play(0.5f);
    source.SetVolume(1);
    Mixer::Get().SetPaused(false);
    std::vector<int16_t> stereo(Mixer::SongFadeFrames);  // half of it
    for (const int expected : {5000, 10000}) {
        Mixer::Get().Mix(stereo);
        EXPECT_NEAR(stereo.back(), expected, 2);
    }
}

}  // namespace

}  // namespace engine
