#pragma once

#include <cstdint>
#include <iosfwd>
#include <memory>
#include <string>
#include <vector>

namespace engine {

// A sound in memory, decoded. It does not change, so threads may share it.
class AudioClip {
  public:
    // The file `path`.wav; a relative path lies in the shipped data. Null when it is missing or
    // damaged.
    static std::shared_ptr<const AudioClip> Load(const std::string& path);
    static bool Exists(const std::string& path);

    // A WAVE file with 8 or 16 bits and 1 or 2 channels, at any rate. Null for anything else.
    static std::shared_ptr<const AudioClip> Decode(std::istream& wav);

    int rate = 0;  // frames a second
    int channels = 0;
    std::vector<int16_t> samples;  // one for each channel in turn

    size_t Frames() const { return samples.size() / static_cast<size_t>(channels); }
};

}  // namespace engine
