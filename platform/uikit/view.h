#pragma once

#include <memory>
#include <string>
#include <vector>

#include "platform/engine/overlay.h"
#include "platform/uikit/look.h"
#include "platform/uikit/painter.h"
#include "platform/uikit/shapes.h"

namespace uikit {

// A finger or the mouse's wheel, in the coordinates of the view that gets it.
struct Touch {
    engine::PointerAction action = engine::PointerAction::Down;
    Point at;
    float wheel = 0;  // notches, positive away from the person
};

// A rectangle on the screen with other views in it. A view lives as long as it lies in another one,
// or somebody holds it.
class View : public std::enable_shared_from_this<View> {
  public:
    virtual ~View() = default;

    Rect frame;  // in the view around it
    int tag = 0;
    bool hidden = false;
    Color backgroundColor = Clear;
    float borderWidth = 0;
    Color borderColor = Grey;
    float cornerRadius = 0;
    bool clipsToBounds = false;

    void SetCenter(Point center);
    Rect Bounds() const { return {0, 0, frame.width, frame.height}; }
    Point Origin() const;  // of its top left corner on the screen

    // The new one lies on top of those of its own and of lower levels. Throws std::bad_weak_ptr in
    // a constructor, where nobody holds this view yet.
    virtual void AddSubview(const std::shared_ptr<View>& view);
    void RemoveFromSuperview();
    std::shared_ptr<View> Superview() const { return superview.lock(); }
    const std::vector<std::shared_ptr<View>>& Subviews() const { return subviews; }

    std::shared_ptr<View> ViewWithTag(int wanted);  // itself first, then depth first; or null
    std::shared_ptr<View> HitTest(Point at);        // the innermost visible view there, or null

    // Paints the view and all that lies in it; the origin is the outer view's.
    void Paint(Painter& painter);

    // What a kind of view does; true when it took the event. A view that took a Down gets the Moves
    // and the Up, wherever they happen, or a Cancel when something takes the finger away from it.
    // Keys and texts are offered to the subviews, topmost first.
    virtual void Draw(Painter&) {}  // over the background; the origin is its own
    virtual bool Pointer(const Touch&) { return false; }
    virtual void Cancel() {}
    virtual bool Key(const engine::KeyPress& press);
    virtual bool Text(const engine::TypedText& typed);

    enum class Level { Page, Panel, Alert };
    virtual Level GetLevel() const { return Level::Panel; }

  private:
    std::weak_ptr<View> superview;
    std::vector<std::shared_ptr<View>> subviews;  // the topmost last
};

// All views of a kind inside `view`, itself included, from the bottom to the top.
template <class Kind>
void Collect(const std::shared_ptr<View>& view, std::vector<std::shared_ptr<Kind>>& found) {
    if (auto match = std::dynamic_pointer_cast<Kind>(view)) {
        found.push_back(std::move(match));
    }
    for (const std::shared_ptr<View>& inner : view->Subviews()) {
        Collect(inner, found);
    }
}

}  // namespace uikit
