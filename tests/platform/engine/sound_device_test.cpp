#include "platform/engine/sound_device.h"

#include <gtest/gtest.h>

#include <atomic>
#include <chrono>
#include <cstdlib>
#include <thread>

namespace engine {

namespace {

using Time = std::chrono::steady_clock;
constexpr int Rate = 44100;

// Its output takes all sound at once.
class SoundDeviceTest : public testing::Test {
  protected:
    SoundDeviceTest() {
        setenv("SDL_AUDIODRIVER", "disk", 1);
        setenv("SDL_DISKAUDIOFILE", "/dev/null", 1);
        setenv("SDL_DISKAUDIODELAY", "0", 1);
    }

    template <class Condition>
    static bool Comes(Condition condition) {
        const Time::time_point start = Time::now();
        while (!condition() && Time::now() - start < std::chrono::seconds(5)) {
            std::this_thread::sleep_for(std::chrono::milliseconds(1));
        }
        return condition();
    }
    bool IsSilent() {
        const int before = frames;
        std::this_thread::sleep_for(std::chrono::milliseconds(200));
        return frames == before;
    }

    std::atomic<int> frames = 0;
    const SoundDevice::Fill count = [this](std::span<int16_t> stereo) {
        frames += static_cast<int>(stereo.size() / 2);
    };
};

TEST_F(SoundDeviceTest, AnOutputThatPlaysNothingKeepsNoProcessorBusy) {
    const Time::time_point start = Time::now();
    {
        const SoundDevice device(Rate, count);
        Comes([&] { return frames >= Rate / 4; });
    }
    const std::chrono::duration<double> heard = Time::now() - start;
    if (frames == 0) {
        GTEST_SKIP() << "this system has no such output";
    }
    EXPECT_LT(frames, 3 * Rate * heard.count());
}

TEST_F(SoundDeviceTest, AsksForNothingWhileItRests) {
    SoundDevice device(Rate, count, true);
    EXPECT_TRUE(IsSilent());
    EXPECT_EQ(frames, 0);
    device.SetResting(false);
    if (!Comes([&] { return frames > 0; })) {
        GTEST_SKIP() << "this system has no such output";
    }
    for (int i = 0; i < 101; ++i) {
        device.SetResting(i % 2 == 0);
    }
    EXPECT_FALSE(IsSilent()) << "the sound had no time to fade";
    EXPECT_TRUE(Comes([&] { return IsSilent(); }));
    device.SetResting(false);
    EXPECT_TRUE(Comes([&] { return !IsSilent(); }));
    device.SetResting(true);  // and ends so
}

}  // namespace

}  // namespace engine
