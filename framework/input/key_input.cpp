/*
 * Turns keyboard events and touches into key bits of a ButtonState. Keyboard keys go through
 * Keys::FromCode and MaskOf into the states of the takers, or into `own` without takers; the other
 * calls work on the active state, which may be an override. Held keys are set in `flags`, while
 * short presses go into `incoming`. Each change is also told to TellKeys, so a subclass can follow
 * along.
 */
#include "framework/input/key_input.h"

#include <algorithm>

#include "framework/core/program/framework_config.h"
#include "framework/core/text/string_util.h"
#include "framework/input/view_hooks.h"
#include "platform/engine/input.h"

namespace heron {

using engine::KeyCode;

namespace {

bool IsShift(KeyCode code) {
    return code == KeyCode::LeftShift || code == KeyCode::RightShift;
}

// Together with Shift they belong to the desktop: they choose another keyboard or window.
bool IsDesktopKeyHeld() {
    constexpr std::array Codes{KeyCode::LeftControl, KeyCode::RightControl, KeyCode::LeftAlt,
                               KeyCode::RightAlt,    KeyCode::LeftSystem,   KeyCode::RightSystem};
    // Asks the engine, because Alt and the system keys have no bit and leave no trace in the key
    // states.
    return std::ranges::any_of(Codes, engine::Input::GetKey);
}

}  // namespace

int Keys::FromCode(KeyCode code) {
    if (code >= KeyCode::Keypad0 && code <= KeyAfter(KeyCode::Keypad0, 9)) {
        return static_cast<int>(code) - static_cast<int>(KeyCode::Keypad0);
    }
    // The numbers are bit positions of the constants in Keys. 21 to 24 are the four soft keys in a
    // row, which PressBackOrMenu relies on when it shifts Soft1.
    switch (code) {
        case KeyCode::LeftControl:
        case KeyCode::RightControl:
            // Shares its bit with keypad 4.
            return FrameworkConfig::debugDialogs ? 4 : None;
        case KeyCode::KeypadMultiply:
        case KeyCode::Asterisk:
            return 10;
        case KeyCode::KeypadDivide:
        case KeyCode::Hash:
            return 11;
        // What bears a plus on one keyboard or another. Most need Shift for it.
        case KeyCode::Plus:
        case KeyCode::Equals:
        case KeyCode::Semicolon:
        case KeyCode::KeypadPlus:
            return 12;
        case KeyCode::Minus:
        case KeyCode::KeypadMinus:
            return 13;
        case KeyCode::LeftArrow:
            return 16;
        case KeyCode::UpArrow:
            return 17;
        case KeyCode::RightArrow:
            return 18;
        case KeyCode::DownArrow:
            return 19;
        case KeyCode::KeypadEnter:
        case KeyCode::Return:
        case KeyCode::Space:
        case KeyCode::Z:
            return 20;
        case KeyCode::LeftShift:
            return 21;
        case KeyCode::RightShift:
            return 22;
        case KeyCode::F11:
            return 23;
        case KeyCode::F12:
            return 24;
        case KeyCode::Backspace:
            return 31;
        default:
            return None;
    }
}

uint32_t KeyInput::MaskOf(KeyCode code) const {
    const int key = Keys::FromCode(code);
    // None is tested first, as a shift by -1 is undefined. Z gives 1 << 20, or 0 when that bit is
    // disabled.
    return key == Keys::None ? 0 : 1u << key & ~disabledKeys;
}

// Shift also helps other keys. So it counts when it is let go, and only if none of them came.
void KeyInput::OnKeyDown(KeyCode code, const States& takers) {
    TellRawKey(code);
    // Any other key that goes down resets this, so Shift followed by Semicolon yields only the
    // plus bit.
    loneShift = IsShift(code) && !IsDesktopKeyHeld() ? code : KeyCode::None;
    if (IsShift(code)) {
        return;
    }
    for (ButtonState* state : takers.empty() ? States{&own} : takers) {
        state->flags |= MaskOf(code);
    }
    TellKeys(MaskOf(code), true);
    const bool isBackOrMenu =
        code == KeyCode::Backspace || code == KeyCode::Escape || code == KeyCode::M;
    if (isBackOrMenu && !ViewHooks::Get().isFinished()) {
        PressBackOrMenu(code);
    }
}

void KeyInput::OnKeyUp(KeyCode code, const States& takers) {
    if (loneShift == code) {
        ForgetShift();
        for (ButtonState* state : takers.empty() ? States{&own} : takers) {
            // Shift is already up, so it goes into `incoming` and not into `flags`, where it would
            // count as held.
            state->incoming |= MaskOf(code);
        }
        TellKeys(MaskOf(code), true);
    }
    own.flags &= ~MaskOf(code);  // the key may have gone down before there were takers
    for (ButtonState* state : takers) {
        state->flags &= ~MaskOf(code);
    }
    TellKeys(MaskOf(code), false);
}

void KeyInput::PressBackOrMenu(KeyCode code) {
    GetKeyState().specialIncoming = true;
    // The order of the words decides before the order of the slots: with the labels "Cancel" and
    // "Back", "back" is found first and the second soft key is pressed.
    for (const std::string& word : code == KeyCode::M ? menuWords : backWords) {
        for (size_t i = 0; i < softLabels.size(); ++i) {
            if (StringUtil::ToLower(softLabels[i]) == word) {
                SetKeyBits(Keys::Soft1 << i);
                return;
            }
        }
    }
    // Reached when no label shown matches, for the menu key as well.
    ViewHooks::Get().handleBack(code == KeyCode::Escape);
}

// Sets both fields, so the keys count in the next frame and stay held after it; `released` tells a
// fresh press from an old one.
void KeyInput::SetKeyBits(uint32_t mask, bool asPress) {
    ButtonState& state = GetKeyState();
    state.incoming |= mask;
    state.flags |= mask;
    state.released = asPress ? state.released & ~mask : state.released | mask;
    TellKeys(mask, true);
}

// `incoming` stays, so a key that is set and cleared between two frames is not lost.
void KeyInput::ClearKeyBits(uint32_t mask) {
    GetKeyState().flags &= ~mask;
    TellKeys(mask, false);
}

void KeyInput::PulseKeys(uint32_t mask) {
    GetKeyState().incoming |= mask;
    TellKeys(mask, true);
    TellKeys(mask, false);
}

void KeyInput::MarkKeysPressed(uint32_t mask) {
    GetKeyState().AddPressed(mask);
    TellKeys(mask, true);
    TellKeys(mask, false);
}

void KeyInput::SetSoftLabel(size_t slot, std::string label) {
    pendingLabels.at(slot) = std::move(label);
    // Copies all four labels, so others that are still pending are shown now too. A slot above 3
    // throws before that.
    ApplySoftLabels();
}

void KeyInput::AddWord(Words& words, std::string_view text) {
    // An empty word would stand for every soft key without a label.
    if (!text.empty() && !HasWord(words, text)) {
        words.push_back(StringUtil::ToLower(text));
    }
}

// Lowers only `text`, so the lists themselves have to hold lower case, as AddWord ensures.
bool KeyInput::HasWord(const Words& words, std::string_view text) {
    return std::ranges::find(words, StringUtil::ToLower(text)) != words.end();
}

}  // namespace heron
