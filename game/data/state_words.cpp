#include "game/data/state_words.h"

#include <algorithm>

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

void StateWords::Add(StateWord word, int32_t more) {
    const Bounds bounds = BoundsOf(word);
    int32_t& value = (*this)[word];
    value = static_cast<int32_t>(
        std::clamp<int64_t>(int64_t{value} + more, bounds.lowest, bounds.highest));
}

StateWords::Bounds StateWords::BoundsOf(StateWord word) {
    constexpr int32_t Most = 999999999;  // sums have to go on
    switch (word) {
        case StateWord::Year:
            return {0, 99999};
        case StateWord::Month:
            return {0, 11};
        case StateWord::Week:
            return {0, 3};
        case StateWord::Ticks:
            return {0, 86399};
        case StateWord::Phase:
            return {BeforeOpening, Closed};
        case StateWord::Crowd:
            return {0, 1000};
        case StateWord::RatingBase:
            return {-10000, 10000};
        default:
            return {-Most, Most};
    }
}

std::vector<int32_t> StateWords::Saved() const {
    std::vector<int32_t> saved = values;
    for (size_t i = 0; i < saved.size(); i++) {
        const Bounds bounds = BoundsOf(static_cast<StateWord>(i));
        saved[i] = std::clamp(saved[i], bounds.lowest, bounds.highest);
    }
    return saved;
}

void StateWords::Check(size_t characterCount, size_t contestCount) const {
    const auto expect = [this](StateWord word, int32_t lowest, int64_t highest) {
        const int32_t value = (*this)[word];
        if (value < lowest || value > highest) {
            throw DataFormatException("state word " + std::to_string(static_cast<int>(word)) +
                                      " cannot be " + std::to_string(value));
        }
    };
    for (int32_t i = 0; i < Count; i++) {
        const auto word = static_cast<StateWord>(i);
        expect(word, BoundsOf(word).lowest, BoundsOf(word).highest);
    }
    expect(StateWord::Subject, -1, static_cast<int64_t>(characterCount) - 1);
    expect(StateWord::Presenter, -1, static_cast<int64_t>(characterCount) - 1);
    expect(StateWord::Contest, -1, static_cast<int64_t>(contestCount) - 1);
    if ((*this)[StateWord::Contest] == -1) {
        expect(StateWord::ContestResult, -1, -1);
    }
}

}  // namespace heron
