#include "platform/engine/event_router.h"

#include "platform/engine/input.h"

namespace engine {

namespace {

bool OfferPointer(const PointerEvent& event) {
    const auto overlay = Overlay::Installed();
    return overlay && overlay->Pointer(event);
}

bool OfferKey(const KeyPress& press) {
    const auto overlay = Overlay::Installed();
    return overlay && overlay->Key(press);
}

}  // namespace

template <typename Id>
EventRouter::Side EventRouter::SideOf(const std::map<Id, Side>& sides, Id id) {
    const auto found = sides.find(id);
    return found == sides.end() ? Side::Nobody : found->second;
}

EventRouter::Side EventRouter::Offer(bool taken) const {
    if (taken) {
        return Side::Overlay;
    }
    return gameWaits ? Side::Nobody : Side::Game;
}

void EventRouter::Pointer(const PointerEvent& event) {
    switch (event.action) {
        case PointerAction::Down: {
            const Side side = Offer(OfferPointer(event));
            fingers[event.finger] = side;
            if (side == Side::Game) {
                Input::FingerDown(event.finger, event.x, event.y);
            }
            break;
        }
        case PointerAction::Move: {
            const Side side = SideOf(fingers, event.finger);
            if (side == Side::Overlay) {
                OfferPointer(event);
            } else if (side == Side::Game && !gameWaits) {
                Input::FingerMove(event.finger, event.x, event.y);
            }
            break;
        }
        case PointerAction::Up: {
            const Side side = SideOf(fingers, event.finger);
            fingers.erase(event.finger);
            if (side == Side::Overlay) {
                OfferPointer(event);
            } else if (side == Side::Game) {
                Input::FingerUp(event.finger);
            }
            break;
        }
        case PointerAction::Hover:
            if (!OfferPointer(event)) {
                Input::Hover(event.x, event.y);
            }
            break;
        case PointerAction::Wheel:
            if (!OfferPointer(event) && !gameWaits) {
                Input::Hover(event.x, event.y);
                Input::TurnWheel(event.wheel);
            }
            break;
    }
}

void EventRouter::Key(const KeyPress& press) {
    if (press.down && !press.repeat) {
        const Side side = Offer(OfferKey(press));
        keys[press.key] = side;
        if (side == Side::Game) {
            Input::KeyDown(press.key);
        }
        return;
    }

    const Side side = SideOf(keys, press.key);
    if (!press.down) {
        keys.erase(press.key);
    }
    if (side == Side::Overlay) {
        OfferKey(press);
    } else if (side == Side::Game && !press.down) {
        Input::KeyUp(press.key);
    }
}

void EventRouter::Text(const TypedText& typed) {
    if (const auto overlay = Overlay::Installed()) {
        overlay->Text(typed);
    }
}

}  // namespace engine
