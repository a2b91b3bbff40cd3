#pragma once

#include <type_traits>
#include <utility>

#include "framework/core/threads/dispatcher.h"

namespace heron {

// Throws std::logic_error before PlatformService::Init.
void RequirePlatform();

// Runs the work on the main thread and waits for its result or its error.
template <class Work>
auto OnMain(Work work) {
    RequirePlatform();
    if constexpr (std::is_void_v<std::invoke_result_t<Work&>>) {
        Dispatcher::Invoke(std::move(work), true);
    } else {
        return Dispatcher::InvokeFunc(std::move(work));
    }
}

}  // namespace heron
