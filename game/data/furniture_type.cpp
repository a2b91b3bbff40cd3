/*
 * Turns a table row into a usable kind of furniture, saves and loads what changes in play, and
 * answers questions about its frames. ParseRow reads and checks the columns, derives facings and
 * build time from them, and has FindUse fetch places, amusement and workbench. Reset gives state,
 * spare pieces, item uses and gains their starting values, and Fields then writes or reads these.
 * The lookups by frame also have an answer for frames that are not listed.
 */
#include "game/data/furniture_type.h"

#include <algorithm>

#include "framework/core/maths/math_util.h"
#include "framework/core/values/direction.h"
#include "game/data/furniture_use.h"

namespace heron {

namespace {

// The block for a frame; frames that no group names share the last one.
const IntLists* BlockOf(const std::vector<IntLists>& blocks, const IntLists& groups, int frame) {
    // Group i belongs to block i. ParseRow compares the counts only for sideCosts, so walkMasks
    // can run out of blocks first, and the loop has to watch both lengths.
    for (size_t i = 0; i < groups.size() && i < blocks.size(); i++) {
        if (std::ranges::count(groups[i], frame) > 0) {
            return &blocks[i];
        }
    }
    return blocks.empty() ? nullptr : &blocks.back();
}

// A place as it lies when its thing is turned by quarter turns.
Place TurnPlace(Place place, int quarterTurns) {
    // A cell is about twice as wide as high; the turn happens on square ground.
    constexpr float Stretch = 2.107f;
    constexpr float Flatten = 0.474f;
    // The callers' differences of facings can be negative: -1 becomes 3.
    const int turns = (quarterTurns % 4 + 4) % 4;
    FloatPoint turned = Direction::RotateOffset(
        FloatPoint{static_cast<float>(place.x), static_cast<float>(place.y) * Stretch}, turns);
    // The turn can give offsets below zero, which are moved back into the cell: an x of -30
    // becomes 29. 58.996 is 28 * 2.107, stretched like y itself.
    turned.x += turned.x < 0 ? 59 : 0;
    turned.y += turned.y < 0 ? 58.996f : 0;
    place.x = Truncate(turned.x + 0.5f);
    place.y = Truncate(turned.y * Flatten + 0.5f);
    place.facing = (place.facing + turns) % 4;
    // -1 names no direction; one turn would make it (-1 + 1) % 4 = 0, up right.
    if (place.lineDirection >= 0) {
        place.lineDirection = (place.lineDirection + turns) % 4;
    }
    return place;
}

}  // namespace

void FurnitureType::ParseRow(RowReader& row) {
    IntList firstFacing;
    IntLists turns;
    IntList unused;
    int32_t kind = id;
    row.Number("Kind", kind, {0, 99});
    id = RecordId<FurnitureType>::Of(kind);
    row.Text("Name", name);
    row.OptionalText("ShortName", shortName);
    row.Number("Group", group, {-1, 4});
    row.Number("Tab", tab, {0, 2});
    row.Number("Graphic", graphic, {0, 1999});
    row.Numbers("DefaultFacing", firstFacing);
    row.Number("Order", order, {0, 999});
    row.Groups("Facings", turns, {0});
    row.Number("Width", width, {1, 10});
    row.Number("Depth", depth, {1, 10});
    row.Groups("FrameGroups", frameGroups, {0});
    row.Blocks("SideCosts", sideCosts, {-1});
    row.Blocks("WalkMasks", walkMasks, {0, 1});
    row.Number("JoinGroup", joinGroup, {-1});
    row.Numbers("PlainParts", plainParts, {0});
    row.Number("Height", height, {0, Highest});
    row.Number("StartCount", startCount, {0, 99});
    row.Text("Description", description);
    row.OptionalText("MoreText", moreText);
    row.Number("Capacity", capacity, {0, 99});
    row.Number("BuildTicks", buildTicks, {0, 9999});
    row.Number("Price", price, {0});
    row.Number("Upkeep", upkeep, {0});
    row.Number("Appeal", appeal, {0, 20});
    row.Number("Rank", rank, {0, 4});
    row.Number("MinFee", minFee, {0});
    row.Number("ReactionIcon", reactionIcon, {0, 57});
    row.Number("UseMode", useMode, {-1, 3});
    row.Groups("Stats", stats);
    row.Numbers("GuestPercent", guestPercent, {0});
    row.Numbers("ColourCycle", colourCycle, {0});
    row.Numbers("FloorFrames", floorFrames, {-1});
    row.Numbers("FrameMarksB", unused);
    row.Numbers("AllowedFloors", allowedFloors);
    for (const int32_t floor : allowedFloors) {
        row.Link("AllowedFloors", TableId::Furniture, floor);
    }
    row.Id("JoinLook", joinLook, TableId::Furniture);
    row.Id("LoneLook", loneLook, TableId::Furniture);
    row.Conditions("FixedWhile", fixedWhile);
    row.Number("Flags", flags);

    const auto isTurn = [](const IntList& turn) { return turn.size() == 3 && turn[0] <= 3; };
    row.Expect(std::ranges::all_of(turns, isTurn), "Facings", "needs {facing, frame, mark}");
    row.Expect(!firstFacing.empty(), "DefaultFacing", "needs a number");
    row.Expect(frameGroups.size() == sideCosts.size(), "SideCosts", "needs a block a frame group");
    const auto isStat = [](const IntList& stat) { return stat.size() == 2; };
    row.Expect(stats.size() == StatCount && std::ranges::all_of(stats, isStat), "Stats",
               "needs three pairs");
    row.Expect(guestPercent.empty() || guestPercent.size() == 8, "GuestPercent", "needs 8 values");
    row.Expect(colourCycle.empty() || (colourCycle.size() == 3 && colourCycle[2] > 0),
               "ColourCycle", "needs {first image, last image, divisor}");
    for (const IntLists& block : sideCosts) {
        const auto hasSides = [](const IntList& cell) {
            return cell.size() == 4 || cell.size() == 8;
        };
        row.Expect(
            static_cast<int>(block.size()) == width * depth && std::ranges::all_of(block, hasSides),
            "SideCosts", "needs four sides for each cell");
    }
    // The lines below index firstFacing and the triples in turns unchecked, so a bad row has to
    // stop here.
    if (!row.IsGood()) {
        return;
    }

    // A number below 0 counts as 0. The column gives an index in facings, but a turn with mark 1
    // overrules it, and with several such marks the last one wins.
    defaultFacing = std::max(firstFacing[0], 0);
    for (const IntList& turn : turns) {
        if (turn[2] == 1) {
            defaultFacing = static_cast<int32_t>(facings.size());
        }
        facings.push_back({turn[0], turn[1]});
    }
    row.Expect(facings.empty() || defaultFacing < static_cast<int32_t>(facings.size()),
               "DefaultFacing", "is none of the facings");
    shortName = shortName.empty() ? name : shortName;
    moreText = moreText.empty() ? description : moreText;
    capacity++;
    // The table gives the ticks for one cell, less one: 9 for a piece of 2 by 3 cells makes (9 +
    // 1) * 6 = 60.
    buildTicks = (buildTicks + 1) * width * depth;
    if (guestPercent.empty()) {
        guestPercent.assign(8, 100);
    }
    // Has to come after facings and defaultFacing are filled, from which places are turned, and
    // before the checks of amusement and workbench below.
    FindUse();
    row.Expect(HasFlag(ForGuests) == (amusement != nullptr), "Flags",
               "\"for guests\" and an amusement in furniture_use.cpp go together");
    row.Expect((group == Station) == (workbench != nullptr), "Group",
               "a station and a workbench in furniture_use.cpp go together");
}

// Leaves at least one list in places, with or without a table entry. amusement and workbench point
// into the constant table of furniture_use.cpp, so they are not owned here and stay valid.
void FurnitureType::FindUse() {
    if (const FurnitureUse* use = FurnitureUse::Find(id)) {
        places = use->places();
        amusement = use->amusement ? &*use->amusement : nullptr;
        workbench = use->workbench ? &*use->workbench : nullptr;
        return;
    }
    // Whoever comes stands in the middle of its cell.
    const Place middle{.facing = 2, .lineDirection = 0};
    places = {{middle}};
    if (facings.empty()) {
        return;
    }
    const int usual = facings[static_cast<size_t>(defaultFacing)].facing;
    for (const Facing& turn : facings) {
        const auto frame = static_cast<size_t>(turn.frame);
        // Frames can come in any order and with gaps; a gap gets a copy of list 0, and the size
        // never shrinks.
        places.resize(std::max(places.size(), frame + 1), places[0]);
        places[frame] = {TurnPlace(middle, turn.facing - usual)};
    }
}

// Sets back what changes in play and leaves the table values alone. A type that comes with pieces
// is unlocked even without the FromStart flag.
void FurnitureType::Reset(size_t itemCount) {
    isNew = false;
    spareCount = startCount;
    state = HasFlag(FromStart) || startCount > 0 ? Unlocked : Locked;
    itemUses.Reset(itemCount);
    statGains = {};
}

// Saves and loads with the same calls, so their order is the format. Flags and stats decide which
// fields there are; changing them in the table can shift what follows in an older save. savedItems
// must not exceed the count given to Reset.
void FurnitureType::Fields(FieldStream& fields, size_t savedItems) {
    if (HasFlag(TakesItems)) {
        for (size_t item = 0; item < savedItems; item++) {
            int32_t count = itemUses.counts.at(item);
            fields.UInt8(count, {0, 255, true});
            itemUses.SetCount(item, count);
        }
    }
    if (HasFlag(Counted)) {
        int32_t count = std::min(spareCount, 255);  // whoever has more keeps these
        fields.UInt8(count);
        // Only loading writes back: 300 spare pieces are saved as 255 and stay 300 in the running
        // game.
        spareCount = fields.IsLoading() ? count : spareCount;
    }
    fields.UInt8(state, {Locked, Unlocked});
    if (HasFlag(Movable)) {
        fields.Bool(isNew);
    }
    if (HasStats()) {
        for (int32_t& gain : statGains) {
            fields.Int32(gain, {-1000000, 1000000, true});
        }
    }
}

// Asks the base values and not the gains, so the answer, on which the save format depends, stays
// the same during play.
bool FurnitureType::HasStats() const {
    return std::ranges::any_of(stats, [](const IntList& stat) { return stat[0] > 0; });
}

bool FurnitureType::IsFor(Pastime pastime) const {
    return amusement && amusement->pastime == pastime;
}

bool FurnitureType::HasVariants() const {
    return amusement && amusement->variants > 1;
}

bool FurnitureType::NeedsOwnCook() const {
    return workbench && !workbench->hasStandIn;
}

int FurnitureType::PlacementClass() const {
    return IsFor(Pastime::Sing) || IsFor(Pastime::Ride) ? 2 : useMode == 0 ? 1 : 0;
}

int FurnitureType::FacingOfFrame(int frame) const {
    const auto found = std::ranges::find(facings, frame, &Facing::frame);
    return found == facings.end() ? 0 : found->facing;
}

bool FurnitureType::CanBeTurnedTo(int frame) const {
    return facings.empty() ? frame == 0 : std::ranges::count(facings, frame, &Facing::frame) > 0;
}

// True when the piece lies across its usual direction, so that width and depth change places.
bool FurnitureType::IsTurned(int frame) const {
    // An odd difference of facings means across. It can be negative, and -1 % 2 is -1, hence the
    // test against 0 and not 1. A frame outside facings counts as not turned.
    const auto found = std::ranges::find(facings, frame, &Facing::frame);
    return found != facings.end() &&
           (found->facing - facings[static_cast<size_t>(defaultFacing)].facing) % 2 != 0;
}

int FurnitureType::FootprintWidth(int frame) const {
    return IsTurned(frame) ? depth : width;
}
int FurnitureType::FootprintDepth(int frame) const {
    return IsTurned(frame) ? width : depth;
}

// -1 stands for all frames only as the first entry.
bool FurnitureType::ShowsFloor(int frame) const {
    return frame >= 0 && !floorFrames.empty() &&
           (floorFrames[0] == -1 || std::ranges::count(floorFrames, frame) > 0);
}

const IntLists* FurnitureType::SideCosts(int frame) const {
    return BlockOf(sideCosts, frameGroups, frame);
}

const IntLists* FurnitureType::WalkMask(int frame) const {
    return BlockOf(walkMasks, frameGroups, frame);
}

// Falls back to list 0 for an unknown frame; FindUse sees to it that there is one.
const std::vector<Place>& FurnitureType::Places(int frame) const {
    const bool known = frame >= 0 && frame < static_cast<int>(places.size());
    return places[known ? static_cast<size_t>(frame) : 0];
}

}  // namespace heron
