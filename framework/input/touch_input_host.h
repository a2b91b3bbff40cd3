#pragma once

#include <memory>
#include <vector>

#include "framework/input/rect_editor.h"
#include "framework/input/touch_input.h"

namespace heron {

// Leads the layers of the screen through each frame together: a touch goes to the area with the
// highest priority, whichever layer it lies on. Among equal ones the area registered last, of the
// last layer, comes first.
class TouchInputHost {
  public:
    virtual ~TouchInputHost() = default;

    std::vector<std::shared_ptr<TouchInput>> controllers;  // the layers, bottom first

    void OnRawTouch(const TouchSnapshot& snapshot);
    virtual void OnWheel(IntPoint, int) {}  // a place in pixels, and notches
    void OnRawKey(engine::KeyCode code);
    void OnKeyBits(uint32_t mask, bool areDown);

    // With the areas of the last painting; delivers the events.
    virtual void Update();

    // Before each painting, which registers the areas anew.
    void ClearAllAreas();
    void BeforePaint(Graphics& g);
    virtual void Paint(Graphics& g);
    void AfterPaint(Graphics& g);
    virtual void PaintOverlay(Graphics&) {}

    // For developers: shows where all areas are.
    void DrawAreaBoxes(Graphics& g) const;

    // For developers: a stencil keeps each layer within its place on the screen, whatever clips it
    // sets itself, or shows only what it paints around that.
    enum class Stencil { Off, Within, Around };
    static void SetStencilPainting(Stencil mode) { stencil = mode; }
    static bool IsStencilPainting() { return stencil != Stencil::Off; }

    static TouchInput* PaintingController() { return painting; }  // null between the layers

    IntRect Bounds() const;  // of all layers, in pixels of the screen

  private:
    static void TurnNotch();
    static void PaintOne(Graphics& g, TouchInput& layer);

    static inline Stencil stencil = Stencil::Off;
    static inline TouchInput* painting = nullptr;

    std::vector<std::shared_ptr<TouchArea>> allAreas;
    RectEditor editor;
};

}  // namespace heron
