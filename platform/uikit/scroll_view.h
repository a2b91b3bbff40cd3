#pragma once

#include <string>

#include "platform/uikit/drag.h"
#include "platform/uikit/view.h"

namespace uikit {

// A window on something higher than itself, moved by dragging and by the wheel. A bar at its side
// shows where it stands.
class ScrollView : public View {
  public:
    ScrollView() { clipsToBounds = true; }

    void Draw(Painter& painter) final;
    bool Pointer(const Touch& touch) override;
    virtual float ContentHeight() const = 0;  // at the present width, points

  protected:
    virtual void DrawContent(Painter& painter) const = 0;  // the origin is the content's own
    virtual void Tap(Point) {}                             // a finger that did not drag

    float offset = 0;  // points of the content above the window

  private:
    void ScrollTo(float wanted);

    Drag drag;
};

// A text of any length.
class TextView : public ScrollView {
  public:
    std::string text;
    Font font = Font::System(13);
    Color color = Ink;
    Align align = Align::Left;

    float ContentHeight() const override;

  protected:
    void DrawContent(Painter& painter) const override;

  private:
    Rect Place() const;  // leaves room for the bar
};

}  // namespace uikit
