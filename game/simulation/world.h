#pragma once

#include "game/characters/map/map_grid.h"
#include "game/characters/people.h"
#include "game/characters/rating.h"
#include "game/simulation/building.h"
#include "game/simulation/business_day.h"
#include "game/simulation/campaigns.h"
#include "game/simulation/contests.h"
#include "game/simulation/market.h"
#include "game/simulation/scripts.h"
#include "game/simulation/test_kitchen.h"

namespace heron {

enum class MenuMode : int32_t;
struct ScreenRequest;

// One shop with its street, its people and its years. The World owns all its parts and moves them
// on; what each of them does stands with them. It never draws: what it wants shown it leaves in
// `notices`.
class World {
  public:
    World(std::shared_ptr<const RecordTables> tables, StartMap firstMap);
    ~World();

    // A new shop, in one of the two places for saved games. The same seed of `random` gives the
    // same shop for all its years.
    void NewGame(int32_t slot, const std::string& shopName);

    // False until a game has begun or was loaded. Before that there is nothing to save.
    bool HasGame() const { return hasGame; }

    // One step of the shop, 20 in a second of play. It does nothing while a request in `notices`
    // waits, unless the shop runs unattended.
    void Tick();

    // What the shop is worth now. Each tick does it; screens do it while the shop stands still and
    // the player changes it.
    void UpdateRating();

    // The point of the map, in its pixels, that the player looks at. A save keeps it.
    void LookAt(IntPoint point);

    // Moves the clock and does all that is due, by 0 ticks too.
    void AdvanceTime(int32_t ticks);

    // The game as a save holds it, between two ticks. A list that has grown too long to be saved is
    // std::out_of_range.
    DataTable Pack(SaveForm form = SaveForm::Newest);
    // A month has begun, or the player has changed the shop while its clock stood still: a good
    // moment to save the game unasked. Whoever does clears it.
    bool isSaveDue = false;

    // Goes on with a saved game, as MakeSaveTemplate shapes it. One that cannot be played is
    // refused with an exception that tells why, and the World is as it was. Check only looks.
    void Unpack(const DataTable& saved);
    void Check(const DataTable& saved) const;

    // Another shop just like this one, to try things in: nothing that happens there is seen, heard
    // or written.
    std::unique_ptr<World> Copy();

    // Nobody looks: each window that the rules ask for counts as closed at once, without a choice.
    // Screens turn this off.
    bool isUnattended = true;
    // Makes the least choice in the window of an open request, and closes it.
    void CloseUnseen(const ScreenRequest& request);

    SaveIndex index;  // what all games share
    RandomSource random;

  private:
    // Held apart: all hand the notices on, but few need more of them than their name.
    const std::unique_ptr<Notices> ownNotices;

  public:
    StateWords words;
    EventLog events{words};
    Notices& notices;
    GameCalendar calendar{words, events, index};
    Accounts accounts{words, events, notices, index};
    RecordTables records;
    // Held apart as well.
    const std::unique_ptr<RecordKeeper> keeper;
    Dishes dishes{*keeper, words, notices};
    MapGrid map{records, dishes, words, events, notices, calendar, random};
    Rating rating{records, map, words, calendar, random};
    People people{words, events, notices, calendar, accounts, *keeper, dishes, map, rating, random};
    Shop shop{words,   events, notices, calendar, accounts, records,
              *keeper, dishes, map,     rating,   random,   people};

    Employees employees{shop};
    Arrivals arrivals{shop};
    Market market{shop};
    TestKitchen testKitchen{shop, employees};
    Contests contests{shop, employees};
    Campaigns campaigns{shop, employees};
    Building building{shop};
    BusinessDay businessDay{shop};
    Scripts scripts{shop, employees, arrivals, index};

  private:
    template <class Work>
    void Do(Work work);
    void CloseWindows();
    void CheckUnlocks(const TimeStep& step, int32_t phaseBefore);
    void RememberInterrupted();
    bool EndGame(int32_t ticks);
    void Clear();
    void Fill(const DataTable& saved);
    std::vector<SavedSection> Sections();

    const std::shared_ptr<const RecordTables> shipped;
    const StartMap startMap;
    bool hasGame = false;
    // Windows without a script that were open when the loaded game was saved. They come again.
    std::vector<MenuMode> interrupted;
};

}  // namespace heron
