/*
 * Keeps everybody in the shop, steps them once a tick, and answers questions about guests, staff,
 * seats and orders. Each person is owned by two lists, persons and byGroup, which have to change
 * together; other places hold links that can be lost, so losses are noticed before a person steps.
 * An order comes in without a cook, StepOrders gives it one and passes it on when he can no longer
 * serve, and EraseOrders takes it out and frees its plate.
 */
#include "game/characters/people.h"

#include <algorithm>
#include <exception>
#include <limits>

#include "framework/core/maths/geometry.h"
#include "game/characters/action.h"
#include "game/characters/staff.h"
#include "game/characters/walking.h"
#include "game/data/furniture_type.h"
#include "game/data/notices.h"
#include "game/data/record_keeper.h"

namespace heron {

namespace {

// Compares addresses, not contents. It keeps a reference, so `thing` has to live as long as the
// test is used.
template <class T>
auto Is(const T& thing) {
    return [&thing](const auto& other) { return other.get() == &thing; };
}

bool Stays(const Agent& guest, int32_t phase) {
    return guest.phase == phase && guest.HasFlag(Agent::TurnedIn) &&
           !guest.HasFlag(Agent::IsLeaving);
}

}  // namespace

// The three callbacks capture `this`, and shop refers back to it, so the object must not move, nor
// go while the map or the dishes may still call. Workers are looked up among all persons, guests
// only among the guests.
People::People(StateWords& words, EventLog& events, Notices& notices, GameCalendar& calendar,
               Accounts& accounts, RecordKeeper& keeper, Dishes& dishes, MapGrid& map,
               Rating& rating, RandomSource& random)
    : shop{words,  events, notices, calendar, accounts, keeper.records,
           keeper, dishes, map,     rating,   random,   *this} {
    map.workerField = [this](FieldStream& fields, Link<Agent>& worker) {
        PersonField(fields, persons, worker);
    };
    map.guestField = [this](FieldStream& fields, Link<Agent>& guest) {
        PersonField(fields, Guests(), guest);
    };
    dishes.onDiscard = [this](const DishPtr& dish) { CancelOrders(dish); };
}

void People::Reset() {
    persons.clear();
    byGroup = {};
    waitingForSeat.clear();
    orders.clear();
    claims.clear();
    sparks.clear();
    lateLinks.Clear();
    isInventing = false;
}

// ---- Who is there ----

Agent& People::SpawnAgent(Agent::Group group, CharacterId character) {
    const auto person = std::make_shared<Agent>(group, shop.records.characters[character],
                                                shop.words[StateWord::NextPersonId]);
    person->seenFlags.resize(shop.records.furniture.size());
    person->RecordTrail();
    // He is not in byGroup yet, so GiveLooks does not count him among the others.
    GiveLooks(*person);
    persons.push_back(person);
    byGroup[group].push_back(person);
    FindNextId();
    return *person;
}

void People::GiveLooks(Agent& person) const {
    const std::vector<CharacterId>& others = person.Record(shop.records).standIns;
    const auto seen = [&](CharacterId looks) {
        return std::ranges::count(byGroup.at(person.group), looks,
                                  [](const auto& other) { return other->looks; });
    };
    person.looks = person.typeIndex;
    for (size_t i = 0; i < others.size(); i++) {
        const CharacterId other = others[(static_cast<size_t>(person.id) + i) % others.size()];
        person.looks = seen(other) < seen(person.looks) ? other : person.looks;
    }
}

// Ids of those who have left come back when all others have been used.
void People::FindNextId() {
    int32_t& next = shop.words[StateWord::NextPersonId];
    do {
        // Ids run from 0 to one below the maximum: the highest one plus 1 gives 0 again, so the
        // sum cannot overflow.
        next = (next + 1) % std::numeric_limits<int32_t>::max();
    } while (FindPerson(next));
}

// Gives back whatever he holds, his plate, activity, station, order and place among the waiting,
// while he is still in the lists. Only then is he taken out of both, and `last` keeps the
// reference valid until the end.
void People::RemovePerson(Agent& person) {
    const std::shared_ptr<Agent> last = person.shared_from_this();  // until all is done
    person.DropPlate(shop);
    ReleaseActivity(person, shop);
    person.activity = Agent::Removed;
    // The station may have another worker by now, who must keep it.
    if (person.seat && person.seat->worker == &person) {
        person.seat->worker = nullptr;
    }
    EndOrder(person);
    StopWaitingForSeat(person);
    std::erase_if(persons, Is(person));
    std::erase_if(byGroup.at(person.group), Is(person));
}

Agent* People::FindPerson(int32_t id) const {
    const auto found =
        std::ranges::find(persons, id, [](const auto& person) { return person->id; });
    return found == persons.end() ? nullptr : found->get();
}

// ---- A tick ----

void People::StepPersons() {
    claims.clear();
    std::vector<Agent*> gone;
    // Backwards by index, so that whoever is added at the end during the tick is not stepped yet
    // and does not disturb the round. Those who are finished are removed after it, for the same
    // reason.
    for (size_t i = persons.size(); i > 0; i--) {
        Agent& person = *persons[i - 1];
        if (!StepPerson(person)) {
            gone.push_back(&person);
        }
    }
    for (Agent* person : gone) {
        RemovePerson(*person);
    }
}

// One person's trouble must not stop a player's shop: he leaves it, and the log tells why.
bool People::StepPerson(Agent& person) {
    // Read before the step, which may change his actions, so that the log can name the one that he
    // began the tick with.
    const int32_t action = person.ActionCode();
    try {
        NoticeLosses(person);
        return person.Step(shop) && person.DecideNext(shop);
    } catch (const std::exception& error) {
        // Without a handler the error goes on to the caller. With one, the person is reported and
        // false has StepPersons remove him.
        if (!surviveError) {
            throw;
        }
        person.AddStatusRow(action);
        const std::string where = person.Record(shop.records).name + " " + person.DescribeStatus();
        shop.notices.AppendLog("Removed " + where + ": " + error.what() + "\n");
        surviveError(where, error);
        return false;
    }
}

// The player can take away anything at any time, also what people sit on.
void People::NoticeLosses(Agent& person) {
    if (!person.IsGuest()) {
        NoticeLostStation(person);
        return;
    }
    // A seat that is still there but no longer serves counts as lost too. A guest who has no seat
    // has lost none.
    const bool seatIsLost =
        person.nextTarget.IsLost() || (person.nextTarget && !person.nextTarget->IsServing());
    if (!seatIsLost && !person.target.IsLost()) {
        return;
    }
    // Only a guest on an errand whose seat is still good may stay when his target vanishes. Others
    // leave.
    if (seatIsLost || !person.HasFlag(Agent::OnErrand)) {
        Leave(person, shop);
        return;
    }
    person.ClearActions();
    ReleaseActivity(person, shop);
    person.target = nullptr;
    person.SetActivity(Agent::OnTheWay, shop);  // next he goes back to his seat
}

void People::NoticeLostStation(Agent& employee) {
    if (!employee.seat.IsLost() && !employee.seatPart.IsLost() && !employee.target.IsLost()) {
        return;
    }
    // Whichever link was lost, he drops what he was doing and what he carried; only then is it
    // settled whether he still has a station.
    employee.ClearActions();
    employee.DropPlate(shop);
    employee.target = nullptr;
    if (employee.seatPart.IsLost()) {
        employee.seatPart = nullptr;
    }
    if (employee.seat.IsLost()) {
        // A station that was moved has kept him.
        const auto& pieces = shop.map.PlacedObjects();
        // The piece still names its worker after a move, although his own link to it is broken, so
        // the link is restored from that side. If no piece names him, he has no station.
        const auto moved = std::ranges::find_if(
            pieces, [&](const auto& piece) { return piece->worker == &employee; });
        employee.seat = moved == pieces.end() ? nullptr : moved->get();
        // His target and place are set again only when he still stands on the piece. At home or
        // elsewhere he just gets the station back.
        if (employee.seat && employee.activity != Agent::AtHome &&
            employee.seat->Covers(employee.Cell())) {  // it was only turned, and he turns with it
            employee.target = employee.seat;
            employee.SetSeat(employee.seat->FindPlace(Place::ForStaff));
        }
    }
}

std::vector<IntPoint> People::WalkersAtDoors() const {
    std::vector<IntPoint> points;
    for (const std::shared_ptr<Agent>& person : persons) {
        if (person->HasFlag(Agent::TurnedIn)) {
            points.push_back(person->Position());
        }
    }
    return points;
}

// ---- Counting ----

template <class Test>
int People::CountGuests(Test test) const {
    return static_cast<int>(std::ranges::count_if(
        Guests(), [&](const std::shared_ptr<Agent>& guest) { return test(*guest); }));
}

// A reservation type of -1 means that he has none. Mode -1 counts every mode, and `except` leaves
// out one guest, for instance the one who asks.
int People::CountWaiting(const Facility& piece, int mode, const Agent* except) const {
    return CountGuests([&](const Agent& guest) {
        return guest.reservation.type != -1 && &guest != except &&
               (mode == -1 || guest.reservation.mode == mode) && guest.target == &piece;
    });
}

int People::CountActiveCustomers() const {
    return CountGuests([](const Agent& guest) {
        // Unlike CountGuestsInRestaurant this also counts those who have not turned in yet, and
        // those who came over.
        return guest.phase == Agent::InRestaurant && !guest.HasFlag(Agent::IsLeaving);
    });
}

int People::CountGuestsInRestaurant() const {
    return CountGuests([](const Agent& guest) {
        return Stays(guest, Agent::InRestaurant) && !guest.HasFlag(Agent::CameOver);
    });
}

int People::CountGuestsWhoCameOver() const {
    return CountGuests([](const Agent& guest) {
        return Stays(guest, Agent::InRestaurant) && guest.HasFlag(Agent::CameOver);
    });
}

int People::CountGuestsAtAmusements() const {
    return CountGuests([](const Agent& guest) { return Stays(guest, Agent::AtAmusement); });
}

int People::CountCustomersAtChain(const Facility& lane, bool seatedOnly) const {
    return CountGuests([&](const Agent& guest) {
        const Facility* seat = guest.nextTarget.Get();
        // Somebody on an errand keeps his seat, so he counts for the chain unless only those
        // seated are asked for.
        const bool counts =
            guest.activity == Agent::AtLane || (!seatedOnly && guest.HasFlag(Agent::OnErrand));
        return counts && seat && seat->counter->chain == lane.counter->chain;
    });
}

int People::CountGuestsOnFloor() const {
    return CountGuests(
        [this](const Agent& guest) { return shop.map.CellSpan().Holds(guest.Cell()); });
}

int People::CountStaffOnFloor() const {
    return static_cast<int>(std::ranges::count_if(Staff(), [this](const auto& employee) {
        return employee->activity != Agent::AtHome && shop.map.CellSpan().Holds(employee->Cell());
    }));
}

int32_t People::SumPlacedObjectScore() const {
    int32_t sum = 0;
    for (const std::shared_ptr<Agent>& guest : Guests()) {
        const Facility* piece = shop.map.cells.FacilityAt(guest->Cell());
        if (piece && guest->HasFlag(Agent::TurnedIn) && !guest->HasFlag(Agent::IsLeaving)) {
            // Added for each guest, so a piece with two guests on it counts twice.
            sum += piece->Stat(FurnitureType::Fun) + piece->Stat(FurnitureType::Quality);
        }
    }
    return sum;
}

bool People::IsFirstWaitingForPlate(const List& people) {
    return !people.empty() && people.front()->target && people.front()->nextTarget &&
           people.front()->Doing<act::AwaitOrder>();
}

// ---- Seats ----

int People::CountSeats() const {
    return static_cast<int>(std::ranges::count_if(shop.map.FacilitiesOfGroup(FurnitureType::Lane),
                                                  &Facility::IsServing));
}

std::vector<Facility*> People::FreeSeats() const {
    // Sorted once, so that each lane needs only a binary search. Guests without a seat add null,
    // which matches no lane.
    std::vector<const Facility*> taken;
    for (const std::shared_ptr<Agent>& guest : Guests()) {
        taken.push_back(guest->nextTarget.Get());
    }
    std::ranges::sort(taken);
    std::vector<Facility*> seats = shop.map.FacilitiesOfGroup(FurnitureType::Lane);
    std::erase_if(seats, [&](const Facility* lane) {
        return !lane->IsServing() || std::ranges::binary_search(taken, lane);
    });
    return seats;
}

bool People::IsSeatFree(const Facility& lane, const Agent& guest) const {
    return lane.IsServing() && std::ranges::none_of(Guests(), [&](const auto& other) {
               // The seat that he holds himself counts as free for him.
               return other.get() != &guest && other->nextTarget == &lane;
           });
}

Facility* People::FindNearest(const Agent& person, const std::vector<Facility*>& pieces) {
    return FindBest(person, pieces, [](const Facility&, int32_t steps) { return steps; });
}

// One search from the person serves all pieces: each is then scored by the steps to the nearest
// cell beside it, the cost divided by 10. A piece out of reach gets the highest number, which is
// never below `lowest`, so the result is null when none can be reached. On a tie the earlier piece
// stays. The nodes belong to the shared search, so `score` must not start another.
Facility* People::FindBest(const Agent& person, const std::vector<Facility*>& pieces,
                           const Score& score) {
    if (pieces.empty()) {
        return nullptr;
    }
    Facility* best = nullptr;
    int32_t lowest = std::numeric_limits<int32_t>::max();
    const PathNodes& nodes = shop.map.ways.FindPath(shop.map.cells.Clamp(person.Cell()));
    for (Facility* piece : pieces) {
        const PathNode* beside = shop.map.ways.NearestRingCell(nodes, piece->anchor);
        const int32_t points = beside ? score(*piece, beside->cost / 10) : lowest;
        if (points < lowest) {
            lowest = points;
            best = piece;
        }
    }
    return best;
}

// Clears out links to people who are gone as well. RemovePerson relies on this, since OfferSeat
// and IsSeatOwed follow the links without asking.
void People::StopWaitingForSeat(const Agent& guest) {
    std::erase_if(waitingForSeat,
                  [&](const Link<Agent>& other) { return !other || other == &guest; });
}

// Gives away one seat at most, to the first in line for whom there is one; somebody further back
// may go first if nothing suits those before him.
void People::OfferSeat() {
    for (const Link<Agent>& waiting : waitingForSeat) {
        Agent& guest = *waiting;
        if (Facility* seat = FindFreeSeat(guest)) {
            StopWaitingForSeat(guest);
            guest.nextTarget = seat;
            guest.ClearActions();
            GoToCell(guest, shop, Agent::ToUse, *seat);
            // Has to return here: StopWaitingForSeat has changed the list that the loop runs over.
            return;
        }
    }
}

bool People::IsSeatOwed() {
    return std::ranges::any_of(waitingForSeat,
                               [this](const Link<Agent>& guest) { return FindFreeSeat(*guest); });
}

// ---- Orders ----

People::Order* People::OrderOf(const Agent& guest) {
    // The pointer leads into `orders`, so it should not be kept once orders are added or erased.
    const auto found =
        std::ranges::find_if(orders, [&](const Order& order) { return order.guest == &guest; });
    return found == orders.end() ? nullptr : &*found;
}

void People::EndOrder(const Agent& guest) {
    EraseOrders([&](const Order& order) { return order.guest == &guest; });
}

void People::CancelOrders(const DishPtr& dish) {
    for (const std::shared_ptr<Agent>& guest : Guests()) {
        const Order* order = OrderOf(*guest);
        // Whoever has a plate, or one made for him, still gets it although the dish is gone. The
        // others lose the order and their actions, and so have to decide anew.
        const bool isOnItsWay = guest->heldPlate || (order && order->plate);
        if (guest->orderedDish == dish && !isOnItsWay) {
            EndOrder(*guest);
            guest->ClearActions();
        }
    }
}

// A plate that is on its way is free for everybody then.
template <class Test>
void People::EraseOrders(Test test) {
    std::erase_if(orders, [&](const Order& order) {
        if (!test(order)) {
            return false;
        }
        if (order.plate) {
            // Otherwise the plate would stay promised to a guest who no longer waits for it.
            order.plate->promisedTo = nullptr;
        }
        return true;
    });
}

// New orders are added at the end, so this is the oldest of his that has no plate yet.
People::Order* People::OpenOrderFor(const Agent& cook) {
    const auto found = std::ranges::find_if(
        orders, [&](const Order& order) { return order.cook == &cook && !order.plate; });
    return found == orders.end() ? nullptr : &*found;
}

// Whether he works at the lane before the guest.
bool People::Serves(const Agent& cook, const Agent& guest) const {
    const bool works = cook.activity == Agent::AtStation || cook.activity == Agent::StandingBy;
    const Facility* seat = guest.nextTarget.Get();
    const Facility* station = cook.seat.Get();
    const Facility* lane =
        works && station && station->IsStation() ? shop.map.lanes.CounterOf(*station) : nullptr;
    // The whole chain counts, not just the piece before his station: a plate put on it anywhere
    // can come round to the guest.
    return seat && lane && lane->counter->chain == seat->counter->chain;
}

// Of those who can, the cook who has the fewest orders.
Agent* People::FindCook(const Agent& guest) const {
    // Counts all orders in a cook's name, also those whose plate is already made. On a tie the
    // first of the staff is taken. Null when nobody serves this guest; the order then stays open
    // and is tried again at the next call.
    Agent* best = nullptr;
    ptrdiff_t fewest = 0;
    for (const std::shared_ptr<Agent>& cook : Staff()) {
        if (!Serves(*cook, guest)) {
            continue;
        }
        const auto count = std::ranges::count_if(
            orders, [&](const Order& order) { return order.cook == cook.get(); });
        if (!best || count < fewest) {
            best = cook.get();
            fewest = count;
        }
    }
    return best;
}

void People::StepOrders() {
    // Has to come first: the loop below follows order.guest without asking whether he is still
    // there.
    EraseOrders(
        [](const Order& order) { return !order.guest || !order.guest->Doing<act::AwaitOrder>(); });
    for (Order& order : orders) {
        const bool isOnLane = order.plate && order.plate->state == Plate::Riding;
        // A plate that rides needs no cook any more, so it stays promised even if he has gone
        // home.
        if (isOnLane || (order.cook && Serves(*order.cook, *order.guest))) {
            continue;
        }
        // Whoever goes home or invents a dish leaves it to the others. What he has made stays in
        // his station, for anybody.
        if (order.plate) {
            order.plate->promisedTo = nullptr;
            order.plate = nullptr;
        }
        order.cook = FindCook(*order.guest);
    }
}

// ---- The end of the business day ----

void People::SendStaffHome() {
    for (const std::shared_ptr<Agent>& employee : Staff()) {
        if (employee->activity != Agent::AtHome) {
            FinishShift(*employee, shop, true);
        }
    }
}

bool People::IsStaffAtHome() const {
    return std::ranges::all_of(Staff(), [](const std::shared_ptr<Agent>& employee) {
        return employee->activity == Agent::AtHome;
    });
}

void People::CallLastOrders() {
    // A window of 240 by 216 pixels around the point in ViewX and ViewY: 120 to either side, 108
    // up and down.
    constexpr IntRect View{-120, -108, 240, 216};
    std::vector<Agent*> here;
    std::vector<Agent*> inView;
    for (const std::shared_ptr<Agent>& employee : Staff()) {
        if (employee->activity == Agent::AtHome || employee->activity == Agent::Resting) {
            continue;
        }
        here.push_back(employee.get());
        const IntPoint point{employee->Position().x - shop.words[StateWord::ViewX],
                             employee->Position().y - shop.words[StateWord::ViewY]};
        if (Geometry::PointInRect(point, View)) {
            inView.push_back(employee.get());
        }
    }
    // One who is seen is enough; out of sight every tenth says it.
    std::vector<Agent*>& callers = inView.empty() ? here : inView;
    // Out of sight, 25 people give 2 callers and 7 still give 1. With nobody here the list is
    // empty and the loop does not run.
    size_t count = inView.empty() ? std::max<size_t>(1, here.size() / 10) : 1;
    for (; count > 0 && !callers.empty(); count--) {
        const auto caller =
            callers.begin() + shop.random.NextInt(static_cast<int32_t>(callers.size()));
        (*caller)->ShowBalloon(Balloon::LastOrders, 40);
        // Taken out, so that nobody is drawn twice.
        callers.erase(caller);
    }
}

}  // namespace heron
