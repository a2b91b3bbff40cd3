// The way of one frame's events: gathered, completed and delivered.

#include <algorithm>
#include <utility>

#include "framework/core/maths/sort_util.h"
#include "framework/input/touch_input.h"
#include "platform/engine/input.h"

namespace heron {

void TouchInput::BeginFrame() {
    // From here until EndCycle, FeedFrame puts new frames into the queue, so the current frame
    // stays the same while its events are worked out.
    queueing = true;
    dispatchEvents.clear();
    frameEvents.clear();
    CancelLostHits(pressedHits);
    CancelLostHits(activeHits);
    SortUtil::BubbleSort(
        areas, [](const auto& a, const auto& b) { return a->Priority() < b->Priority(); });
}

void TouchInput::CancelLostHits(Hits& hits) {
    // Goes backwards, so that erasing a hit doesn't shift those still to be looked at. Areas are
    // compared by id and sub, because a screen that is drawn anew registers new objects for the
    // same areas.
    for (size_t i = hits.size(); i-- > 0;) {
        if (!FindArea(hits[i].area->id, hits[i].area->sub)) {
            TouchEvent& event = dispatchEvents.emplace_back();
            event.code = TouchCode::Cancel;
            event.area = hits[i].area;
            hits.erase(hits.begin() + static_cast<ptrdiff_t>(i));
        }
    }
}

void TouchInput::Update() {
    // An error in a handler drops the rest of this cycle's events; what the fingers did meanwhile
    // is still taken over.
    struct Cycle {
        TouchInput& layer;
        // Runs on every way out of Update. As it is called from a destructor, an exception that
        // left EndCycle would end the program.
        ~Cycle() { layer.EndCycle(); }
    } cycle{*this};

    // A skipped frame loses the finger's new state and the Cancel events of BeginFrame. Hits from
    // before remain and still get their Active event below.
    if (skipFrames > 0) {
        --skipFrames;
        currentFrame.Clear();
        dispatchEvents.clear();
    }
    // What stands before this index are the Cancel events of BeginFrame; AddActiveEvents looks for
    // contacts only behind them.
    const size_t firstEvent = dispatchEvents.size();
    if (!currentFrame.IsEmpty()) {
        CompleteEvents();
    }
    AddActiveEvents(firstEvent);
    StampEvents();
    DeliverEvents();
}

// Adds the ends of what the finger was on, and finds what it is on now.
void TouchInput::CompleteEvents() {
    for (size_t i = activeHits.size(); i-- > 0;) {
        const int64_t key = activeHits[i].key;
        // Where the end events of this hit go: behind all others if the area has no event in this
        // frame, nowhere if its last one is a contact, otherwise right behind that last one. After
        // Drag and Release the Release decides, so the finger has left.
        std::optional<size_t> place = frameEvents.size();
        for (size_t k = 0; k < frameEvents.size(); ++k) {
            // A pinch says nothing of where the first finger is.
            if (frameEvents[k].area->GetKey() == key && !frameEvents[k].IsPinch()) {
                place = frameEvents[k].IsContact() ? std::nullopt : std::optional(k + 1);
            }
        }
        const auto area = FindArea(activeHits[i].area->id, activeHits[i].area->sub);
        if (place && area) {
            TouchEvent event;
            event.area = area;
            event.code = TouchCode::Unpress;
            const auto at = frameEvents.begin() + static_cast<ptrdiff_t>(*place);
            const auto next = HasKey(pressedHits, key) ? frameEvents.insert(at, event) : at;
            event.code = TouchCode::Leave;
            // Goes in before the Unpress that was just inserted: a pressed area with Tap and
            // Release ends up with Tap, Release, Leave, Unpress, the same order as in TouchUp.
            frameEvents.insert(next, event);
        }
    }

    const FloatPoint at = ToFloat(ToCanvas(currentFrame));
    activeHits.clear();
    for (const std::shared_ptr<TouchArea>& area : areas) {
        if (std::ranges::any_of(frameEvents, [&](const TouchEvent& event) {
                return event.area == area && event.IsContact();
            })) {
            activeHits.push_back({area->GetKey(), at.x, at.y, at.x, at.y, area});
        }
    }
    // A press ends when the finger leaves its area. This has to wait until here, as the loop above
    // still asks pressedHits whether an Unpress is due.
    std::erase_if(pressedHits, [&](const Hit& hit) { return !HasKey(activeHits, hit.key); });
    dispatchEvents.insert(dispatchEvents.end(), frameEvents.begin(), frameEvents.end());
    held = currentFrame.IsDown();
    if (!held) {
        activeHits.clear();
        pressedHits.clear();
    }
}

void TouchInput::AddActiveEvents(size_t firstEvent) {
    for (const Hit& hit : activeHits) {
        // Active goes right behind the first contact event, whichever area that one belongs to, or
        // to the end if there is none. The place is looked up anew for each hit, because the
        // insertion makes iterators invalid.
        auto place = std::find_if(dispatchEvents.begin() + static_cast<ptrdiff_t>(firstEvent),
                                  dispatchEvents.end(),
                                  [](const TouchEvent& event) { return event.IsContact(); });
        if (place != dispatchEvents.end()) {
            ++place;
        }
        const auto area = FindArea(hit.area->id, hit.area->sub);
        TouchEvent event;
        event.code = TouchCode::Active;
        event.area = area ? area : hit.area;
        dispatchEvents.insert(place, event);
    }
}

void TouchInput::StampEvents() {
    // A finger that rests may bring no new frame; its events then get the place and speed of the
    // last frame there was.
    const TouchFrame& frame = currentFrame.IsEmpty() ? previousFrame : currentFrame;
    if (frame.IsEmpty()) {
        return;
    }
    const IntPoint at = ToCanvas(frame);
    const TouchPoint& finger = frame.first;
    for (TouchEvent& event : dispatchEvents) {
        if (event.code == TouchCode::Cancel) {
            continue;
        }
        event.touchX = at.x;
        event.touchY = at.y;
        // A movement of 30 pixels in 0.05 seconds gives 600; without a time span the speed is 0
        // and nothing is divided by zero.
        event.velocityX = finger.deltaTime > 0 ? finger.deltaX / finger.deltaTime : 0;
        event.velocityY = finger.deltaTime > 0 ? finger.deltaY / finger.deltaTime : 0;
    }
}

TouchInput::Filter TouchInput::FindFilter() {
    const std::shared_ptr<const TouchOwner> top = ViewHooks::Get().topWindow();
    std::erase_if(listeners, [](const Listener& listener) {
        const auto owner = listener.owner.lock();
        return !owner || owner->IsClosing();
    });
    // Searched from the back, so of several listeners of the top window the one added last counts.
    // Owners that are gone were dropped above, so a missing top window matches none.
    const auto last =
        std::find_if(listeners.rbegin(), listeners.rend(),
                     [&](const Listener& listener) { return listener.owner.lock() == top; });
    return last == listeners.rend() ? nullptr : last->filter;
}

void TouchInput::DeliverEvents() {
    const Filter filter = FindFilter();
    const auto top = ViewHooks::Get().topWindow();
    // A window that a handler has opened gets nothing of what was meant for the one below.
    while (!dispatchEvents.empty() && ViewHooks::Get().topWindow() == top) {
        // Taken out before it is delivered, so that the queue holds only what is still to come
        // while a handler runs.
        const TouchEvent event = std::move(dispatchEvents.front());
        dispatchEvents.erase(dispatchEvents.begin());
        if (event.area && event.area->options && event.area->options->handler) {
            // A copy, so that the function stays alive when it replaces the options of its own
            // area. The filter is not asked for such events.
            const auto handler = event.area->options->handler;
            handler(event);
        } else if (!filter || filter(event)) {
            OnEvent(event);
        }
    }
}

void TouchInput::OnWheel(IntPoint pixel, int notches) {
    const IntPoint at = ScreenToCanvas(pixel.x, pixel.y);
    TouchEvent event;
    event.code = TouchCode::Wheel;
    event.touchX = at.x;
    event.touchY = at.y;
    event.dy = -notches;
    for (const std::shared_ptr<TouchArea>& area : areas) {
        // Of areas with equal priority the later one wins. If none contains the point, the event
        // goes out without an area.
        if (area->Contains(at) && (!event.area || area->Priority() >= event.area->Priority())) {
            event.area = area;
        }
    }
    if (const Filter filter = FindFilter(); !filter || filter(event)) {
        OnEvent(event);
    }
}

void TouchInput::EndCycle() {
    if (!queueing) {
        return;
    }
    dispatchEvents.clear();
    frameEvents.clear();
    // An empty frame doesn't replace the previous one, which StampEvents needs for a resting
    // finger.
    if (!currentFrame.IsEmpty()) {
        previousFrame = currentFrame;
    }
    startFrame.Clear();
    currentFrame.Clear();
    // Has to come before the loop, or FeedFrame would queue the waiting frames again. The first of
    // them becomes the start frame and the last one the current frame of the next cycle, while
    // FollowFingers sees each.
    queueing = false;
    const size_t waiting = std::exchange(queued, 0);
    for (size_t i = 0; i < waiting; ++i) {
        FeedFrame(queue[i]);
    }
    ReleaseCapture();
}

void TouchInput::ReleaseCapture() {
    // Letting go takes two cycles: the first one without a finger or mouse button only sets the
    // mark, and the next one clears the id, so the capture still holds in between.
    if (releaseCapture) {
        capturedId.reset();
        releaseCapture = false;
    } else if (capturedId && engine::Input::TouchCount() == 0 &&
               !engine::Input::GetMouseButton(0)) {
        releaseCapture = true;
    }
}

}  // namespace heron
