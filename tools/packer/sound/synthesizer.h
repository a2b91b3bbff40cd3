#pragma once

#include <vector>

#include "framework/core/bytes/bytes.h"
#include "tools/packer/sound/score.h"

namespace heron {

constexpr int SampleRate = 22050;

// Plays a score into samples, whose loudest one is `peak` (1 is the most that a file can hold). A
// piece that loops ends exactly at its length, and what still sounds there goes on at its start, so
// that no seam is heard; any other fades out behind its last note.
std::vector<double> PlayScore(const Score& score, double peak, bool loops);

// A RIFF file: one channel, 16 bits.
Bytes WriteWave(const std::vector<double>& samples);

}  // namespace heron
