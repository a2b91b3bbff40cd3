// What a finger's way over an area means.

#include <cmath>
#include <utility>

#include "framework/core/maths/math_util.h"
#include "framework/input/touch_input.h"

namespace heron {

// --- Feeding ---

void TouchInput::OnRawTouch(const TouchSnapshot& snapshot) {
    TouchFrame frame;
    frame.state = snapshot.kind;
    frame.first = snapshot.points.empty() ? TouchPoint() : snapshot.points.front();
    frame.points = snapshot.points;
    frame.resting = snapshot.resting;
    frame.noTopOffset = snapshot.noTopOffset;
    // Only the first point is moved here. The list of points stays as it came, and FollowFingers
    // adds the same offset to it by itself.
    if (!frame.noTopOffset) {
        frame.first.y += static_cast<float>(TouchOffsetPixels());
    }
    FeedFrame(frame);
}

void TouchInput::FeedFrame(const TouchFrame& frame) {
    if (queueing) {
        // The queue grows but isn't shrunk here: `queued` tells how many of its entries count, and
        // the others are overwritten in later cycles.
        if (queued == queue.size()) {
            queue.emplace_back();
        }
        queue[queued++] = frame;
        return;
    }
    // Keeps the first frame of the cycle while currentFrame goes on to the newest, so that
    // StartsIn can still see a finger that went down and moved or rose in between.
    if (startFrame.IsEmpty()) {
        startFrame = frame;
    }
    currentFrame = frame;
    FollowFingers(frame);
}

int TouchInput::FingerDistance() const {
    // A negative distance means that there are fewer than two fingers, which FollowFingers uses to
    // tell the start and end of a pinch. Fingers at (0, 0) and (30, 40) are 50 apart.
    if (fingers[0].id < 0 || fingers[1].id < 0) {
        return -1;
    }
    return Truncate(std::hypot(static_cast<double>(fingers[1].x) - fingers[0].x,
                               static_cast<double>(fingers[1].y) - fingers[0].y));
}

void TouchInput::FollowFingers(const TouchFrame& frame) {
    // Has to be measured before the fingers are replaced below.
    const int before = FingerDistance();
    fingers = {};
    if (frame.state == TouchSnapshot::Canceled) {
        pinchStarted = false;
        pinchDelta = 0;
        return;
    }
    // Those that have gone are named for the last time.
    const int change = frame.state & 0xff;
    const bool hasGone = change == TouchSnapshot::Ended || change == TouchSnapshot::AlsoEnded;
    std::vector<TouchPoint> down = hasGone ? std::vector<TouchPoint>() : frame.points;
    down.insert(down.end(), frame.resting.begin(), frame.resting.end());
    const int offset = frame.noTopOffset ? 0 : TouchOffsetPixels();
    for (const TouchPoint& point : down) {
        // Only the fingers with ids 0 and 1 take part in a pinch, and the id is also their index.
        if (point.id >= 0 && point.id <= 1) {
            fingers[static_cast<size_t>(point.id)] = {Truncate(point.x), Truncate(point.y) + offset,
                                                      point.id};
        }
    }

    const int after = FingerDistance();
    // With one finger gone the pinch is over, and a change that no area has taken yet is dropped.
    if (after < 0) {
        pinchStarted = false;
        pinchDelta = 0;
    } else if (before < 0) {
        pinchStart = {IntPoint{fingers[0].x, fingers[0].y}, IntPoint{fingers[1].x, fingers[1].y}};
        pinchStarted = true;
        pinchDelta = 0;
    } else {
        // Sums up over all frames until AddPinch hands it out: distances of 100, 112 and 109 leave
        // 9. It is positive when the fingers go apart.
        pinchDelta += after - before;
    }
}

// --- One area ---

void TouchInput::AddEvent(TouchCode code, const std::shared_ptr<TouchArea>& area, int dx, int dy) {
    TouchEvent& event = frameEvents.emplace_back();
    event.code = code;
    event.area = area;
    event.dx = dx;
    event.dy = dy;
}

// Returns true when the touch stops at this area, and false when the areas below are to get it
// too, either because the finger isn't on this one or because it has PassOn.
bool TouchInput::ProcessArea(const std::shared_ptr<TouchArea>& area) {
    if (currentFrame.IsEmpty()) {
        return false;
    }
    const IntPoint at = ToCanvas(currentFrame);
    if (!area->Contains(at)) {
        return false;
    }
    const int state = currentFrame.state;
    // While an area is captured, an exclusive area with another id gets nothing. A new touch is
    // exempt, since it is what chooses the next captured area. Only the id is compared, so areas
    // that differ just in sub share the capture.
    if (state != TouchSnapshot::Began && area->HasFlag(TouchAreaOptions::Exclusive) && capturedId &&
        capturedId != area->id) {
        return false;
    }
    // Marks where this area's own events begin, for AddPinch to put the pinch behind its contacts.
    const size_t firstEvent = frameEvents.size();
    if (state == TouchSnapshot::Began) {
        TouchDown(area, at);
    } else if (state == TouchSnapshot::Ended) {
        TouchUp(area, at);
    } else if (state == TouchSnapshot::Moved) {
        TouchMove(area, at);
    }
    AddPinch(area, firstEvent);
    return !area->HasFlag(TouchAreaOptions::PassOn);
}

bool TouchInput::StartsIn(const TouchArea& area) const {
    return startFrame.state == TouchSnapshot::Began && area.Contains(ToCanvas(startFrame));
}

void TouchInput::Press(const std::shared_ptr<TouchArea>& area) {
    capturedId = area->id;
    AddEvent(TouchCode::Press, area);
}

void TouchInput::TouchDown(const std::shared_ptr<TouchArea>& area, IntPoint at) {
    const int64_t key = area->GetKey();
    if (!HasKey(activeHits, key)) {
        AddEvent(TouchCode::Enter, area);
    }
    // The hit is entered at once, not in CompleteEvents, as it has to keep the place of the press
    // for Tap, Step and Drag.
    if (!HasKey(pressedHits, key)) {
        Press(area);
        const FloatPoint place = ToFloat(at);
        pressedHits.push_back({key, place.x, place.y, place.x, place.y, area});
    }
}

void TouchInput::TouchUp(const std::shared_ptr<TouchArea>& area, IntPoint at) {
    const int64_t key = area->GetKey();
    if (!HasKey(activeHits, key)) {
        // No earlier cycle has seen this touch, so the whole of it is told here. Leave and Unpress
        // have to be added too, because CompleteEvents adds them only for areas that were active
        // before.
        if (StartsIn(*area)) {  // down and up in one cycle
            Press(area);
            AddEvent(TouchCode::Tap, area);
            AddEvent(TouchCode::Release, area);
            AddEvent(TouchCode::Leave, area);
            AddEvent(TouchCode::Unpress, area);
        } else {
            AddEvent(TouchCode::Enter, area);
            AddEvent(TouchCode::Release, area);
            AddEvent(TouchCode::Leave, area);
        }
        return;
    }
    if (Hit* hit = FindHit(pressedHits, key)) {
        const float dx = hit->pressX - static_cast<float>(at.x);
        const float dy = hit->pressY - static_cast<float>(at.y);
        // Compares squares and so needs no root: a way of 3 and 4 units gives 25 against the
        // square of TapRadius. A finger lifted farther away reports its last movement instead of a
        // Tap.
        if (dx * dx + dy * dy < TapRadius * TapRadius) {
            AddEvent(TouchCode::Tap, area);
        } else {
            MovePressed(area, *hit, at);
        }
    }
    // Leave and Unpress follow in CompleteEvents, which finds the area among the active hits and
    // this Release as its last event.
    AddEvent(TouchCode::Release, area);
}

void TouchInput::TouchMove(const std::shared_ptr<TouchArea>& area, IntPoint at) {
    const int64_t key = area->GetKey();
    if (HasKey(activeHits, key)) {
        if (Hit* hit = FindHit(pressedHits, key)) {
            MovePressed(area, *hit, at);
        } else {
            AddEvent(TouchCode::Hover, area);
        }
        return;
    }
    AddEvent(TouchCode::Enter, area);
    // The finger went down here earlier in the same cycle, so the press is made up for. Down at
    // (10, 10) and now at (14, 10) gives Enter, Press and a Drag of 4, 0.
    if (StartsIn(*area)) {
        const IntPoint start = ToCanvas(startFrame);
        Press(area);
        AddEvent(TouchCode::Drag, area, at.x - start.x, at.y - start.y);
        std::erase_if(pressedHits, [&](const Hit& hit) { return hit.key == key; });
        const FloatPoint place = ToFloat(at);
        // The hit starts at the present place, so later Drag events count from here and not from
        // the start frame. The entry with the same key was removed above, which leaves one for
        // each area.
        pressedHits.push_back({key, place.x, place.y, place.x, place.y, area});
    }
}

// Reports a movement as whole steps if there are any, else as a grid cell if the area has a grid,
// else as a Drag.
void TouchInput::MovePressed(const std::shared_ptr<TouchArea>& area, Hit& hit, IntPoint at) {
    const FloatPoint place = ToFloat(at);
    if (const TouchAreaOptions* options = area->options.get()) {
        const auto cells = [](float way, float size) {
            return size > 0 ? Truncate(way / size) : 0;
        };
        const int dx = cells(place.x - hit.originX, options->cellWidth);
        const int dy = cells(place.y - hit.originY, options->cellHeight);
        if (dx != 0 || dy != 0) {
            AddEvent(TouchCode::Step, area, dx, dy);
            // The origin moves by whole cells only, so the rest counts towards the next step. With
            // a cell of 20 and an origin of 100, a finger at 145 gives a step of 2, moves the
            // origin to 140 and keeps 5.
            hit.originX += static_cast<float>(dx) * options->cellWidth;
            hit.originY += static_cast<float>(dy) * options->cellHeight;
            return;
        }
        const TouchAreaOptions::Grid& grid = options->grid;
        if (grid.columns > 0 || grid.rows > 0) {
            if (grid.area.width > 0 && grid.area.height > 0) {
                const IntPoint cell = grid.CellAt(at);
                AddEvent(TouchCode::Cell, area, cell.x, cell.y);
            }
            return;
        }
    }
    // Counted from the press and not from the last frame, so a receiver must not add these
    // distances up.
    AddEvent(TouchCode::Drag, area, Truncate(place.x - hit.pressX), Truncate(place.y - hit.pressY));
}

void TouchInput::AddPinch(const std::shared_ptr<TouchArea>& area, size_t firstEvent) {
    // Also keeps the division below from a scale of 0.
    if (pinchDelta == 0 || scalePercent == 0) {
        return;
    }
    // Both fingers have to have started in this area; where they are now doesn't matter.
    for (const IntPoint& finger : pinchStart) {
        if (!area->Contains(ToCanvas(static_cast<float>(finger.x), static_cast<float>(finger.y)))) {
            return;
        }
    }
    size_t place = firstEvent;  // behind what the first finger does alone
    while (place < frameEvents.size() && frameEvents[place].IsContact()) {
        ++place;
    }
    TouchEvent event;
    event.area = area;
    event.pinchFrom = pinchStart;
    event.pinchTo = {IntPoint{fingers[0].x, fingers[0].y}, IntPoint{fingers[1].x, fingers[1].y}};
    const auto insert = [&](TouchCode code) {
        event.code = code;
        // Works with an index, since each insertion makes iterators invalid. Moving it on puts
        // Pinch behind PinchBegin.
        frameEvents.insert(frameEvents.begin() + static_cast<ptrdiff_t>(place++), event);
    };
    // True for the first event of a pinch only, so PinchBegin comes once, with the first change of
    // distance that an area takes.
    if (std::exchange(pinchStarted, false)) {
        insert(TouchCode::PinchBegin);
    }
    // Turns pixels into canvas units: at a scale of 200 percent, a change of 30 pixels is 15
    // units.
    event.pinchDistance = Truncate(static_cast<float>(pinchDelta) / (scalePercent / 100));
    insert(TouchCode::Pinch);
    // The change is used up, so an area below that gets the same touch through PassOn has no pinch
    // from it.
    pinchDelta = 0;
}

}  // namespace heron
