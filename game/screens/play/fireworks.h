#pragma once

#include <vector>

#include "game/screens/base/draw/map_layer.h"
#include "game/simulation/world.h"

namespace heron {

// Rockets that burst round the shop by night, while a campaign with fireworks runs, and never over
// its lit floor.
class Fireworks {
  public:
    explicit Fireworks(const World& itsWorld) : world(itsWorld) {}

    // Once in each frame in which the shop's clock runs. `view` is what is seen, in pixels of the
    // map.
    void Update(const IntRect& view);

    MapLayer Pictures() const;

  private:
    struct Rocket {
        IntPoint place;  // where it bursts, in pixels of the map
        int colour = 0;
        int age = 0;  // frames
    };

    bool AreOn() const;
    IntPoint PlaceIn(const IntRect& view);

    const World& world;
    RandomSource chance{0};  // its own, so that looking does not change the game
    std::vector<Rocket> rockets;
    int pause = 0;  // frames until the next one
};

}  // namespace heron
