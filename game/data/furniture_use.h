#pragma once

#include <cstdint>
#include <optional>
#include <vector>

namespace heron {

struct Place;

// What a guest does for his pleasure. A new pastime needs its poses in posture.cpp.
enum class Pastime {
    BuyDrink,
    Touch,
    Drum,
    TurnKnob,
    DrawMoney,
    LieDown,
    PlayMarbles,
    Sing,
    DrinkTea,
    EatIce,
    Read,
    Swing,
    Stargaze,
    Ride,
    Write,
    EatSnacks,
};

// A thing that is there for guests.
struct Amusement {
    Pastime pastime{};
    struct Times {  // in ticks
        int32_t stays = 0;
        int32_t pays = -1;    // after so many; -1 = never
        int32_t reacts = -1;  // shows how he likes it
    };
    Times times{};
    bool isLively = false;  // not for everybody

    // It has so many pictures, of which each piece gets one. With a rarity the second is that of
    // one piece in so many.
    int32_t variants = 1;
    int32_t rarity = 0;
};

// A cook's station.
struct Workbench {
    int32_t stepSpeed = 0;     // from one place at it to the other; 0 = as usual
    int32_t speedBonus = 0;    // to the speed of its cook,
    int32_t qualityBonus = 0;  // and to what it is worth
    int32_t putsAfter = 0;     // ticks until a plate can be put on the lane
    int32_t servesFor = 0;     // ticks that each plate takes
    bool hasStandIn = false;   // somebody always fills in
};

// What people do at a kind of thing, and where: all that its row in the tables of the game cannot
// say. A new kind needs that row, its number in FurnitureType::Type, a row here and its pictures;
// reading the tables tells what is missing.
struct FurnitureUse {
    int32_t type = 0;                             // FurnitureType::Type
    std::vector<std::vector<Place>> (*places)();  // by frame
    std::optional<Amusement> amusement{};
    std::optional<Workbench> workbench{};

    static const FurnitureUse* Find(int32_t type);  // null: people only pass it
};

}  // namespace heron
