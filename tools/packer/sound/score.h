#pragma once

#include <string_view>
#include <vector>

#include "tools/packer/sound/instruments.h"

namespace heron {

// A note, or one tone of a chord. Times are in seconds from the start of the piece.
struct Tone {
    double start = 0;
    double length = 0;
    double pitch = 0;     // in half tones; 69 is the a of 440 Hz
    double slide = 0;     // half tones that it moves until its end
    double strength = 1;  // 0 to 1; a soft tone is duller, too
};

struct Voice {
    const Instrument* instrument = nullptr;
    double volume = 1;  // 0 to 1
    double attack = 0;  // seconds to its full volume
    double decay = 0;   // seconds in which it falls to a tenth; 0 holds it
    double side = 0;    // -1 to 1; the left speaker plays it louder, or the right one
    std::vector<Tone> tones;
};

struct Score {
    std::vector<Voice> voices;
    double length = 0;      // seconds; where the last voice ends
    double echoDelay = 0;   // seconds
    double echoVolume = 0;  // 0 to 1
    double room = 0;        // 0 to 1; how much of the room is heard
    double width = 0;       // 0 to 1; how much the speakers differ in it
};

// Reads a score; assets/sounds/README.md explains how to write one. std::invalid_argument with the
// line's number for what it cannot read.
Score ReadScore(std::string_view text);

}  // namespace heron
