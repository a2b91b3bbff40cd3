#include "game/screens/play/people_order.h"

#include <algorithm>
#include <cstdlib>

#include "game/data/character_record.h"

namespace heron {

namespace {

bool Meet(const PersonLook& one, const PersonLook& other) {
    constexpr int32_t Width = 32, Height = 40;
    return std::abs(one.feet.x - other.feet.x) < Width &&
           std::abs(one.feet.y - other.feet.y) < Height;
}

}  // namespace

void PeopleOrder::Arrange(std::vector<ShownPerson>& people) {
    // A pixel, as far as one walks down the picture in a tick. With more, whoever is moved nearer
    // would be before a door for a moment, and behind it again.
    constexpr int32_t Slack = DepthPerPixel;
    // Heads and clothes are painted from different sheets: at one depth two people would wear each
    // other's heads.
    constexpr int32_t Thickness = 2;

    const auto first = people.begin();
    auto known = first;
    for (const int32_t id : last) {
        const auto found = std::find_if(
            known, people.end(), [id](const ShownPerson& one) { return one.person->id == id; });
        if (found != people.end()) {
            std::iter_swap(known++, found);
        }
    }
    for (auto next = first; next != people.end(); ++next) {
        const int32_t depth = next->look.depth + (next < known ? Slack : 0);
        const auto nearer = std::find_if(
            first, next, [depth](const ShownPerson& one) { return one.look.depth > depth; });
        std::rotate(nearer, next, next + 1);
    }
    last.clear();
    for (auto next = first; next != people.end(); ++next) {
        last.push_back(next->person->id);
        int32_t depth = next->look.depth;
        for (auto behind = first; behind != next; ++behind) {
            if (Meet(behind->look, next->look)) {
                depth = std::max(depth, behind->look.depth + Thickness);
            }
        }
        if (next->look.plate) {
            next->look.plate->depth += depth - next->look.depth;
        }
        next->look.depth = depth;
    }
}

}  // namespace heron
