#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "framework/core/maths/geometry_values.h"
#include "framework/core/values/button_state.h"

namespace heron {

class Graphics;
class Window;

// An element of a window that stays from frame to frame, with elements of its own on it. Its window
// or its parent keeps it, updates it and draws it in the order of adding.
class UiNode : public std::enable_shared_from_this<UiNode> {
  public:
    enum OverlayMode {
        Normal,
        Overlay,  // drawn and updated after all windows
        Manual,   // updated as usual, but drawn only by a call of Draw
    };

    explicit UiNode(std::string itsName = "") : name(std::move(itsName)) {}
    virtual ~UiNode();
    UiNode(const UiNode&) = delete;
    UiNode& operator=(const UiNode&) = delete;

    // An overlay on another element goes to that element's window.
    void AddTo(Window& window);
    void AddTo(UiNode& newParent);
    void Destroy();  // with all elements on it; it does not come back

    void Update();
    void Draw(Graphics& g);

    // The first element here of that type and, unless it is empty, that name; null without one.
    template <class Node>
    std::shared_ptr<Node> FindChild(const std::string& wanted = "") const {
        return Find<Node>(children, wanted);
    }
    template <class Node>
    static std::shared_ptr<Node> Find(const std::vector<std::shared_ptr<UiNode>>& nodes,
                                      const std::string& wanted = "") {
        for (const std::shared_ptr<UiNode>& node : nodes) {
            const auto found = std::dynamic_pointer_cast<Node>(node);
            if (found && (wanted.empty() || found->name == wanted)) {
                return found;
            }
        }
        return nullptr;
    }

    // The keys of a window's elements that want some.
    static void AddKeyStates(const Window& window, std::vector<ButtonState*>& states);

    const std::string name;
    FloatRect bounds;  // on the canvas
    bool visible = true;
    int alpha = 255;  // 0 hides it, and all on it
    int layer = 0;    // see Window::DrawNodesOfLayers
    OverlayMode overlayMode = Normal;

    // Reacts to keys, with a state of its own, and may register touch areas. An element on another
    // one does as that does, and nothing in a covered window reacts.
    bool interactive = false;
    bool wantsKeys = false;
    ButtonState input;

    std::function<void(UiNode&)> updateHandler;
    std::function<void(UiNode&, Graphics&)> drawHandler;

    int GetDrawCount() const { return drawCount; }
    bool IsDestroyed() const { return destroyed; }
    Window* GetWindow() const;  // null while it is on none

  protected:
    virtual void OnUpdate() {}
    // The view's keys are this element's meanwhile. What it leaves of them is its window's.
    virtual void OnInput() {}
    virtual void OnDraw(Graphics&) {}  // before painting; may change the bounds
    virtual void Paint(Graphics&) {}
    virtual void OnDestroy() {}

  private:
    friend class Window;
    class CurrentNode;

    void PaintWithChildren(Graphics& g);
    bool ReactsNow() const;

    const uint64_t number = ++lastNumber;
    static inline uint64_t lastNumber = 0;

    std::vector<std::shared_ptr<UiNode>> children;
    // Who holds this element; both forget it when they go. The window only without a parent.
    UiNode* parent = nullptr;
    Window* window = nullptr;
    int drawCount = 0;
    bool destroyed = false;
};

}  // namespace heron
