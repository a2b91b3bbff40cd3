#include "game/data/state_words.h"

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

}  // namespace heron
