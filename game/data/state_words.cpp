#include "game/data/state_words.h"

#include "framework/data/codec/data_format_exception.h"

namespace heron {

void StateWords::Reset() {
    values.assign(Count, 0);
    shopName.clear();
    StateWords& words = *this;
    words[StateWord::Month] = 3;
    words[StateWord::Subject] = -1;
    words[StateWord::JobRefresh] = 200;
    words[StateWord::OfferMonths] = 3;
    words[StateWord::Contest] = -1;
    words[StateWord::Presenter] = -1;
    words[StateWord::ContestResult] = -1;
    words[StateWord::StaffLimit] = 3;
    words[StateWord::LevelCap] = 3;
    words[StateWord::RatingBase] = 20;
}

void StateWords::Check(size_t characterCount, size_t contestCount) const {
    constexpr int32_t Most = 1000000000;  // counters have to go on
    const auto expect = [this](StateWord word, int32_t lowest, int64_t end) {
        const int32_t value = (*this)[word];
        if (value < lowest || value >= end) {
            throw DataFormatException("state word " + std::to_string(static_cast<int>(word)) +
                                      " cannot be " + std::to_string(value));
        }
    };
    for (int32_t word = 0; word < Count; word++) {
        expect(static_cast<StateWord>(word), -Most, Most);
    }
    expect(StateWord::Year, 0, 100000);
    expect(StateWord::Month, 0, 12);
    expect(StateWord::Week, 0, 4);
    expect(StateWord::Ticks, 0, 86400);
    expect(StateWord::Phase, BeforeOpening, Closed + 1);
    expect(StateWord::Subject, -1, static_cast<int64_t>(characterCount));
    expect(StateWord::Presenter, -1, static_cast<int64_t>(characterCount));
    expect(StateWord::Contest, -1, static_cast<int64_t>(contestCount));
    expect(StateWord::SeasonWins, 0, 10000);
    if ((*this)[StateWord::Contest] == -1) {
        expect(StateWord::ContestResult, -1, 0);
    }
}

}  // namespace heron
