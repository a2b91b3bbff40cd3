#pragma once

#include <vector>

namespace heron {

// How loud people find a sound, in LUFS (ITU-R BS.1770): the power of what the ear hears best, in
// blocks of 0.4 seconds. One channel, samples from -1 to 1.

// The whole of a song. Its pauses don't count.
double LoudnessOfSong(const std::vector<double>& samples, int rate);

// The loudest moment of an effect, which may be shorter than a block.
double LoudnessOfEffect(std::vector<double> samples, int rate);

}  // namespace heron
