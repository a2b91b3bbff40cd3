/*
 * Keeps the shop's money, points and sales figures. Amounts pass through AddMoney or Spend, which
 * change the balance and enter the sum in the books of month, season and year together. The
 * balance and the guest count are in longs, while points and the running sales of day, season and
 * opening are in the shared state words. BeginBusinessDay and SettleDay each clear their own part
 * of these, and CloseBooks empties a book when its period ends.
 */
#include "game/data/accounts.h"

#include <algorithm>

#include "game/data/notices.h"
#include "game/data/shop_text.h"

namespace heron {

namespace {

constexpr int64_t StartMoney = 500000;
constexpr int64_t MostMoney = 1000000000000000;  // that anybody ever booked
constexpr int64_t LittleMoney = 30000;
constexpr int32_t Help = 100000;

}  // namespace

const char* AccountName(Account account) {
    // The names stand in the order of the enum Account and must be changed along with it.
    static constexpr std::array<const char*, AccountCount> Names = {
        "Dishes", "Facilities", "Market", "Building", "Staff", "Kitchen", "Other"};
    return Names.at(static_cast<size_t>(account));
}

Accounts::Accounts(StateWords& stateWords, EventLog& eventLog, Notices& shopNotices,
                   SaveIndex& saveIndex)
    : words(stateWords), events(eventLog), notices(shopNotices), index(saveIndex) {
    Reset();
}

void Accounts::Reset() {
    // Money and guest count are read by index without a check, so the list needs its four entries
    // at all times.
    longs = {StartMoney, 0, 0, 0};
    books = {};
}

bool Accounts::IsListed(Direction direction, Account account) {
    const bool earns = account == Account::Dishes || account == Account::Facilities;
    // Other is listed on both sides, Dishes and Facilities only under In, and the rest only under
    // Out.
    return account == Account::Other || earns == (direction == In);
}

void Accounts::Book(Direction direction, Account account, int64_t amount) {
    for (auto& period : books) {
        period[direction][static_cast<size_t>(account)] += amount;
    }
}

int64_t Accounts::Booked(Period period, Direction direction, Account account) const {
    return books[period][direction][static_cast<size_t>(account)];
}

int64_t Accounts::AddMoney(int64_t amount, Account account) {
    Book(In, account, amount);
    longs[0] += amount;
    // A new balance is offered as a best only while Finished is 0.
    if (words[StateWord::Finished] == 0) {
        index.OfferBest(SaveIndex::Money, Money(), words.shopName);
    }
    return Money();
}

// Does not ask whether there is enough, so the balance can go below 0; Buy is the way that checks
// first.
int64_t Accounts::Spend(int64_t amount, Account account) {
    Book(Out, account, amount);
    longs[0] -= amount;
    return Money();
}

bool Accounts::IsGreatSum(int64_t price) const {
    constexpr int64_t Great = 100000;
    return price >= Great || IsLargePart(price, Money());
}

bool Accounts::IsLargePart(int64_t price, int64_t purse) {
    constexpr int64_t Small = 20000;
    // At least a quarter of the purse: of 100000, a price of 25000 counts and 24000 does not.
    // Below 20000 nothing counts, however small the purse.
    return price >= Small && price * 4 >= purse;
}

bool Accounts::AreManyPoints(int32_t price) const {
    constexpr int32_t Few = 50;
    return price >= Few && price * 4 >= Points();
}

bool Accounts::Buy(int64_t price, Account account) {
    if (!CanAfford(price)) {
        return false;
    }
    Spend(price, account);
    notices.PlaySound(Notices::Paid);
    return true;
}

void Accounts::TakeSale(int32_t price) {
    for (const StateWord sum :
         {StateWord::OpenMoney, StateWord::SeasonMoney, StateWord::DayMoney}) {
        words[sum] += price;
    }
    for (const StateWord count :
         {StateWord::OpenDishes, StateWord::SeasonDishes, StateWord::DayDishes}) {
        words[count]++;
    }
    AddMoney(price, Account::Dishes);
}

void Accounts::AddPoints(int32_t points) {
    // A negative number takes points away. What goes past the limits is lost: 990 and 20 more make
    // 999.
    words[StateWord::Points] = std::clamp(words[StateWord::Points] + points, 0, MostPoints);
}

void Accounts::CloseBooks(const TimeStep& step) {
    // The periods are tested separately, so the end of a month leaves the season and the year
    // running.
    if (step.MonthChanged()) {
        books[Month] = {};
    }
    if (step.SeasonChanged()) {
        books[Season] = {};
    }
    if (step.YearChanged()) {
        books[Year] = {};
    }
}

void Accounts::CheckLowMoney() {
    // The balance is tested first, so that the one-time event is not used up while there is enough
    // money. The sum is passed on with the event and not booked here.
    if (Money() < LittleMoney && events.PostFirst(GameEvent::LittleMoney, {}, {Help})) {
        notices.ShowFloatingText(Notices::General,
                                 PackText("{0} from an old friend!", {FormatMoney(Help)}));
    }
}

void Accounts::BeginBusinessDay(bool newSeason) {
    words[StateWord::OpenMoney] = 0;
    words[StateWord::OpenDishes] = 0;
    if (newSeason) {
        // Moves the old figure over and clears the running one in one go. The day figures are left
        // alone, since SettleDay clears them.
        words[StateWord::LastSeasonMoney] = std::exchange(words[StateWord::SeasonMoney], 0);
        words[StateWord::LastSeasonDishes] = std::exchange(words[StateWord::SeasonDishes], 0);
    }
}

void Accounts::SettleDay() {
    const int32_t money = std::exchange(words[StateWord::DayMoney], 0);
    const int32_t dishes = std::exchange(words[StateWord::DayDishes], 0);
    // A day without sales brings no news and leaves the best day as it was, but its counters are
    // cleared already.
    if (dishes == 0) {
        return;
    }
    int32_t& best = words[StateWord::BestDayMoney];
    // The first day with income has nothing to be compared with, so it only sets the mark. The
    // news must come before best is raised, or no day could beat it.
    if (best != 0) {
        const char* text = dishes == 1    ? "Season over: one plate, {1}."
                           : money > best ? "Best season ever: {0} plates, {1}."
                                          : "Season over: {0} plates, {1}.";
        notices.PostNews({}, Notices::Record,
                         PackText(text, {std::to_string(dishes), FormatMoney(money)}));
    }
    best = std::max(best, money);
}

std::string Accounts::FormatMoney(int64_t amount) const {
    if (index[IndexWord::MoneyInHundreds] == 0) {
        return GroupedNumber(amount);
    }
    const bool isSmallTip = 0 < amount && amount < 100;  // yet not nothing
    // In hundreds, 250 reads as 2 and anything from 1 to 99 as 1. Exactly 0 stays 0.
    return GroupedNumber(isSmallTip ? 1 : amount / 100);
}

std::vector<SavedSection> Accounts::Sections() {
    return {{4, [this](FieldStream& fields) {
                 // Writes 3 * 2 * 7 = 42 amounts, in the order of Period, Direction and Account. A
                 // changed order in these enums would put saved amounts into the wrong places.
                 for (auto& period : books) {
                     for (auto& direction : period) {
                         for (int64_t& amount : direction) {
                             fields.Int64(amount, {-MostMoney, MostMoney, true});
                         }
                     }
                 }
             }}};
}

}  // namespace heron
