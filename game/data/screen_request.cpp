/*
 * Turns the plain ids of a request into character ids, in the same order and number.
 */
#include "game/data/screen_request.h"

#include <algorithm>
#include <iterator>

namespace heron {

std::vector<CharacterId> ScreenRequest::People() const {
    std::vector<CharacterId> people;
    std::ranges::transform(about, std::back_inserter(people), CharacterId::Of);
    return people;
}

}  // namespace heron
