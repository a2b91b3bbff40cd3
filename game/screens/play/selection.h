#pragma once

#include "game/simulation/world.h"

namespace heron {

// Whom the player has picked out in the living shop: a guest, or a plate on a lane.
class Selection {
  public:
    explicit Selection(const World& itsWorld) : world(itsWorld) {}

    const Link<Agent>& Person() const { return person; }
    const Link<Plate>& GetPlate() const { return plate; }

    // Looks for somebody at a point of the map, then for a plate so near to it. True when that is
    // another one than before. Where nobody is, the selection stays.
    bool PickAt(IntPoint point, int radius);
    bool IsAt(IntPoint point) const;
    // Who works there is not picked out; he stands for his station, or for the test kitchen while
    // he invents a dish. Null: nobody does.
    const Agent* WorkerAt(IntPoint point) const;
    void Clear();

    // Once a frame: forgets who has left, or has not been under the cursor for a while.
    void Update(IntPoint cursor);

    // The view stays on him, but does not go with him from the door to the end of the street.
    void Follow() { isFollowed = true; }
    void StopFollowing() { isFollowed = false; }
    bool IsFollowed() const { return isFollowed && person; }
    bool LeadsAway(IntPoint view) const;  // outside, and farther from the door than this point
    IntPoint PlaceOfPerson() const;       // the middle of him

  private:
    Plate* PlateNear(IntPoint point, int radius) const;

    const World& world;
    Link<Agent> person;
    Link<Plate> plate;
    int framesAway = 0;
    bool isFollowed = false;
};

}  // namespace heron
