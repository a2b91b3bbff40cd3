#pragma once

#include <map>
#include <string>
#include <vector>

namespace heron {

// One part of a sound: its place above the tone, its share, and how much faster than the tone it
// dies away. What hisses is a noise up to that place: breath, or a finger on a string.
struct Overtone {
    double ratio;
    double share;
    double fade;
    bool hisses = false;
};

struct Instrument {
    std::vector<Overtone> overtones;
    double release = 0.06;  // seconds in which a tone ends
    double vibrato = 0;     // half tones by which a held tone sways
};

// By the names that scores use.
const std::map<std::string, Instrument>& Instruments();

}  // namespace heron
