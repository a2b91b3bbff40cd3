/*
 * Gathers what is wrong and throws it as one exception, a line for each mistake.
 */
#include "tools/packer/stories/mistakes.h"

#include <algorithm>
#include <stdexcept>

#include "framework/core/text/text_util.h"

namespace heron {

void Mistakes::Add(const SourcePlace& place, const std::string& reason) {
    found.push_back({place, reason});
}

void Mistakes::Throw() const {
    if (found.empty()) {
        return;
    }
    // Throw is const, so a copy is sorted; mistakes of one place keep the order in which they were
    // added.
    std::vector<Mistake> sorted = found;
    std::ranges::stable_sort(sorted, {}, &Mistake::place);
    std::vector<std::string> lines;
    for (const Mistake& mistake : sorted) {
        lines.push_back(mistake.place.ToString() + ": " + mistake.reason);
    }
    throw std::invalid_argument(TextUtil::Join(lines, "\n"));
}

}  // namespace heron
