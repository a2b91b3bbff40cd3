/*
 * Drains the current list, which Pop then drops; when an action throws, Pop leaves the list and
 * its remaining actions in place.
 */
#include "framework/data/codec/deferred_actions.h"

#include <utility>

namespace heron {

void DeferredActions::Run() {
    while (!lists.back().empty()) {
        const Action action = std::move(lists.back().front());
        lists.back().pop_front();
        action();
    }
}

void DeferredActions::Pop() {
    if (lists.size() > 1) {
        Run();
        lists.pop_back();
    }
}

}  // namespace heron
