#include "framework/input/touch_reader.h"

#include <array>
#include <utility>
#include <vector>

#include "framework/core/maths/math_util.h"
#include "framework/core/program/framework_config.h"
#include "platform/engine/screen.h"

namespace heron {

using engine::Input;
using engine::Touch;
using engine::TouchPhase;

namespace {

using Points = std::vector<TouchPoint>;

void Send(const TouchReader::Receiver& receiver, int kind, Points points) {
    if (!points.empty()) {
        receiver({.kind = kind, .points = std::move(points)});
    }
}

// One finger alone is the usual case and has a kind of its own. The rest go together, with their
// ids marked in the word.
void SendWithFirst(const TouchReader::Receiver& receiver, bool alone, int firstKind, int otherKind,
                   Points points) {
    Points first;
    if (alone && !points.empty()) {
        first.push_back(points.front());
        points.erase(points.begin());
    }
    int marks = 0;
    for (const TouchPoint& point : points) {
        marks |= static_cast<int>(0x100u << (static_cast<unsigned>(point.id) % 32));
    }
    const bool begins = firstKind == TouchSnapshot::Began;
    if (begins) {
        Send(receiver, firstKind, std::move(first));
    }
    Send(receiver, otherKind | marks, std::move(points));
    if (!begins) {
        Send(receiver, firstKind, std::move(first));
    }
}

TouchPoint ToPoint(const Touch& touch) {
    const int y = engine::Screen::Height() - Truncate(touch.y);
    return {touch.fingerId,        static_cast<float>(Truncate(touch.x)),
            static_cast<float>(y), touch.deltaX,
            touch.deltaY,          touch.deltaTime};
}

}  // namespace

void TouchReader::Read(const Receiver& receiver) {
    if (suspended || locked) {
        return;
    }
    if (FrameworkConfig::debugDialogs && Input::TouchCount() >= 3) {
        SendCanceled(receiver);
        return;
    }
    std::array<Points, 5> byPhase;
    for (int i = 0; i < Input::TouchCount(); ++i) {
        const Touch touch = Input::GetTouch(i);
        byPhase.at(static_cast<size_t>(touch.phase)).push_back(Follow(touch));
    }
    const auto take = [&](TouchPhase phase) {
        return std::move(byPhase[static_cast<size_t>(phase)]);
    };
    const bool alone = byPhase[static_cast<size_t>(TouchPhase::Moved)].empty();
    const Points resting = take(TouchPhase::Stationary);
    const Receiver tell = [&](TouchSnapshot snapshot) {
        snapshot.resting = resting;
        receiver(snapshot);
    };
    SendWithFirst(tell, alone, TouchSnapshot::Began, TouchSnapshot::AlsoBegan,
                  take(TouchPhase::Began));
    Send(tell, TouchSnapshot::Moved, take(TouchPhase::Moved));
    Send(tell, TouchSnapshot::Canceled, take(TouchPhase::Canceled));
    SendWithFirst(tell, alone, TouchSnapshot::Ended, TouchSnapshot::AlsoEnded,
                  take(TouchPhase::Ended));
}

TouchPoint TouchReader::Follow(const Touch& touch) {
    TouchPoint point = ToPoint(touch);
    if (touch.phase == TouchPhase::Began) {
        tracks[touch.fingerId] = {};
    }
    const auto found = tracks.find(touch.fingerId);
    if (found == tracks.end()) {
        return point;
    }
    Track& track = found->second;
    if (touch.deltaX * touch.deltaX + touch.deltaY * touch.deltaY >= 1) {
        track.speedX = touch.deltaX;
        track.speedY = touch.deltaY;
    } else {
        track.speedX = (touch.x - track.x) * touch.deltaTime;
        track.speedY = (touch.y - track.y) * touch.deltaTime;
    }
    track.x = touch.x;
    track.y = touch.y;
    point.deltaX = track.speedX;
    point.deltaY = track.speedY;
    if (touch.phase == TouchPhase::Ended || touch.phase == TouchPhase::Canceled) {
        tracks.erase(found);
    }
    return point;
}

void TouchReader::SendCanceled(const Receiver& receiver) {
    locked = true;
    Points points;
    for (int i = 0; i < Input::TouchCount(); ++i) {
        const Touch touch = Input::GetTouch(i);
        if (touch.phase != TouchPhase::Began) {
            points.push_back(ToPoint(touch));
            tracks.erase(touch.fingerId);
        }
    }
    Send(receiver, TouchSnapshot::Canceled, std::move(points));
}

}  // namespace heron
