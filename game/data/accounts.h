#pragma once

#include <array>
#include <cstdint>
#include <vector>

#include "game/data/event_log.h"
#include "game/data/save_index.h"
#include "game/data/saved_section.h"
#include "game/data/state_words.h"
#include "game/data/time_step.h"

namespace heron {

class Notices;

// What an amount of money is for. Building holds upkeep too, Staff wages and campaigns.
enum class Account : int32_t { Dishes, Facilities, Market, Building, Staff, Kitchen, Other };
constexpr int AccountCount = 7;
const char* AccountName(Account account);

// The money and the points of the shop, with the books on where they come from and go.
class Accounts {
  public:
    Accounts(StateWords& stateWords, EventLog& eventLog, Notices& shopNotices,
             SaveIndex& saveIndex);

    void Reset();  // the money of a new game

    // Money may fall below 0: costs that are due and scripts always get theirs.
    int64_t Money() const { return longs[0]; }
    int64_t AddMoney(int64_t amount, Account account);
    int64_t Spend(int64_t amount, Account account);
    bool CanAfford(int64_t price) const { return price < 1 || price <= Money(); }
    // Nobody spends a great sum, or a large part of what he has, by pressing on and on. For small
    // ones nobody is held up.
    bool IsGreatSum(int64_t price) const;
    static bool IsLargePart(int64_t price, int64_t purse);
    bool AreManyPoints(int32_t price) const;
    // What the player himself chooses. It can be heard; false when there is too little money.
    bool Buy(int64_t price, Account account);

    // A guest has paid for a dish.
    void TakeSale(int32_t price);

    // Points, from 0 on. They are counted even while the player does not see them.
    static constexpr int32_t MostPoints = 999;
    int32_t Points() const { return words[StateWord::Points]; }
    void AddPoints(int32_t points);

    void CountGuest() { longs[3]++; }
    int64_t GuestsEntered() const { return longs[3]; }

    // The books: what came in or went out for an account in this month, season and year.
    enum Period { Month, Season, Year, PeriodCount };
    enum Direction { In, Out, DirectionCount };
    int64_t Booked(Period period, Direction direction, Account account) const;
    // Whether a report has a line for it: most accounts only earn or only spend.
    static bool IsListed(Direction direction, Account account);

    // Begins the books of a new month, season or year.
    void CloseBooks(const TimeStep& step);

    // Sends help the first time that there is little money left.
    void CheckLowMoney();

    void BeginBusinessDay(bool newSeason);

    // Compares the day's sales with the best day so far. Called while the shop is closed.
    void SettleDay();

    // An amount as the player reads it.
    std::string FormatMoney(int64_t amount) const;

    // As a save holds them: money, two free, guests.
    std::vector<int64_t> longs;

    std::vector<SavedSection> Sections();

  private:
    void Book(Direction direction, Account account, int64_t amount);

    StateWords& words;
    EventLog& events;
    Notices& notices;
    SaveIndex& index;
    std::array<std::array<std::array<int64_t, AccountCount>, DirectionCount>, PeriodCount> books{};
};

}  // namespace heron
