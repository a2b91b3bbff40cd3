/*
 * Keeps the list of employees and gives them their places. Hiring, dismissing and the first cook's
 * welcome change the list; AssignWorker keeps a station's worker and that person's seat pointing
 * at each other, and ServeStations finds people for stations that are finished. An employee is on
 * the list whether or not he has an agent in the shop, so whoever uses FindAgent has to expect
 * none. Somebody who is lent out stays on the list, and only the state in his record tells.
 */
#include "game/simulation/employees.h"

#include <algorithm>
#include <array>
#include <span>

#include "framework/data/codec/data_format_exception.h"
#include "game/characters/map/map_grid.h"
#include "game/characters/people.h"
#include "game/data/furniture_type.h"
#include "game/data/notices.h"
#include "game/data/record_keeper.h"
#include "game/simulation/campaigns.h"

namespace heron {

namespace {

// The sum of values from high to low, each counted with its weight in percent; the last weight is
// for all further ones.
int32_t WeightedSum(std::vector<int32_t> values, std::span<const int32_t> weights) {
    // Each share is rounded down by itself: 60, 40, 20 and 10 with weights of 100, 50 and 25 give
    // 60 + 20 + 5 + 2 = 87. No values give 0, but there has to be at least one weight.
    std::ranges::sort(values, std::greater<>());
    int32_t sum = 0;
    for (size_t i = 0; i < values.size(); i++) {
        sum += weights[std::min(i, weights.size() - 1)] * values[i] / 100;
    }
    return sum;
}

// Somebody always fills in here.
bool IsNeverEmpty(const Facility& piece) {
    return piece.type == FurnitureType::Reception ||
           (piece.IsStation() && !piece.Record().NeedsOwnCook());
}

}  // namespace

bool Employees::IsEmployed(CharacterId character) const {
    return std::ranges::find(list, character) != list.end();
}

bool Employees::IsFull() const {
    return static_cast<int32_t>(list.size()) >= shop.words[StateWord::StaffLimit];
}

// ---- Coming and going ----

bool Employees::LooksForWork(const CharacterRecord& record) const {
    return record.HasFlag(CharacterRecord::Applicant) && !record.IsLocked() &&
           !IsEmployed(record.id);
}

std::vector<CharacterId> Employees::PickCandidates(int32_t grade, int32_t count) {
    constexpr int32_t Grades = 6;
    // Grades run from 1 to 6. Slots 0 and 7 let the draws one grade below and above go without a
    // check of their own.
    std::array<std::vector<CharacterId>, Grades + 2> byGrade;  // its ends stay empty
    CharacterId anybody;
    for (const CharacterRecord& record : shop.records.characters) {
        if (LooksForWork(record)) {
            byGrade.at(record.Grade()).push_back(record.id);
            anybody = anybody == -1 ? record.id : anybody;
        }
    }

    std::vector<CharacterId> picked;
    const auto draw = [&](int32_t from, int32_t most) {
        std::vector<CharacterId>& people = byGrade.at(from);
        for (; most > 0 && !people.empty(); most--) {
            const auto choice =
                people.begin() + shop.random.NextInt(static_cast<int32_t>(people.size()));
            picked.push_back(*choice);
            // Whoever is drawn leaves the pool, so nobody is picked twice.
            people.erase(choice);
        }
    };
    const auto fifth = [&] {
        // A fifth of the count, with the remainder as a chance: 7 gives 1 and, in 40 of 100 cases,
        // 2.
        return count / 5 + (shop.random.NextInt(100) < count % 5 * 20 ? 1 : 0);
    };
    grade = std::clamp(grade, 1, Grades);
    const int32_t better = fifth();
    const int32_t worse = fifth();
    draw(grade + 1, better);
    draw(grade - 1, worse);
    // The rest comes from the grade asked for and, when that runs dry, from lower ones, but not
    // from higher ones. The result can therefore be shorter than the count.
    for (int32_t from = grade; from > 0; from--) {
        draw(from, count - static_cast<int32_t>(picked.size()));
    }
    if (picked.empty() && anybody != -1) {
        picked = {anybody};  // better somebody than nobody
    }
    return picked;
}

bool Employees::HireStaff(CharacterId character) {
    CharacterRecord& record = Record(character);
    // Buy stands last because it spends the money; no other reason to refuse may come after it.
    if (IsFull() || !LooksForWork(record) || !shop.accounts.Buy(record.hireCost, Account::Staff)) {
        return false;
    }
    list.push_back(character);
    shop.events.SetSubject(character);
    if (record.hireCommands.empty()) {
        // Whoever comes next says something else.
        const auto words = static_cast<int32_t>(list.size() % 3);
        shop.events.PostEvent(GameEvent::Hired + words, record.name);
    } else {
        shop.events.PostScript(ScriptCode(ScriptKind::CharacterHire, character), record.name);
    }
    return true;
}

bool Employees::IsOnlyDeveloper(CharacterId character) const {
    const auto develops = [](const std::shared_ptr<Agent>& person) {
        return static_cast<bool>(person->seatPart);
    };
    const Agent* person = FindAgent(character);
    return person != nullptr && person->seatPart &&
           std::ranges::count_if(shop.people.Staff(), develops) == 1;
}

bool Employees::CanSpare(CharacterId character) const {
    return IsEmployed(character) && Record(character).state != CharacterRecord::Lent &&
           !IsOnlyDeveloper(character);
}

bool Employees::DismissStaff(CharacterId character) {
    if (!CanSpare(character)) {
        return false;
    }
    const CharacterRecord& record = Record(character);
    // He has to be off the list before ServeStations looks for a successor, or he could be given a
    // place again.
    std::erase(list, character);
    shop.events.SetSubject(character);
    if (record.leaveCommands.empty()) {
        // The id picks one of four events in a row, so the same person always gets the same
        // farewell.
        shop.events.PostEvent(GameEvent::Dismissed + character % 4, record.name);
    } else {
        shop.events.PostScript(ScriptCode(ScriptKind::CharacterLeave, character), record.name);
    }
    if (Agent* person = FindAgent(character)) {
        person->ClearActions();
        person->DropPlate(shop);
        if (person->seat) {
            person->seat->worker = nullptr;
        }
        person->seat = nullptr;
        person->seatPart = nullptr;
        // Finds a successor where somebody always fills in. A station that needs its own cook and
        // was finished long ago stays empty.
        ServeStations();
    }
    return true;
}

// ---- Learning ----

void Employees::Lend(CharacterId character) {
    Record(character).state = CharacterRecord::Lent;
    if (Agent* person = FindAgent(character)) {
        // Only his place as a developer is given up. He keeps his seat, so his station is still
        // his when he comes back.
        person->seatPart = nullptr;
    }
}

void Employees::BringBack(CharacterId character) {
    CharacterRecord& record = Record(character);
    record.state = CharacterRecord::Here;
    // The level goes up first, as the skills below are worked out for the new one.
    record.level++;
    for (size_t skill = 0; skill < record.skills.size(); skill++) {
        record.skills[skill] = record.SkillOfLevel(skill);
    }
    record.wage = CharacterRecord::RaisedWage(record.wage);
}

int32_t Employees::TicksAway(CharacterId character) const {
    for (const CampaignRecord& campaign : shop.records.campaigns) {
        if (Campaigns::NeedsHelper(campaign) && campaign.state == CampaignRecord::Running &&
            campaign.lentCharacter == character) {
            // What is left of the campaign: with 300 of 1000 ticks run, 700. An employee whom no
            // running campaign holds is away for 0 ticks.
            return campaign.runTicks - campaign.ticksRun;
        }
    }
    return 0;
}

std::vector<CharacterId> Employees::Lent() const {
    std::vector<CharacterId> away = list;
    std::erase_if(away, [this](CharacterId character) {
        return Record(character).state != CharacterRecord::Lent;
    });
    return away;
}

// ---- Places ----

Agent* Employees::FindAgent(CharacterId character) const {
    const auto& staff = shop.people.Staff();
    const auto found = std::ranges::find(
        staff, character, [](const std::shared_ptr<Agent>& person) { return person->typeIndex; });
    return found == staff.end() ? nullptr : found->get();
}

Agent& Employees::CallAgent(CharacterId character) {
    // Part-timers share one type index, so a search could find one who already works elsewhere.
    // Each call makes a new one instead.
    Agent* person = character == CharacterRecord::PartTimer ? nullptr : FindAgent(character);
    if (person == nullptr) {
        person = &shop.people.SpawnAgent(Agent::Staff, character);
        person->activity = Agent::AtHome;
    } else if (!person->seat && !person->seatPart) {
        person->ClearActions();  // he was leaving, since there was nothing to do for him
    }
    return *person;
}

CharacterId Employees::FindFreeEmployee() const {
    CharacterId best;
    // Starts at 0, so somebody with neither skill is passed over. Only a seat makes an employee
    // busy here; a developer without a station counts as free.
    int32_t highest = 0;
    for (const CharacterId character : list) {
        const CharacterRecord& record = Record(character);
        const Agent* person = FindAgent(character);
        const int32_t score =
            record.skills[CharacterRecord::Cooking] + record.skills[CharacterRecord::Speed];
        if (record.state == CharacterRecord::Here && !(person != nullptr && person->seat) &&
            score > highest) {
            best = character;
            highest = score;
        }
    }
    return best;
}

void Employees::FindWorker(Facility& station) {
    CharacterId character = FindFreeEmployee();
    if (character == -1 && IsNeverEmpty(station)) {
        character = CharacterRecord::PartTimer;
    }
    if (character != -1) {
        AssignWorker(station, character);
    }
}

void Employees::AssignWorker(Facility& station, CharacterId character) {
    Agent* before = station.worker.Get();
    if (before != nullptr && before->typeIndex == character) {
        return;
    }
    Agent& person = CallAgent(character);
    // Read before anybody moves, because the one who is replaced takes over this station. If A is
    // sent from the first station to B's second one, B goes to the first; if A had none, B is left
    // without a station.
    Facility* otherStation = person.seat.Get();
    const auto seat = [this](Agent* worker, Facility* place) {
        if (worker != nullptr) {
            worker->seat = place;
            // Somebody who is inventing or at home goes on with that; the new station does not
            // interrupt him.
            if (worker->activity != Agent::Inventing && worker->activity != Agent::AtHome) {
                worker->ClearActions();
                worker->DropPlate(shop);
            }
        }
        if (place != nullptr) {
            place->worker = worker;
        }
    };
    seat(before, otherStation);
    seat(&person, &station);
}

void Employees::ServeStations() {
    // Stations with a cook of their own are looked at only among the pieces just finished. They
    // come first, so free employees go to them before the loop below hands out the others.
    for (Facility* piece : shop.map.TakeFinished()) {
        if (piece->Record().NeedsOwnCook() && !piece->worker) {
            FindWorker(*piece);
        } else if (piece->type == FurnitureType::TestKitchen) {
            // This can put the first employee on the list, who is then free for the loop below.
            WelcomeFirstCook();
        }
    }
    for (const std::shared_ptr<Facility>& piece : shop.map.PlacedObjects()) {
        if (IsNeverEmpty(*piece) && piece->IsFinished() && !piece->worker) {
            FindWorker(*piece);
        }
    }
}

bool Employees::AreLastCooks(const std::vector<CharacterId>& people) const {
    bool isOneOfThem = false;
    for (const std::shared_ptr<Facility>& piece : shop.map.PlacedObjects()) {
        const Agent* cook = piece->worker.Get();
        // Developers and those who are lent out do not cook now, so their stations count neither
        // way.
        if (piece->Record().group != FurnitureType::Station || cook == nullptr || cook->seatPart ||
            Record(cook->typeIndex).state == CharacterRecord::Lent) {
            continue;
        }
        if (std::ranges::count(people, cook->typeIndex) == 0) {
            return false;
        }
        isOneOfThem = true;
    }
    // False as well when nobody cooks at all.
    return isOneOfThem;
}

void Employees::WelcomeFirstCook() {
    std::vector<CharacterId> cooks;
    for (const CharacterRecord& record : shop.records.characters) {
        if (record.HasFlag(CharacterRecord::FirstCook)) {
            cooks.push_back(record.id);
        }
    }
    // Happens once, as OwnDishes is posted below and checked here. This way onto the list takes no
    // money and does not ask for the staff limit.
    if (!list.empty() || cooks.empty() || shop.events.EventSeen(GameEvent::OwnDishes)) {
        return;
    }
    const CharacterId cook =
        cooks[static_cast<size_t>(shop.random.NextInt(static_cast<int32_t>(cooks.size())))];
    list.push_back(cook);
    shop.keeper.SetState(Record(cook), CharacterRecord::Here);
    shop.events.SetSubject(cook);
    shop.events.PostEvent(GameEvent::CookAtDoor, Record(cook).profile);
    shop.events.PostEvent(GameEvent::OwnDishes);
}

void Employees::WelcomeNightVisitor(SaveIndex& index) {
    const CharacterId visitor = shop.records.nightVisitor;
    // A negative id means that there is no such visitor. He has to be locked still, and SetState
    // below ends that, so he comes only once; besides, it takes a stone heron on the map and a
    // time outside opening hours.
    if (visitor < 0 || !Record(visitor).IsLocked() || !shop.calendar.IsOffHours() ||
        shop.events.EventSeen(GameEvent::NightVisitor) ||
        shop.map.FacilitiesOfKind(FurnitureType::StoneHeron).empty()) {
        return;
    }
    shop.events.SetSubject(visitor);
    shop.events.PostEvent(GameEvent::NightVisitor, Record(visitor).name);
    shop.keeper.SetState(Record(visitor), CharacterRecord::Here);
    index[IndexWord::VisitorFound] = 1;
    index.Write();
}

// ---- Together ----

int32_t Employees::TeamScore(const std::vector<CharacterId>& characters,
                             CharacterRecord::Skill skill) const {
    std::vector<int32_t> values;
    for (const CharacterId character : characters) {
        values.push_back(Record(character).skills[skill]);
    }
    return WeightedSum(std::move(values), std::array{100, 50, 25});
}

int32_t Employees::TeamRating() const {
    std::vector<int32_t> values;
    for (const CharacterId character : list) {
        values.push_back(Record(character).skills[CharacterRecord::Cooking]);
    }
    // The whole list counts, with those who are lent out. Cooking skills of 100 and 50 give 100 +
    // 40 = 140, and a fifth of that is 28.
    return WeightedSum(std::move(values), std::array{100, 80, 30, 10}) / 5;
}

std::vector<SavedSection> Employees::Sections() {
    return {
        {15, [this](FieldStream& fields) {
             const auto last = static_cast<int64_t>(shop.records.characters.size()) - 1;
             // The range ends at the last character, so that no id points past the records.
             fields.List(list, [&](CharacterId& character) { fields.Int32(character, {0, last}); });
             // Sorting brings equal ids together. It is done on a copy because the order of the
             // list settles ties, as in FindFreeEmployee.
             std::vector<CharacterId> sorted = list;
             std::ranges::sort(sorted);
             if (std::ranges::adjacent_find(sorted) != sorted.end()) {
                 throw DataFormatException("somebody is employed twice");
             }
         }}};
}

}  // namespace heron
