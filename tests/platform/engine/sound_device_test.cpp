#include "platform/engine/sound_device.h"

#include <gtest/gtest.h>

#include <atomic>
#include <chrono>
#include <cstdlib>
#include <thread>

namespace engine {

namespace {

TEST(SoundDevice, AnOutputThatPlaysNothingKeepsNoProcessorBusy) {
    using Time = std::chrono::steady_clock;
    constexpr int Rate = 44100;
    setenv("SDL_AUDIODRIVER", "disk", 1);
    setenv("SDL_DISKAUDIOFILE", "/dev/null", 1);
    setenv("SDL_DISKAUDIODELAY", "0", 1);
    std::atomic<int> frames = 0;
    const Time::time_point start = Time::now();
    {
        const SoundDevice device(Rate, [&](std::span<int16_t> stereo) {
            frames += static_cast<int>(stereo.size() / 2);
        });
        while (frames < Rate / 4 && Time::now() - start < std::chrono::seconds(5)) {
            std::this_thread::sleep_for(std::chrono::milliseconds(1));
        }
    }
    const std::chrono::duration<double> heard = Time::now() - start;
    if (frames == 0) {
        GTEST_SKIP() << "this system has no such output";
    }
    EXPECT_LT(frames, 3 * Rate * heard.count());
}

}  // namespace

}  // namespace engine
