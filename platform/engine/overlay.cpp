#include "platform/engine/overlay.h"

#include <utility>

namespace engine {

namespace {

std::shared_ptr<Overlay>& Slot() {
    static std::shared_ptr<Overlay> slot;
    return slot;
}

}  // namespace

void Overlay::Install(std::shared_ptr<Overlay> overlay) {
    Slot() = std::move(overlay);
}

std::shared_ptr<Overlay> Overlay::Installed() {
    return Slot();
}

}  // namespace engine
