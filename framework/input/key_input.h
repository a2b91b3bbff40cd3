#pragma once

#include <array>
#include <bit>
#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

#include "framework/core/values/button_state.h"
#include "platform/engine/key_code.h"

namespace heron {

// The keys that screens ask for, one bit each. The digits 0 to 9 are bits 0 to 9.
struct Keys {
    static constexpr uint32_t Asterisk = 1u << 10;
    static constexpr uint32_t Info = 1u << 11;
    static constexpr uint32_t Larger = 1u << 12;
    static constexpr uint32_t Smaller = 1u << 13;
    static constexpr uint32_t Left = 1u << 16;
    static constexpr uint32_t Up = 1u << 17;
    static constexpr uint32_t Right = 1u << 18;
    static constexpr uint32_t Down = 1u << 19;
    static constexpr uint32_t Select = 1u << 20;
    static constexpr uint32_t Soft1 = 1u << 21;
    static constexpr uint32_t Soft2 = 1u << 22;
    static constexpr uint32_t Clear = 1u << 31;

    // A touch area names a key by the number of its bit.
    static constexpr int NumberOf(uint32_t key) { return std::countr_zero(key); }
    static constexpr uint32_t FromNumber(int number) { return 1u << (number & 31); }

    static constexpr int None = -1;
    static int FromCode(engine::KeyCode code);  // the bit's number, or None

    // The keyboard's key behind one of the special numbers, 8 and 9; none for all others.
    static constexpr engine::KeyCode SpecialKeyCode(int number) {
        return number == 8   ? engine::KeyCode::Keypad0
               : number == 9 ? engine::KeyAfter(engine::KeyCode::Keypad0, 4)
                             : engine::KeyCode::None;
    }
};

// The keyboard, the keys on the screen, and the labels of the soft keys. What a key does between
// two frames counts in the next one; EndFrame of the key state makes it so.
class KeyInput {
  public:
    virtual ~KeyInput() = default;

    // --- From the keyboard ---

    // Elements of a window that want keys get them in its place; `takers` are their states.
    using States = std::vector<ButtonState*>;
    void OnKeyDown(engine::KeyCode code, const States& takers = {});
    void OnKeyUp(engine::KeyCode code, const States& takers = {});
    void ForgetShift() { loneShift = engine::KeyCode::None; }  // what is held counts no more
    void SetDisabledKeys(uint32_t mask) { disabledKeys = mask; }

    // --- From touches and screens ---

    // Holds the keys until ClearKeyBits. Without `asPress` they are down but count as pressed long
    // before.
    void SetKeyBits(uint32_t mask, bool asPress = true);
    void ClearKeyBits(uint32_t mask);
    void PulseKeys(uint32_t mask);        // for one frame
    void MarkKeysPressed(uint32_t mask);  // in this frame still

    // --- What screens ask ---

    bool IsKeyDown(uint32_t mask) const { return active->IsHeld(mask); }
    bool IsKeyPressed(uint32_t mask) { return active->IsPressed(mask); }
    bool ConsumeKeyPress(uint32_t mask) { return active->TakePressed(mask); }  // once a press
    // Once at the press, and again in each frame after the key was held for a while.
    bool IsKeyRepeated(uint32_t mask) const { return active->WasHeldBefore(mask, keyRepeatDelay); }
    bool WasPressedAgain(uint32_t mask) const {
        return active->WasPressedAgain(mask, doublePressWindow);
    }
    uint32_t GetLatchedKeys() const { return active->flags; }  // held until they are cleared
    int keyRepeatDelay = 10;                                   // frames
    int doublePressWindow = 4;                                 // frames

    // While such an element reacts, its state is asked; null ends that.
    ButtonState& GetKeyState() { return *active; }
    void SetKeyStateOverride(ButtonState* state) { active = state ? state : &own; }

    // --- Soft keys ---

    // The labels that the top window wants; they are shown from the end of the frame on.
    using SoftLabels = std::array<std::string, 4>;
    void SetSoftLabels(SoftLabels labels) { pendingLabels = std::move(labels); }
    const SoftLabels& GetPendingLabels() const { return pendingLabels; }
    void ApplySoftLabels() { softLabels = pendingLabels; }
    void SetSoftLabel(size_t slot, std::string label);  // shown at once
    const std::string& GetSoftLabel(size_t slot) const { return softLabels.at(slot); }
    const std::string& GetSoftLabel1() const { return softLabels[0]; }
    const std::string& GetSoftLabel2() const { return softLabels[1]; }

    // The keyboard's back and menu keys press the soft key that has one of these words, in any
    // case.
    void AddBackLabel(std::string_view text) { AddWord(backWords, text); }
    void AddMenuLabel(std::string_view text) { AddWord(menuWords, text); }
    bool IsBackLabel(std::string_view text) const { return HasWord(backWords, text); }
    bool IsMenuLabel(std::string_view text) const { return HasWord(menuWords, text); }

  protected:
    virtual void TellRawKey(engine::KeyCode) {}  // goes down, before anything comes of it
    virtual void TellKeys(uint32_t /*mask*/, bool /*areDown*/) {}  // each time some change

  private:
    using Words = std::vector<std::string>;
    static void AddWord(Words& words, std::string_view text);
    static bool HasWord(const Words& words, std::string_view text);
    uint32_t MaskOf(engine::KeyCode code) const;  // 0 for a key without a bit
    void PressBackOrMenu(engine::KeyCode code);

    ButtonState own;
    ButtonState* active = &own;
    engine::KeyCode loneShift = engine::KeyCode::None;  // is held, and has served no other key
    uint32_t disabledKeys = 0;
    SoftLabels pendingLabels, softLabels;
    Words backWords{"back", "cancel"};
    Words menuWords{"menu", "options", "help"};
};

}  // namespace heron
