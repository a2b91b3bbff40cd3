#include "framework/input/view_hooks.h"

namespace heron {

ViewHooks& ViewHooks::Get() {
    static ViewHooks hooks;
    return hooks;
}

}  // namespace heron
