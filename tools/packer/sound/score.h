#pragma once

#include <string>
#include <string_view>
#include <vector>

namespace heron {

// How a voice sounds. The first four are plain waves; the others imitate things of the harbour.
enum class Timbre { Sine, Triangle, Square, Noise, Wood, String, Whistle, Squeeze, Bell };

// A note, or one tone of a chord. Times are in seconds from the start of the piece.
struct Tone {
    double start = 0;
    double length = 0;
    double pitch = 0;  // in half tones; 69 is the a of 440 Hz
    double slide = 0;  // half tones that it moves until its end
};

struct Voice {
    Timbre timbre = Timbre::Sine;
    double volume = 1;  // 0 to 1
    double attack = 0;  // seconds to its full volume
    double decay = 0;   // seconds in which it falls to a tenth; 0 holds it
    std::vector<Tone> tones;
};

struct Score {
    std::vector<Voice> voices;
    double length = 0;      // seconds; where the longest voice ends
    double echoDelay = 0;   // seconds
    double echoVolume = 0;  // 0 to 1
};

// Reads a score; assets/sounds/README.md explains how to write one. std::invalid_argument with the
// line's number for what it cannot read.
Score ReadScore(std::string_view text);

}  // namespace heron
