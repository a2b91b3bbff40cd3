#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <string>
#include <type_traits>
#include <typeinfo>
#include <vector>

#include "framework/core/maths/geometry_values.h"
#include "framework/core/values/button_state.h"
#include "framework/graphics/color.h"

namespace heron {

class Graphics;
class Image;
class OffscreenLayer;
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

    explicit UiNode(std::string itsName = "");
    virtual ~UiNode();
    UiNode(const UiNode&) = delete;
    UiNode& operator=(const UiNode&) = delete;

    // An overlay on another element goes to that element's window.
    void AddTo(Window& window);
    void AddTo(UiNode& newParent);
    void Destroy();  // with all elements on it; it does not come back

    void Update();
    void Draw(Graphics& g);
    void DrawAt(Graphics& g, const FloatRect& place);  // where it stays

    // The first element here of just that type and, unless it is empty, that name; null without
    // one. UiNode stands for any type.
    template <class Node>
    std::shared_ptr<Node> FindChild(const std::string& wanted = "") const {
        return Find<Node>(children, wanted, true);
    }
    // The same in a list, where types that are made of it count too.
    template <class Node>
    static std::shared_ptr<Node> Find(const std::vector<std::shared_ptr<UiNode>>& nodes,
                                      const std::string& wanted = "", bool isJustThat = false) {
        for (const std::shared_ptr<UiNode>& node : nodes) {
            const UiNode& own = *node;
            const bool isOther =
                isJustThat && !std::is_same_v<Node, UiNode> && typeid(own) != typeid(Node);
            const auto found = std::dynamic_pointer_cast<Node>(node);
            if (found && !isOther && (wanted.empty() || found->name == wanted)) {
                return found;
            }
        }
        return nullptr;
    }

    // As FindChild, for a whole window: its own elements come first, then those that other windows
    // have over all.
    template <class Node>
    static std::shared_ptr<Node> FindFrom(const Window& seeker, const std::string& wanted = "") {
        return Find<Node>(SeenFrom(seeker), wanted, true);
    }

    // The keys of a window's elements that want some.
    static void AddKeyStates(const Window& window, std::vector<ButtonState*>& states);

    const std::string name;
    const FloatRect& GetBounds() const { return bounds; }  // on the canvas
    void SetBounds(const FloatRect& newBounds);
    bool IsVisible() const { return visible; }
    void SetVisible(bool isShown);
    int alpha = 255;  // 0 hides it, and all on it
    int layer = 0;    // see Window::DrawNodesOfLayers
    OverlayMode overlayMode = Normal;

    // Reacts to keys, with a state of its own, and may register touch areas. An element on another
    // one does as that does, and nothing in a covered window reacts.
    bool interactive = false;
    bool wantsKeys = false;
    bool wantsFocus = false;  // of these only the uppermost gets the keys
    ButtonState input;

    std::function<void(UiNode&)> updateHandler;
    std::function<void(UiNode&, Graphics&)> drawHandler;

    int GetDrawCount() const { return drawCount; }
    bool IsDestroyed() const { return destroyed; }
    Window* GetWindow() const;  // null while it is on none

    // A picture of the element's own: PaintPicture draws it, in each frame while its window is on
    // top, else only after RequestRedraw. See OffscreenLayer for its order among others and its
    // scale.
    void KeepPicture(bool keeps, int order = 0, int scale = 1);
    Image* GetPicture() const;
    void RequestRedraw() { redrawRequested = true; }
    Argb pictureColor = Black;  // where nothing is drawn

  protected:
    virtual void OnUpdate() {}
    // The view's keys are this element's meanwhile. What it leaves of them is its window's.
    virtual void OnInput() {}
    virtual void OnDraw(Graphics&) {}  // before painting; may change the bounds
    virtual void Paint(Graphics&) {}
    virtual void PaintPicture(Graphics&) {}
    virtual IntPoint PictureSize() const;  // as large as the element
    virtual void OnVisibleChanged() {}
    virtual void OnDestroy() {}
    // Both come whenever the bounds are set, and before each painting.
    virtual void OnMoved() {}
    virtual void OnResized() {}

  private:
    friend class Window;
    class CurrentNode;

    void PaintWithChildren(Graphics& g);
    bool ReactsNow() const;
    bool IsOnTop() const;
    bool RenewPicture(Graphics& g, bool isNew);
    static std::vector<std::shared_ptr<UiNode>> SeenFrom(const Window& seeker);
    int FocusPriority() const;

    const uint64_t number = ++lastNumber;
    static inline uint64_t lastNumber = 0;

    std::vector<std::shared_ptr<UiNode>> children;
    // Who holds this element; both forget it when they go. The window only without a parent.
    UiNode* parent = nullptr;
    Window* window = nullptr;
    FloatRect bounds;
    bool visible = true;
    int drawCount = 0;
    bool destroyed = false;
    std::unique_ptr<OffscreenLayer> picture;
    bool redrawRequested = false;
};

}  // namespace heron
