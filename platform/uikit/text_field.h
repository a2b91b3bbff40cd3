#pragma once

#include <cstdint>
#include <functional>
#include <string>
#include <string_view>

#include "platform/uikit/view.h"

namespace uikit {

// One line that the player types. It knows Backspace, Delete, the arrows, Home and End, with Shift
// to select, and Ctrl with A, C, X and V; a finger places the caret and selects. What an input
// method composes is underlined, and part of the text already; until it is finished, the keys
// belong to the input method.
class TextField : public View {
  public:
    static constexpr size_t LongestText = 1024;  // characters

    enum class Keyboard { Default, Number, Address };
    Keyboard keyboard = Keyboard::Default;  // Number drops all but digits
    std::function<void()> onReturn;         // without it Return goes to the dialog
    Font font = Font::System(16);
    Color textColor = Ink;
    Color selectionColor = PaleTeal;

    // Control characters are dropped, but for line feeds, which a pasted text may hold.
    void SetText(std::string_view text);
    std::string GetText() const;

    void Focus() { hasFocus = true; }  // it gets the keys and texts from now on
    bool HasFocus() const { return hasFocus; }
    void SelectAll();
    void EndComposition() { composedFrom = composedTo; }  // what it has written stays
    Rect CaretPlace() const;                              // on the screen, as high as the field

    void Draw(Painter& painter) override;
    bool Pointer(const Touch& touch) override;
    bool Key(const engine::KeyPress& press) override;
    bool Text(const engine::TypedText& typed) override;

  private:
    bool Shortcut(engine::KeyCode key);
    void Insert(std::string_view text);  // in place of the selection
    void Erase(size_t from, size_t to);
    void MoveTo(size_t place, bool selects);
    std::string Selected() const;
    float WidthUpTo(size_t place) const;
    size_t PlaceAt(float x) const;

    std::u32string characters;
    size_t caret = 0;
    size_t anchor = 0;  // the selection's other end
    float scroll = 0;   // points of the text that lie left of the field
    int64_t moved = 0;  // when the caret last moved: it then shows for a while
    bool hasFocus = false;
    size_t composedFrom = 0, composedTo = 0;
};

}  // namespace uikit
