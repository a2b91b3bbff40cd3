#pragma once

#include "framework/core/bytes/bytes.h"
#include "tools/packer/sound/score.h"
#include "tools/packer/sound/studio.h"

namespace heron {

constexpr int SampleRate = 22050;

// Plays a score. Its loudest sample is `peak` (1 is the most that a file can hold). A piece that
// loops ends exactly at its length, and what still sounds there goes on at its start, so that no
// seam is heard; any other fades out behind its last note.
Frames PlayScore(const Score& score, double peak, bool loops);

// A RIFF file with 16 bits, and with one channel when both speakers play the same.
Bytes WriteWave(const Frames& frames);

}  // namespace heron
