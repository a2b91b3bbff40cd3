#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <span>

namespace engine {

// The desktop's sound output: 16 bits, two channels. It asks `fill` for more on a thread of its
// own.
class SoundDevice {
  public:
    using Fill = std::function<void(std::span<int16_t> stereo)>;

    static std::unique_ptr<SoundDevice> Open(int rate, Fill fill);  // null when there is none
    ~SoundDevice();
    SoundDevice(const SoundDevice&) = delete;
    SoundDevice& operator=(const SoundDevice&) = delete;

  private:
    explicit SoundDevice(Fill filler);
    Fill fill;
    uint32_t id = 0;
};

}  // namespace engine
