/*
 * Carries the one contest the shop can be in from entry to prize. Enter stores its id, the months
 * to wait and a copy of the dish; CountMonths counts down, BeginContest sends a cook and has
 * ContestStage decide everything at once, FinishShow turns the place into a result, and
 * SettleResult pays it out and clears the entry. Nearly all of this state lives in the shop; only
 * the stage is kept here. The id has to stay set until SettleResult is done, because Entered looks
 * the contest up by it.
 */
#include "game/simulation/contests.h"

#include <algorithm>
#include <array>
#include <utility>

#include "game/characters/rating.h"
#include "game/data/character_record.h"
#include "game/data/contest_record.h"
#include "game/data/game_tables.h"
#include "game/data/menu_mode.h"
#include "game/data/notices.h"
#include "game/data/script_forms.h"
#include "game/data/shop_text.h"

namespace heron {

namespace {

constexpr int32_t Hour = 3600;
constexpr int32_t BeginsAt = 9 * Hour;
constexpr int32_t MonthsBefore = 1;
// These months run only after the result is settled, since CountMonths leaves them alone while a
// contest is entered. A dish entered in March competes in April, and entries open again in July.
constexpr int32_t MonthsBetween = 3;
constexpr int32_t NoContest = -1;
// The result word holds the shop's place, 0 for a victory. Values below 0 are no places, which
// IsThere relies on.
constexpr int32_t NoResult = -1;
constexpr int32_t Won = 0;
constexpr int32_t NobodyWent = -99;
constexpr int32_t NoReminder = -1;

bool IsOpen(const ContestRecord& contest) {
    return contest.state == ContestRecord::Unlocked;
}

// What the judges missed most in a dish that lost.
const char* MissedIn(const Dish& dish, const ContestRecord& contest, const RecordTables& records) {
    constexpr std::array<const char*, DishValueCount> Missed = {
        "The judges missed some taste.", "The judges missed something to look at.",
        "The judges missed a good smell.", "The judges were still hungry."};
    // The broadest reason comes first. Single values are compared only when the dish is near
    // enough and at least one judge likes it.
    if (ContestStage::IsFarBelow(dish, contest)) {
        return "This contest is for far better dishes. Ours was behind in everything.";
    }
    constexpr int32_t Liked = 3;
    const auto likes = [&](CharacterId judge) {
        return dish.likings.at(records.characters[judge].LookIndex()) >= Liked;
    };
    if (std::ranges::none_of(contest.judges, likes)) {
        return "The judges love other dishes. Scroll down on a dish's page to see who loves it.";
    }
    // The more a value counts, and the further it lies behind the dish's best one.
    const int32_t best = std::ranges::max(dish.levels);
    size_t most = 0;
    int32_t lack = 0;
    for (size_t value = 0; value < Missed.size(); value++) {
        const int32_t weight = GameTables::ContestWeights.at(contest.categoryCodes[value]);
        // One is added to the distance so that the best value takes part too; with equal levels
        // the heaviest weight decides. Levels 5, 3, 4, 5 with weights 2, 3, 1, 1 give 2, 9, 2, 1,
        // so the second text is chosen. On a tie the earlier value stays.
        if (const int32_t its = weight * (best + 1 - dish.levels[value]); its > lack) {
            lack = its;
            most = value;
        }
    }
    return Missed[most];
}

}  // namespace

// Needs a contest that is entered, as NoContest is no index.
ContestRecord& Contests::Entered() const {
    return shop.records.contests.at(shop.words[StateWord::Contest]);
}

// ---- Entry ----

bool Contests::IsEntryOpen() const {
    return shop.words[StateWord::Contest] == NoContest && shop.words[StateWord::OfferMonths] <= 0;
}

bool Contests::IsFit(const ContestRecord& contest, const Dish& dish) const {
    return (contest.needContainer == -1 || contest.needContainer == dish.container) &&
           (contest.needIngredient == -1 || dish.Holds(contest.needIngredient));
}

bool Contests::IsTooLate() const {
    // Entries open at the month change that brings OfferMonths to 0, and the contest follows a
    // month later. With 2 months to go, that is the rest of this month and two whole ones; with 0
    // it is the rest of this month alone.
    const int32_t pause = std::clamp(shop.words[StateWord::OfferMonths], 0, MonthsBetween);
    return shop.calendar.EndsWithin(shop.calendar.TicksOfMonthLeft() +
                                    pause * GameCalendar::TicksPerMonth);
}

bool Contests::Enter(ContestId id, const DishPtr& dish) {
    const ContestRecord& contest = shop.records.contests[id];
    // All is checked before anything is written, so a refusal leaves no half entry.
    if (!IsEntryOpen() || contest.IsLocked() || !dish || !IsFit(contest, *dish)) {
        return false;
    }
    shop.words[StateWord::Contest] = id;
    shop.words[StateWord::ContestMonths] = MonthsBefore;
    shop.words[StateWord::OfferMonths] = MonthsBetween;
    shop.words[StateWord::ContestReminder] = NoReminder;
    shop.dishes.contestDish =
        std::make_shared<Dish>(*dish);  // what is changed later comes too late
    shop.events.PostEvent(GameEvent::ContestEntered, dish->name);
    return true;
}

void Contests::CountMonths(const TimeStep& step) {
    if (!step.MonthChanged()) {
        return;
    }
    if (shop.words[StateWord::Contest] != NoContest) {
        int32_t& months = shop.words[StateWord::ContestMonths];
        months = std::max(0, months - 1);
        return;
    }
    int32_t& months = shop.words[StateWord::OfferMonths];
    // The count goes down before IsTooLate reads it, so the question is whether a contest next
    // month would still be in time.
    if (months > 0 && --months == 0 && !IsTooLate() &&
        std::ranges::any_of(shop.records.contests, IsOpen)) {
        shop.notices.PostNews({}, Notices::General, "A contest is open.");
    }
}

void Contests::RemindOfContests(const TimeStep& step) {
    constexpr int32_t Patience = 3;
    int32_t& months = shop.words[StateWord::ContestReminder];
    // The counter stands last so that a month without an open contest does not add to it. Counted
    // from 0, the event comes on the fourth such afternoon, and NoReminder then ends the count.
    if (months != NoReminder && step.PassedClock(16 * Hour) &&
        std::ranges::any_of(shop.records.contests, IsOpen) && ++months > Patience) {
        months = NoReminder;
        shop.events.PostEvent(GameEvent::ContestWaits);
    }
}

void Contests::HoldReview(const TimeStep& step) {
    const int32_t month = step.before.month;
    // Hour / 6 is ten minutes: the review is at 12:10, and the papers below come an hour before
    // it, in August only.
    if ((month == GameCalendar::February || month == GameCalendar::August) &&
        step.PassedClock(12 * Hour + Hour / 6)) {
        shop.events.PostEvent(GameEvent::ReviewHeld);
        shop.notices.OpenNotice({.mode = MenuMode::Review});
    }
    if (month == GameCalendar::August && step.PassedClock(11 * Hour + Hour / 6)) {
        shop.events.PostEvent(GameEvent::SummerPapers);
    }
}

// ---- The day ----

int32_t Contests::TicksLeft() const {
    constexpr int32_t TicksPerSecond = GameCalendar::TicksPerMonth / GameCalendar::SecondsPerDay;
    const int32_t months = shop.words[StateWord::Contest] == NoContest
                               ? MonthsBefore
                               : shop.words[StateWord::ContestMonths];
    // The clock runs through one day in each month, so months are added as days. At 15:00 with one
    // month to wait, 24 + 9 - 15 leaves 18 hours; after nine on the day itself the number is
    // negative.
    return TicksPerSecond *
           (months * GameCalendar::SecondsPerDay + BeginsAt - shop.calendar.GetClockTime());
}

// The best cook of those who are there after so many ticks.
CharacterId Contests::FindPresenter(int32_t ticks, CharacterId exception) const {
    CharacterId best;
    // Starts below 0 so that a cook with a skill of 0 can still be sent. Of equals, the first in
    // the staff list goes.
    int32_t highest = -1;
    for (const CharacterId character : employees.List()) {
        const int32_t cooking = shop.records.characters[character].skills[CharacterRecord::Cooking];
        if (employees.TicksAway(character) <= ticks && cooking > highest &&
            character != exception) {
            best = character;
            highest = cooking;
        }
    }
    return best;
}

bool Contests::NeedsHome(CharacterId character, int32_t ticks) const {
    // An absence that ends in time does no harm. A longer one does when the search without him
    // finds nobody.
    return shop.words[StateWord::Contest] != NoContest && ticks > TicksLeft() &&
           FindPresenter(TicksLeft(), character) == -1;
}

bool Contests::BeginContest() {
    // A result that is not settled yet keeps the contest from being held twice. It is still
    // NoResult while the show runs, so FinishShow has to come before the next call.
    if (shop.words[StateWord::Contest] == NoContest || shop.words[StateWord::ContestMonths] > 0 ||
        shop.words[StateWord::ContestResult] != NoResult ||
        shop.calendar.GetClockTime() < BeginsAt) {
        return false;
    }
    const ContestRecord& contest = Entered();
    const CharacterId presenter = FindPresenter(0);
    if (presenter == -1 || !shop.dishes.contestDish) {
        shop.events.PostEvent(GameEvent::NobodyGoes, contest.name);
        // The entry is used up all the same: it counts as entered, and SettleResult clears it
        // without prize or consolation.
        RecordEventResult(NobodyWent);
        return false;
    }
    shop.words[StateWord::Presenter] = presenter;
    shop.events.SetSubject(presenter);
    const std::string& name = shop.records.characters[presenter].name;
    shop.events.PostEvent(GameEvent::ContestBegins, JoinValues({contest.name, name}));
    stage = ContestStage::Judge(shop, contest, presenter, shop.dishes.contestDish);
    return true;
}

void Contests::FinishShow() {
    if (!stage) {
        return;
    }
    const int32_t place = stage->Own().place;
    int32_t& best = Entered().bestPlace;
    // -1 means no place yet and is replaced outright, since min would keep it for ever.
    best = best == -1 ? place : std::min(best, place);
    stage.reset();
    RecordEventResult(place);
}

bool Contests::IsThere(CharacterId employee) const {
    // SettleResult leaves the presenter's word as it is, so it counts only while there is a show
    // or a place to report.
    return shop.words[StateWord::Presenter] == employee &&
           (stage || shop.words[StateWord::ContestResult] >= Won);
}

void Contests::RecordEventResult(int32_t result) {
    Entered().timesEntered++;
    shop.words[StateWord::ContestResult] = result;
}

// ---- The result ----

void Contests::SettleResult() {
    int32_t& result = shop.words[StateWord::ContestResult];
    if (result == NoResult) {
        return;
    }
    if (result == Won) {
        Win(Entered());
    } else if (result != NobodyWent) {
        Lose(Entered());
    }
    // Lose still reads the dish, and Entered needs the id, so both are cleared last.
    shop.dishes.contestDish.reset();
    result = NoResult;
    shop.words[StateWord::Contest] = NoContest;
}

std::string Contests::PrizeMoney(const ContestRecord& contest) const {
    std::string text = shop.accounts.FormatMoney(contest.prizeMoney);
    for (const ContestRecord::Reward& reward : contest.rewards) {
        if (reward.kind == ContestRecord::Reward::Money && !contest.prizeTaken) {
            text += " + " + shop.accounts.FormatMoney(reward.value);
        }
    }
    return text;
}

void Contests::Win(ContestRecord& contest) {
    // PrizeMoney is asked before prizeTaken is set, or the extra money of the first victory would
    // be missing from the text.
    shop.events.PostEvent(GameEvent::ContestWon, JoinValues({contest.name, PrizeMoney(contest)}),
                          {contest.prizeMoney, static_cast<int32_t>(Account::Other)});
    shop.rating.AddCrowd(1);
    shop.notices.Celebrate();
    shop.words[StateWord::LossesInRow] = 0;
    contest.state = ContestRecord::Won;
    // The exchange sets the mark and tells what it was, so the rewards come with the first victory
    // only, the plain prize with each.
    if (!std::exchange(contest.prizeTaken, true)) {  // its story is told once, too
        Give(contest.rewards);
        shop.events.PostScript(ScriptCode(ScriptKind::ContestWin, contest.id), contest.name);
    }
    shop.events.PostFirst(GameEvent::FirstWin);
}

void Contests::Lose(const ContestRecord& contest) {
    constexpr int32_t Many = 3;
    const DishPtr& dish = shop.dishes.contestDish;
    const std::string news =
        JoinValues({contest.name, dish ? MissedIn(*dish, contest, shop.records) : ""});
    if (!shop.events.PostFirst(GameEvent::FirstLoss, news)) {
        shop.events.PostEvent(GameEvent::LostAgain, news);
    }
    Give(contest.consolationRewards);
    // Counts the losses since the last victory. A contest that nobody went to does not get here
    // and leaves the number alone.
    if (++shop.words[StateWord::LossesInRow] >= Many) {
        shop.events.PostFirst(GameEvent::ThirdLoss);
    }
}

// Each is a command that comes with the news.
void Contests::Give(const std::vector<ContestRecord::Reward>& rewards) {
    constexpr const char* Text = "{0}: {1} more";
    for (const ContestRecord::Reward& reward : rewards) {
        if (reward.kind == ContestRecord::Reward::Money) {
            shop.notices.PostNews(
                {Command::BookMoney, reward.value, static_cast<int32_t>(Account::Other)},
                Notices::General,
                PackText(Text, {"Money", shop.accounts.FormatMoney(reward.value)}));
        } else if (reward.kind == ContestRecord::Reward::Points) {
            // The text names what still fits, the command the whole reward: with room for 20 and a
            // reward of 50 it says 20 more.
            const int32_t room = Accounts::MostPoints - shop.accounts.Points();
            shop.notices.PostNews(
                {Command::GivePoints, reward.value}, Notices::General,
                room == 0
                    ? "The book of points is full."
                    : PackText(Text, {"Points", std::to_string(std::min(reward.value, room))}));
        } else {
            shop.notices.PostNews({Command::GiveItem, reward.kind, reward.value}, Notices::General,
                                  {});
        }
    }
}

}  // namespace heron
