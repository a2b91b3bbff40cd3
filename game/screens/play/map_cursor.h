#pragma once

#include "game/screens/play/map_view.h"

namespace heron {

// Moves the cursor over the shop, and the view with it. Whoever looks around has it in the middle
// of the view, except near the edge of the map and where a finger has put it. Whoever builds moves
// it through a view that stands still as long as it can. Places are pixels of the map.
class MapCursor {
  public:
    explicit MapCursor(MapView& itsView) : view(itsView) {}

    void MoveTo(IntPoint place);   // and looks there
    void PointTo(IntPoint place);  // without moving the view
    // Moves the view as far as it takes to see so much around the cell, in units of the canvas.
    void GoToCell(CellPos cell, IntPoint margin);

    // A frame: moves by the keys that are held, of Keys::Left, Up, Right and Down, the faster the
    // longer they are; and glides on after a drag. True when something has moved.
    bool Step(uint32_t directions);
    // The same from cell to cell: one for each press, and on and on while the key is held. Each
    // arrow leads along the cells, Up to the upper right and so on round the clock.
    bool StepCells(uint32_t directions);

    // What a finger does. The cursor keeps its place on the screen.
    void Drag(IntPoint way);  // the shop goes with the finger
    void LetGo();             // and glides on for a moment
    void Stop();
    void ScrollTowards(uint32_t directions);  // while it is held at an edge of the view

    // A journey to a place that may itself move: a step each frame, the last one arrives.
    static constexpr int JourneySteps = 6;
    void BeginJourney();
    bool Travel(IntPoint place);  // true when it is there

    // It moves, or did so a moment ago; then it is seen.
    bool IsMoving() const { return restFrames < RestTime; }
    void Fade() { restFrames = RestTime; }
    void ShowForKeys();
    bool IsMovedByKeys() const { return IsMoving() && isByKeys; }

  private:
    static constexpr int RestTime = 40;  // frames

    IntPoint WayOf(uint32_t directions);
    bool EndStep(IntPoint before);
    void Scroll(IntPoint way);
    bool Glide();
    float FrameSpeed();

    MapView& view;
    bool isByKeys = false;  // the last move
    int heldFrames = 0;
    uint32_t heldKeys = 0;  // at the last step between cells
    int restFrames = RestTime;
    int64_t lastFrame = 0;  // ms
    IntPoint lastDrag;
    int dragAge = 0;  // frames
    FloatPoint glide;
    IntPoint journeyStart;
    int journeyStep = 0;
};

}  // namespace heron
