#include "framework/input/key_input.h"

#include <algorithm>

#include "framework/core/program/framework_config.h"
#include "framework/core/text/string_util.h"
#include "framework/input/view_hooks.h"

namespace heron {

using engine::KeyCode;

int Keys::FromCode(KeyCode code) {
    if (code >= KeyCode::Keypad0 && code <= KeyAfter(KeyCode::Keypad0, 9)) {
        return static_cast<int>(code) - static_cast<int>(KeyCode::Keypad0);
    }
    switch (code) {
        case KeyCode::LeftControl:
        case KeyCode::RightControl:
            return FrameworkConfig::debugDialogs ? 4 : None;
        case KeyCode::KeypadMultiply:
        case KeyCode::Asterisk:
            return 10;
        case KeyCode::KeypadDivide:
        case KeyCode::Hash:
            return 11;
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
    return key == Keys::None ? 0 : 1u << key & ~disabledKeys;
}

void KeyInput::OnKeyDown(KeyCode code, const States& others) {
    TellRawKey(code);
    own.flags |= MaskOf(code);
    for (ButtonState* state : others) {
        state->flags |= MaskOf(code);
    }
    TellKeys(MaskOf(code), true);
    const bool isBackOrMenu =
        code == KeyCode::Backspace || code == KeyCode::Escape || code == KeyCode::M;
    if (isBackOrMenu && !ViewHooks::Get().isFinished()) {
        PressBackOrMenu(code);
    }
}

void KeyInput::OnKeyUp(KeyCode code, const States& others) {
    own.flags &= ~MaskOf(code);
    for (ButtonState* state : others) {
        state->flags &= ~MaskOf(code);
    }
    TellKeys(MaskOf(code), false);
}

void KeyInput::PressBackOrMenu(KeyCode code) {
    GetKeyState().specialIncoming = true;
    for (const std::string& word : code == KeyCode::M ? menuWords : backWords) {
        for (size_t i = 0; i < softLabels.size(); ++i) {
            if (StringUtil::ToLower(softLabels[i]) == word) {
                SetKeyBits(Keys::Soft1 << i);
                return;
            }
        }
    }
    ViewHooks::Get().handleBack(code == KeyCode::Escape);
}

void KeyInput::SetKeyBits(uint32_t mask, bool asPress) {
    ButtonState& state = GetKeyState();
    state.incoming |= mask;
    state.flags |= mask;
    state.released = asPress ? state.released & ~mask : state.released | mask;
    TellKeys(mask, true);
}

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
    ApplySoftLabels();
}

void KeyInput::AddWord(Words& words, std::string_view text) {
    // An empty word would stand for every soft key without a label.
    if (!text.empty() && !HasWord(words, text)) {
        words.push_back(StringUtil::ToLower(text));
    }
}

bool KeyInput::HasWord(const Words& words, std::string_view text) {
    return std::ranges::find(words, StringUtil::ToLower(text)) != words.end();
}

}  // namespace heron
