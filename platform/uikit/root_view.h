#pragma once

#include <memory>

#include "platform/uikit/modal_view.h"
#include "platform/uikit/view.h"

namespace uikit {

// The whole screen of the device, over the game's picture: pages at the bottom, panels as they were
// opened, alerts on top. Views belong to the main thread.
//
// While a modal view is open, it and what lies above it take all touches and keys. Otherwise a view
// takes the touches inside its frame, and the game gets the rest.
class RootView : public View {
  public:
    // Takes the place over the game's picture on first use. Throws std::logic_error on any thread
    // but the main one.
    static RootView& Instance();
    static void Close();  // removes all views and gives the place back

    // Pixels to a point: the profile's scale or, without one, the largest that leaves room for
    // every dialog.
    static float Scale();

    void AddSubview(const std::shared_ptr<View>& view) override;
    std::shared_ptr<ModalView> Top() const;               // the topmost modal view, or null
    std::vector<std::shared_ptr<View>> TopViews() const;  // it and all above it; all without one

    // One step of the device: prepared answers act, and the host's keyboard follows the focus.
    void Step();

    // True once after something on the screen may have changed.
    bool TakeChange();

    bool TakePointer(const engine::PointerEvent& event);
    bool TakeKey(const engine::KeyPress& press);
    bool TakeText(const engine::TypedText& typed);
    void DrawOver(engine::Texture& picture);

  private:
    static constexpr int64_t QuietMs = 500;

    RootView() = default;
    void FollowScreen();
    std::shared_ptr<View> FindTaker(const Touch& touch) const;
    void FollowFocus();
    bool IsUnseen() const;

    std::weak_ptr<View> touched;  // gets the finger's moves and its end
    int finger = -1;              // that it follows; -1: none
    int64_t seenFrom = 0;         // when the player has seen the question that came last
    Rect typingAt;                // where the host's keyboard writes; empty: nowhere
    bool hasChanged = false;
};

}  // namespace uikit
