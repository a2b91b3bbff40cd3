#pragma once

#include <cstdint>
#include <iosfwd>
#include <memory>
#include <string>
#include <vector>

namespace engine {

// A sound: a WAVE file with 8 or 16 bits and 1 or 2 channels, at any rate.
//
// A short one lies in memory, decoded. A song would be most of what the game keeps there, so it
// stays in its file, and whoever plays it reads a part at a time.
class AudioClip {
  public:
    // The file `path`.wav; a relative path lies in the shipped data. Null when it is missing or
    // damaged.
    static std::shared_ptr<const AudioClip> Load(const std::string& path);
    static bool Exists(const std::string& path);

    static std::shared_ptr<const AudioClip> Decode(std::istream& wav);  // all of it; null likewise

    int rate = 0;  // frames a second
    int channels = 0;
    std::vector<int16_t> samples;  // one for each channel in turn; none of a song

    size_t Frames() const {
        return (file ? length : samples.size()) / static_cast<size_t>(channels);
    }

    // What was read of a song last. Each player has a part of his own, empty when he starts. Not
    // for two threads at once.
    struct Part {
        size_t first = 0;
        std::vector<int16_t> samples;
    };
    int16_t Sample(size_t number, Part& part) const;

  private:
    bool ReadFormat(std::istream& wav);
    void ReadSamples(std::istream& wav, std::vector<int16_t>& to) const;

    size_t width = 2;   // bytes of a sample in the file
    size_t length = 0;  // samples in the file
    std::shared_ptr<std::istream> file;
    std::streamoff start = 0;  // of the samples in it
};

}  // namespace engine
