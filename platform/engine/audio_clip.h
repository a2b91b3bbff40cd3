#pragma once

#include <algorithm>
#include <array>
#include <cstdint>
#include <iosfwd>
#include <memory>
#include <string>
#include <vector>

namespace engine {

// A sound: a WAVE file with 8 or 16 bits and 1 or 2 channels, at any rate.
//
// Its first part lies in memory, decoded; of most sounds that is all. The songs would be most of
// what the game keeps there, so their other parts are read while they play.
class AudioClip {
  public:
    // The file `path`.wav; a relative path lies in the shipped data. Null when it is missing or
    // damaged.
    static std::shared_ptr<const AudioClip> Load(const std::string& path);

    int rate = 0;  // frames a second
    int channels = 0;
    std::vector<int16_t> samples;  // of the first part, one for each channel in turn

    size_t Frames() const {
        return std::max(file.length, samples.size()) / static_cast<size_t>(channels);
    }

    // The other parts near the place of one player: the one that he plays, and the next or last.
    struct Part;
    using Parts = std::array<std::shared_ptr<Part>, 2>;

    // Waits for no disk: a thread that the end leaves behind reads ahead. What comes late is silent
    // until then.
    int16_t Sample(size_t number, Parts& parts) const;

  private:
    struct File {
        std::string path;
        std::streamoff start = 0;  // of the samples in it
        size_t length = 0;         // samples
        size_t width = 2;          // bytes of a sample

        void ReadSamples(std::istream& wav, std::vector<int16_t>& to) const;
    };

    bool ReadFormat(std::istream& wav);
    void ReadAhead(size_t number, Parts& parts) const;

    File file;
};

}  // namespace engine
