#pragma once

#include <array>
#include <vector>

#include "framework/data/codec/field_stream.h"
#include "game/data/data_record_base.h"
#include "game/data/furniture_picture.h"
#include "game/data/row_reader.h"

namespace heron {

enum class Pastime;
struct Amusement;
struct Workbench;

// Where somebody stands or sits at a thing. x and y count in pixels from the left top of the
// thing's cell, whose middle is 30, 15. Facings and directions: 0 up right, 1 down right, 2 down
// left, 3 up left on the screen.
struct Place {
    enum Group : int32_t { ForGuests, ForStaff, ForPaying };

    int32_t group = ForGuests;
    int32_t x = 30;
    int32_t y = 15;
    int32_t facing = 0;
    int32_t drawX = 0;  // moves his picture
    int32_t drawY = 0;
    int32_t depth = 0;
    int32_t pose = 0;
    int32_t lineDirection = -1;  // of waiting guests; -1 = out of the open side of the cell
};

// A kind of thing that stands on the map: furniture, floors, walls, lanes. The same piece looks and
// opens differently by its frame, which is its direction, or its shape for walls and lanes.
//
// The rules take everything from the table, nothing from the pictures.
struct FurnitureType : DataRecordBase {
    RecordId<FurnitureType> id;

    enum Flag : int32_t {
        ForGuests = 0x2,
        FloorLayer = 0x4,  // stays as a layer under what is built on it
        Fixed = 0x8,       // cannot be built over while `fixedWhile` holds
        Facility = 0x10,
        Counted = 0x20,  // has spare pieces, given back on removal
        Joins = 0x40,    // its frame follows from its neighbours
        Area = 0x80,     // laid by dragging
        PlainFloor = 0x100,
        InReports = 0x200,
        Reachable = 0x400,  // guests must be able to get there
        Movable = 0x800,    // in the build menu
        Seasonal = 0x8000,
        FloorPreview = 0x10000,
        TakesItems = 0x20000,
        FacesLane = 0x40000,
    };

    static constexpr int32_t Highest = 60;  // of all tops

    enum Group : int32_t { InNoList = -1, Thing, Floor, Wall, Lane, Station };

    // Types that the rules know by their number, which is their `id`.
    enum Type : int32_t {
        Ground = 0,
        Paving = 2,
        OuterWall = 6,
        RoomFloor = 10,
        KitchenFloor = 11,
        Reception = 13,
        Bench = 14,
        KitchenStation = 17,
        Door = 18,
        FestiveLights = 21,
        TestKitchen = 27,
        DrinksMachine = 28,
        WishingStone = 29,
        WindBell = 30,
        Tree = 32,
        FlagPole = 33,
        PlainLane = 34,
        FastLane = 35,
        Plot = 43,
        StoneHeron = 46,
        Fountain = 48,
        NoteDesk = 54,
        FastStation = 58,
        BigDrum = 59,
        DeckChair = 60,
        MarbleGame = 61,
        ColdStore = 62,
        CapsuleMachine = 63,
        SingingStage = 64,
        CashMachine = 65,
        TeaStand = 66,
        IceStall = 67,
        NewspaperRack = 68,
        Swing = 69,
        Telescope = 70,
        Carousel = 71,
        GuestBook = 72,
        SnackCart = 73,
    };

    struct Facing {
        int32_t facing;
        int32_t frame;
    };

    // What a thing is worth to guests, as indexes of `stats` and `statGains`.
    enum Stat { Fun, Quality, Fee, StatCount };

    std::string shortName;  // for narrow columns; never empty
    int32_t group = 0;
    int32_t tab = 0;
    int32_t graphic = 0;        // graphic set * 1000 + animation
    int32_t defaultFacing = 0;  // index in `facings`
    int32_t order = 0;
    std::vector<Facing> facings;  // to which the player can turn it
    int32_t width = 1;            // cells, in the default facing
    int32_t depth = 1;
    IntLists frameGroups;  // frames that share a block of `sideCosts` and `walkMasks`
    std::vector<IntLists> sideCosts;
    std::vector<IntLists> walkMasks;
    int32_t joinGroup = -1;
    IntList plainParts;
    int32_t height = 0;  // of its top, on which people stand; pixels
    int32_t startCount = 0;
    std::string description;
    std::string moreText;  // when further pieces come; never empty
    int32_t capacity = 1;
    int32_t buildTicks = 0;  // for the whole piece
    int32_t price = 0;
    int32_t upkeep = 0;  // a month
    int32_t appeal = 0;
    int32_t rank = 0;
    int32_t minFee = 0;
    int32_t reactionIcon = 0;  // 0 = none of its own
    int32_t useMode = -1;   // -1 not for guests, 0 they stand on it, 1 before it, 3 before it, free
    IntLists stats;         // for each Stat {base, most that items can add up to}
    IntList guestPercent;   // liking by CharacterRecord::LookIndex, 100 = normal
    IntList colourCycle;    // {first image, last image, divisor} or empty
    IntList floorFrames;    // under which the floor shows; -1 = all
    IntList allowedFloors;  // empty = any
    int32_t joinLook = -1;
    int32_t loneLook = -1;
    Script fixedWhile;
    std::vector<FurnitureFrame> pictures;  // by frame, for drawing; empty without pictures

    State state = Locked;
    bool isNew = false;
    int32_t spareCount = 0;
    ItemUses itemUses;
    std::array<int32_t, StatCount> statGains{};  // what items added

    void ParseRow(RowReader& row);
    void Reset(size_t itemCount);
    void Fields(FieldStream& fields, size_t savedItems);  // a save may know fewer items

    // Size on the map of the piece with this frame.
    int FootprintWidth(int frame) const;
    int FootprintDepth(int frame) const;

    int FacingOfFrame(int frame) const;  // 0 for a frame to which nobody can turn it
    bool CanBeTurnedTo(int frame) const;
    bool ShowsFloor(int frame) const;  // the floor of its cell is drawn under it

    // The costs of the sides of each cell of a piece with this frame, row by row, {up, right, down,
    // left}, -1 = closed; eight values when the second layer has costs of its own. Null without
    // any.
    const IntLists* SideCosts(int frame) const;
    const IntLists* WalkMask(int frame) const;

    // A place is named by its number in this list.
    const std::vector<Place>& Places(int frame) const;

    // What people do there; see furniture_use.h. Null = nothing of the kind.
    const Amusement* amusement = nullptr;
    const Workbench* workbench = nullptr;
    bool IsFor(Pastime pastime) const;
    bool HasVariants() const;   // pieces of it look different
    bool NeedsOwnCook() const;  // a station at which nobody fills in

    bool HasStats() const;  // items can make it better
    int StatTotal(Stat stat) const { return stats[stat][0] + statGains[stat]; }
    bool CostsGuests() const { return useMode != -1 && useMode != 3; }

    // How guests come to it: 2 they are a part of what it shows, 1 they step onto it, else 0.
    int PlacementClass() const;

  private:
    std::vector<std::vector<Place>> places;  // by frame

    bool IsTurned(int frame) const;
    void FindUse();
};

}  // namespace heron
