/*
 * Leads the shop through its phases and sets how much game time a step takes. The phase is kept in
 * the shop's state words and goes round from BeforeOpening to Open, Closing, Closed and back, with
 * at most one change in a call of Advance. TicksOfStep reads the same phase, so a change of phase
 * can also change the speed of the clock. At closing time the clock can stand still while people
 * leave, and a count of steps limits that wait.
 */
#include "game/simulation/business_day.h"

#include "game/characters/map/map_grid.h"
#include "game/characters/people.h"
#include "game/characters/rating.h"
#include "game/data/character_record.h"
#include "game/data/furniture_type.h"
#include "game/data/notices.h"
#include "game/data/script_forms.h"
#include "game/data/shop_text.h"

namespace heron {

namespace {

// Clock times are in seconds, but steps are measured in ticks, four to a second as EndsWithin
// reckons. A Slow step is thus 30 seconds on the clock, a Fast one 2 minutes and a Night one 10
// minutes.
constexpr int32_t Hour = 3600;

// Ticks after which the clock waits no longer.
constexpr int32_t LongestWaitForGuests = 1200;
constexpr int32_t LongestWaitForStaff = 200;

// Game time of a step.
constexpr int32_t Slow = 120;
constexpr int32_t Fast = 480;
constexpr int32_t Night = 2400;

int32_t TicksAt(int32_t clockTime) {
    return clockTime >= 11 * Hour && clockTime < 23 * Hour ? Slow : Fast;
}

}  // namespace

int32_t BusinessDay::TicksOfStep() const {
    if (Phase() == Closed) {
        return Night;
    }
    // Once the season hour has started again from a low value, the clock stands still until the
    // shop has closed, so that the next opening hour is not passed with guests inside.
    // BeforeOpening is left out: with steps of 0 ticks it could not reach its opening hour.
    if (Phase() != BeforeOpening && shop.calendar.IsClosingTime()) {
        return shop.calendar.GetSeasonHour() < GameCalendar::OpeningHour ? 0 : Slow;
    }
    return TicksAt(shop.calendar.GetClockTime());
}

bool BusinessDay::EndsWithin(int32_t steps) const {
    if (!shop.calendar.EndsWithin(GameCalendar::TicksPerMonth)) {  // no work takes longer
        return false;
    }
    int32_t ticks = 0;
    for (int32_t i = 0; i <= steps; i++) {  // in the very last one nobody works any more
        // Each step is added at the speed of the hour it falls in, and the clock wraps at
        // midnight. From 22:59:30 with steps = 1, the first adds 120 ticks, which leads to
        // 23:00:00, and the second 480, together 600.
        ticks += TicksAt((shop.calendar.GetClockTime() + ticks / 4) % GameCalendar::SecondsPerDay);
    }
    return shop.calendar.EndsWithin(ticks);
}

int64_t BusinessDay::MonthlyUpkeep() const {
    int64_t sum = 0;
    for (const std::shared_ptr<Facility>& piece : shop.map.PlacedObjects()) {
        sum += piece->Record().upkeep;
    }
    return sum;
}

int64_t BusinessDay::MonthlyWages(const std::vector<CharacterId>& employees) const {
    int64_t sum = 0;
    for (const CharacterId character : employees) {
        sum += shop.records.characters[character].wage;
    }
    return sum;
}

void BusinessDay::PayMonthlyCosts(const TimeStep& step, const std::vector<CharacterId>& employees) {
    // The moment is 3600 + 2700 = 6300 seconds, a quarter to two at night.
    if (!step.PassedClock(Hour + Hour * 3 / 4)) {
        return;
    }
    const int64_t upkeep = MonthlyUpkeep();
    const int64_t wages = MonthlyWages(employees);
    if (upkeep + wages > 0) {
        // Nothing is booked here. The amounts travel as negative numbers in a command that goes
        // with the news, each followed by its account.
        shop.notices.PostNews({Command::BookAll, static_cast<int32_t>(-upkeep),
                               static_cast<int32_t>(Account::Building),
                               static_cast<int32_t>(-wages), static_cast<int32_t>(Account::Staff)},
                              Notices::General, {});
    }
}

// ---- The phases ----

void BusinessDay::Enter(BusinessPhase phase) {
    shop.words[StateWord::Phase] = phase;
    // Both waits use this count. Setting it back gives the staff their full time, however long the
    // guests have taken.
    shop.words[StateWord::ClosingSteps] = 0;
}

void BusinessDay::Advance(const TimeStep& step) {
    switch (Phase()) {
        case BeforeOpening:
            // Compares with >= and not for the exact moment, since a step can jump past it.
            if (shop.calendar.GetSeasonTime() >= GameCalendar::OpeningHour * Hour) {
                OpenShop();
            }
            break;
        case Open:
            WaitForGuests(step);
            break;
        case Closing:
            WaitForStaff();
            break;
        default:
            // Half an hour before opening the Night steps end, so the clock does not rush through
            // the opening hour.
            if (step.PassedSeasonTime(GameCalendar::OpeningHour * Hour - Hour / 2)) {
                Enter(BeforeOpening);
                shop.notices.RequestMapRedraw();
            }
    }
}

void BusinessDay::OpenShop() {
    Enter(Open);
    const int32_t month = shop.words[StateWord::Month];
    // Adding 11 and taking the rest by 12 gives the month before: 5 becomes 4, and 0 becomes 11.
    const bool isFirstOfSeason =
        GameCalendar::SeasonOfMonth(month) != GameCalendar::SeasonOfMonth((month + 11) % 12);
    shop.accounts.BeginBusinessDay(isFirstOfSeason);
    shop.dishes.BeginBusinessDay();
    shop.map.lanes.BeginBusinessDay();
    shop.words[StateWord::UnusedDayCountA] = 0;
    shop.words[StateWord::UnusedDayCountB] = 0;
    shop.notices.PlaySound(Notices::OpenBell);
}

void BusinessDay::WaitForGuests(const TimeStep& step) {
    if (!shop.calendar.IsClosingTime()) {
        return;
    }
    // The count rises only in steps without game time, because the right side is not evaluated
    // otherwise. After the limit the removal is repeated in each such step until the floor is
    // empty; the check below can then close the shop in the same call.
    if (step.ticks == 0 && ++shop.words[StateWord::ClosingSteps] >= LongestWaitForGuests) {
        RemoveGuestsInside();
    }
    if (shop.people.CountGuestsOnFloor() > 0) {
        return;
    }
    Enter(Closing);
    shop.events.PostFirst(
        GameEvent::FirstClosing,
        JoinValues({std::to_string(shop.words[StateWord::SeasonDishes]),
                    shop.accounts.FormatMoney(shop.words[StateWord::SeasonMoney])}));
    shop.people.SendStaffHome();
}

void BusinessDay::RemoveGuestsInside() {
    // A list of its own, which stays whole and keeps the guests alive while RemovePerson takes
    // them out. Guests whose cell lies outside the map's span are left alone.
    const People::List guests = shop.people.Guests();
    for (const std::shared_ptr<Agent>& guest : guests) {
        if (shop.map.CellSpan().Holds(guest->Cell())) {
            shop.people.RemovePerson(*guest);
        }
    }
}

void BusinessDay::WaitForStaff() {
    // Unlike the wait for guests, this counts steps with game time too. On the 200th the employees
    // are put at home, so that the check below no longer has to wait for their way there.
    if (++shop.words[StateWord::ClosingSteps] >= LongestWaitForStaff) {
        for (const std::shared_ptr<Agent>& employee : shop.people.Staff()) {
            employee->ClearActions();
            employee->SetActivity(Agent::AtHome, shop);
            employee->DropPlate(shop);
        }
    }
    if (!shop.people.IsStaffAtHome()) {
        return;
    }
    Enter(Closed);
    shop.rating.EndCrowd();
    shop.map.lanes.ClearForNight();
    shop.dishes.StoreForMorning(static_cast<size_t>(shop.map.StoragePlaces()));
    shop.notices.PlaySound(Notices::CloseBell);
    shop.notices.RequestMapRedraw();
}

}  // namespace heron
