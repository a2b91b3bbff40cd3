#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <span>
#include <thread>

namespace engine {

// The desktop's sound output: 16 bits, two channels. It asks `fill` for more on a thread of its
// own.
//
// A sound server may stand still, and whoever speaks to it then waits without end. So another
// thread opens and closes the output: the sound joins when it can, or never. When the server dies,
// the output is opened again as soon as there is a new one.
//
// An open output wakes the sound server hundreds of times a second, also for silence. So it is
// closed while the device rests.
class SoundDevice {
  public:
    using Fill = std::function<void(std::span<int16_t> stereo)>;

    SoundDevice(int rate, Fill fill, bool rests = false);
    ~SoundDevice();  // nobody calls `fill` any more
    SoundDevice(const SoundDevice&) = delete;
    SoundDevice& operator=(const SoundDevice&) = delete;

    // The output is closed a second later, so that the sound can fade and who comes right back
    // finds it open.
    void SetResting(bool rests);

  private:
    struct State;
    const std::shared_ptr<State> state;
    std::thread thread;
};

}  // namespace engine
