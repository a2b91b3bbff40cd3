#include "framework/core/time/native_time_bridge.h"

namespace heron {

NativeTimeBridge& NativeTimeBridge::Get() {
    static NativeTimeBridge bridge;
    return bridge;
}

}  // namespace heron
