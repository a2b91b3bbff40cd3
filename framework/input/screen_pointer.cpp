#include "framework/input/screen_pointer.h"

#include <algorithm>

namespace heron {

namespace {

constexpr int ShownFrames = 12;
constexpr float Edge = 8;  // pixels

}  // namespace

void ScreenPointer::NextPointerMode() {
    pointerMode = pointerMode == PointerMode::Keys ? PointerMode::Touch : PointerMode::Keys;
}

// --- The cursor ---

void ScreenPointer::SetCursor(FloatPoint place) {
    target = place;
    MoveCursor(place);
}

void ScreenPointer::MoveCursor(FloatPoint place) {
    const auto inside = [](float at, int size) {
        return std::min(std::max(at, Edge), static_cast<float>(size) - Edge);
    };
    const IntPoint size = GetViewSize();
    cursor = {inside(place.x, size.x), inside(place.y, size.y)};
}

void ScreenPointer::StepCursor(int columns, int rows) {
    const float step = pointerStep * static_cast<float>(GetViewSize().x);
    MoveCursor({cursor.x + step * static_cast<float>(columns),
                cursor.y + step * static_cast<float>(rows)});
}

std::optional<FloatPoint> ScreenPointer::GetCursor() const {
    return pointerMode == PointerMode::Touch ? std::optional(cursor) : std::nullopt;
}

void ScreenPointer::ResetCursorState() {
    target = cursor = {};
    shownFrames = 0;
}

void ScreenPointer::ShowCursorAt(FloatPoint place) {
    MoveCursor(place);
    shownFrames = ShownFrames;
}

std::optional<FloatPoint> ScreenPointer::GetShownCursor() const {
    return shownFrames > 0 ? std::optional(cursor) : std::nullopt;
}

void ScreenPointer::EndPointerFrame() {
    shownFrames = std::max(shownFrames - 1, 0);
}

// --- Points ---

ScreenPointer::PointRecord& ScreenPointer::SetPointRecord(int key, IntPoint place, int subKey) {
    const auto found = std::ranges::find_if(records, [=](const PointRecord& record) {
        return record.key == key && record.subKey == subKey;
    });
    PointRecord& record =
        found != records.end() ? *found : records.emplace_back(PointRecord{key, subKey, true, {}});
    record.isActive = true;
    record.place = place;
    return record;
}

void ScreenPointer::DeactivatePointRecords() {
    for (PointRecord& record : records) {
        record.isActive = false;
    }
}

void ScreenPointer::ResetPointRecordStates() {
    for (PointRecord& record : records) {
        record.state = PointRecord::New;
    }
}

void ScreenPointer::ResetPointerState() {
    pointerStep = 0.1f;
    records.clear();
}

}  // namespace heron
