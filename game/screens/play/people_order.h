#pragma once

#include <cstdint>
#include <vector>

#include "game/screens/play/person_look.h"

namespace heron {

struct ShownPerson {
    const Agent* person = nullptr;
    int32_t number = 0;  // in the list of all people
    PersonLook look{};
};

// Who covers whom. Where two pass each other their ways often bend, and each would be in front by
// turns. So they keep the order of the last picture until one of them is clearly nearer.
class PeopleOrder {
  public:
    // Puts those of the next picture in order, the farthest first, and moves whoever covers
    // somebody a little nearer than him.
    void Arrange(std::vector<ShownPerson>& people);

  private:
    std::vector<int32_t> last;  // their ids
};

}  // namespace heron
