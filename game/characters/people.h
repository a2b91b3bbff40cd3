#pragma once

#include <exception>
#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "framework/data/codec/deferred_actions.h"
#include "game/characters/agent.h"
#include "game/characters/map/map_grid.h"
#include "game/characters/shop.h"
#include "game/data/saved_section.h"

namespace heron {

// Everybody on the map: passers-by, guests, staff. People owns the persons, moves them on once a
// tick, and keeps what they wait for: seats and dishes.
class People {
  public:
    People(StateWords& words, EventLog& events, Notices& notices, GameCalendar& calendar,
           Accounts& accounts, RecordKeeper& keeper, Dishes& dishes, MapGrid& map, Rating& rating,
           RandomSource& random);

    void Reset();  // nobody

    // Somebody new stands on cell 0, 0 until he is put elsewhere. The reference holds until he is
    // removed.
    Agent& SpawnAgent(Agent::Group group, CharacterId character);
    void RemovePerson(Agent& person);
    Agent* FindPerson(int32_t id) const;  // null for nobody

    // In the order in which they came.
    using List = std::vector<std::shared_ptr<Agent>>;
    const List& Persons() const { return persons; }
    const List& Guests() const { return byGroup[Agent::Guest]; }
    const List& Staff() const { return byGroup[Agent::Staff]; }

    // What a tick of the shop does with people, in this order. Between StepPersons and StepOrders
    // the lanes move.
    void StepPersons();
    void StepOrders();
    void OfferSeat();  // to who has waited longest of those who get there

    // Gets the errors that the shop survives: whoever cannot go on leaves it. Without it such an
    // error comes out of StepPersons, so that no run passes over one.
    std::function<void(const std::string& where, const std::exception& error)> surviveError;

    // Those who may open a door by walking through it.
    std::vector<IntPoint> WalkersAtDoors() const;

    // How many guests go to a piece, wait there or use it. Mode -1 = whatever for.
    int CountWaiting(const Facility& piece, int mode = -1, const Agent* except = nullptr) const;

    // Guests who have ever turned in from the street.
    void CountDrawn(int32_t guests) { shop.words.Add(StateWord::GuestsDrawn, guests); }

    // Guests of the restaurant, from the moment they turn in until they get up to go. Those who
    // came over from an amusement count apart too: they take no place in what the shop can draw.
    int CountActiveCustomers() const;
    int CountGuestsInRestaurant() const;  // without those who came over
    int CountGuestsWhoCameOver() const;
    int CountGuestsAtAmusements() const;
    int CountReadyCustomers() const {  // however they came
        return CountGuestsInRestaurant() + CountGuestsWhoCameOver();
    }
    // Along its loop: all who have a seat there and have not left it, or only those who sit now.
    int CountCustomersAtChain(const Facility& lane, bool seatedOnly) const;
    int CountSeatedAtChain(const Facility& lane) const { return CountCustomersAtChain(lane, true); }

    // Inside the walls.
    int CountGuestsOnFloor() const;
    int CountStaffOnFloor() const;  // at work or at rest
    int CountPersonsOnFloor() const { return CountGuestsOnFloor() + CountStaffOnFloor(); }
    // How much guests who stay enjoy the things on which they are: fun and quality of each.
    int32_t SumPlacedObjectScore() const;
    // Whether the first of them sits there and waits for what he has ordered.
    static bool IsFirstWaitingForPlate(const List& people);

    int CountSeats() const;  // that serve
    // One is free when it serves and is nobody's, on his way or on an errand either.
    bool IsSeatFree(const Facility& lane, const Agent& guest) const;  // or his own
    Facility* FindFreeSeat(const Agent& guest) { return FindNearest(guest, FreeSeats()); }
    // The piece with the shortest way, or the one with the lowest score of those that he can reach;
    // null when there is none.
    Facility* FindNearest(const Agent& person, const std::vector<Facility*>& pieces);
    using Score = std::function<int32_t(const Facility& piece, int32_t steps)>;
    Facility* FindBest(const Agent& person, const std::vector<Facility*>& pieces,
                       const Score& score);
    void WaitForSeat(Agent& guest) { waitingForSeat.emplace_back(&guest); }
    void StopWaitingForSeat(const Agent& guest);
    bool IsSeatOwed();  // somebody who waits can get to a free one
    bool IsAnybodyWaitingForSeat() const { return !waitingForSeat.empty(); }

    // Dishes that guests have ordered, in the order in which they did. A cook is found by
    // StepOrders; he adds the plate when it is made.
    struct Order {
        Link<Agent> guest;
        Link<Agent> cook;
        Link<Plate> plate;
    };
    std::vector<Order> orders;
    Order* OrderOf(const Agent& guest);
    void EndOrder(const Agent& guest);
    Order* OpenOrderFor(const Agent& cook);  // without a plate; null for none

    // Places on lanes for which plates are on their way in this tick.
    std::vector<Lanes::Claim> claims;

    // The end of the business day. Whoever is told to go home needs some time for it.
    void SendStaffHome();
    bool IsStaffAtHome() const;
    void CallLastOrders();  // somebody of the staff says so, if possible where the player looks

    // Whether a character is on the list of employees. Whoever keeps it sets the hook.
    std::function<bool(CharacterId character)> isEmployed = [](int32_t) { return false; };

    // While a dish is in work, those who have a place in the test kitchen work there.
    bool isInventing = false;
    // Their ideas, for the test kitchen to take.
    struct Spark {
        int32_t value = 0;  // of the dish
        int32_t amount = 0;
    };
    std::vector<Spark> sparks;

    // People are read before the map and the orders after it; FinishLoad follows the last section.
    std::vector<SavedSection> Sections();
    void FinishLoad();

  private:
    void CancelOrders(const DishPtr& dish);  // it has left the menu: nobody minds
    bool StepPerson(Agent& person);
    void NoticeLosses(Agent& person);
    void NoticeLostStation(Agent& employee);
    template <class Test>
    int CountGuests(Test test) const;
    std::vector<Facility*> FreeSeats() const;
    bool Serves(const Agent& cook, const Agent& guest) const;
    Agent* FindCook(const Agent& guest) const;
    template <class Test>
    void EraseOrders(Test test);
    void FindNextId();
    // The part-timer fills in at several stations at once, and several guests of a kind may come.
    // One of those looks like himself, the others like people without a name while there are some.
    void GiveLooks(Agent& person) const;

    struct PlatePlace;
    void PersonFields(FieldStream& fields, Agent& person);
    void ReservationFields(FieldStream& fields, Agent& person);
    void SeenFields(FieldStream& fields, Agent& person) const;
    void PersonField(FieldStream& fields, const List& list, Link<Agent>& person);
    void PieceField(FieldStream& fields, Link<Facility>& piece);
    void HeldPlateField(FieldStream& fields, Link<Plate>& plate);
    void OrderFields(FieldStream& fields, Order& order);

    Shop shop;
    List persons;
    std::array<List, Agent::GroupCount> byGroup;
    std::vector<Link<Agent>> waitingForSeat;
    DeferredActions lateLinks;  // to what is read later
};

}  // namespace heron
