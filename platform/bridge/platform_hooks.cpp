#include "platform/bridge/platform_hooks.h"

namespace heron {

PlatformHooks& PlatformHooks::Get() {
    static PlatformHooks hooks;
    return hooks;
}

}  // namespace heron
