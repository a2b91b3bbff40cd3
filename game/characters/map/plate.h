#pragma once

#include <functional>

#include "game/characters/map/link.h"
#include "game/data/dish.h"

namespace heron {

class Agent;
class Dishes;
class Facility;

// Saves or loads a link to a person as an int16, -1 for none. Whoever keeps the people has it.
using PersonField = std::function<void(FieldStream&, Link<Agent>&)>;

// One plate with its dish, from the cook's hand to the guest's stack. All plates belong to Lanes,
// which also moves them; everybody else keeps a Link.
struct Plate : std::enable_shared_from_this<Plate> {
    enum State : int32_t {
        Riding,     // on a lane
        Lifted,     // taken off it
        Served,     // stands before the guest
        FromStore,  // was kept cool over night
        New,        // in a cook's hand or in his station
        Discarded,
    };
    enum Mark : int32_t {
        OnStand = 1,  // its dish was marked when it was made
        HasFood = 2,
        IsPlate = 4,
    };

    DishPtr dish;
    int32_t state = New;
    int32_t marks = 0;
    int32_t position = 0;    // steps on its lane piece, 0 to 14
    Link<Facility> piece;    // lane piece on which it rides or station in which it stands, or none
    Link<Agent> promisedTo;  // the guest who will take it, or none

    bool Has(Mark mark) const { return (marks & mark) != 0; }
    void Set(Mark mark) { marks |= mark; }
    void Clear(Mark mark) { marks &= ~mark; }

    void Fields(FieldStream& fields, Dishes& dishes, const PersonField& guest);
};

}  // namespace heron
