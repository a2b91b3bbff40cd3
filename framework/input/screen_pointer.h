#pragma once

#include <deque>
#include <optional>

#include "framework/core/maths/geometry_values.h"

namespace heron {

// How and where the player points: with the keys alone, or with a finger. Places are pixels of the
// screen.
class ScreenPointer {
  public:
    virtual ~ScreenPointer() = default;

    enum class PointerMode { Keys, Touch };
    PointerMode GetPointerMode() const { return pointerMode; }
    void NextPointerMode();

    // --- The cursor, which keeps away from the edges ---

    void SetCursor(FloatPoint place);                      // where somebody wants it from now on
    FloatPoint GetCursorTarget() const { return target; }  // the same, also beyond the edges
    void MoveCursor(FloatPoint place);                     // for the moment
    void StepCursor(int columns, int rows);  // from where it is, by pointerStep of the width each
    float pointerStep = 0.1f;

    std::optional<FloatPoint> GetCursor() const;  // none for the keys
    void ResetCursorState();                      // back to the left top corner, unseen

    // Moves it, and lets it be seen for 12 frames, whatever the mode.
    void ShowCursorAt(FloatPoint place);
    std::optional<FloatPoint> GetShownCursor() const;

    // --- Points that somebody follows, by two numbers of his own ---

    struct PointRecord {
        static constexpr int New = 4;
        int key, subKey;
        bool isActive;
        IntPoint place;
        int state = New;  // its owner's
    };
    PointRecord& SetPointRecord(int key, IntPoint place, int subKey = 0);  // active again
    void DeactivatePointRecords();
    void ResetPointRecordStates();
    const std::deque<PointRecord>& GetPointRecords() const { return records; }
    void ResetPointerState();  // forgets them, and the step

  protected:
    explicit ScreenPointer(FloatPoint start) : target(start), cursor(start) {}
    virtual IntPoint GetViewSize() const = 0;
    void EndPointerFrame();

  private:
    PointerMode pointerMode = PointerMode::Keys;
    FloatPoint target, cursor;
    int shownFrames = 0;
    std::deque<PointRecord> records;
};

}  // namespace heron
