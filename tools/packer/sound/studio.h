#pragma once

#include <cstddef>
#include <vector>

namespace heron {

// What happens to the samples of a whole piece after its last tone was played.

// Repeats everything after so many samples, each time at `volume` of the time before.
void AddEcho(std::vector<double>& samples, size_t delay, double volume);

// A small room of wood around the players. A piece that loops begins with what its end left there.
void AddRoom(std::vector<double>& samples, double volume, bool loops);

// Presses the loudest moments down, so that all else can be louder; the loudest sample is `peak`
// then.
void Master(std::vector<double>& samples, double peak, bool loops);

}  // namespace heron
