#pragma once

namespace engine {

// Letters and digits have their ASCII codes (lower case), also those without a name here.
enum class KeyCode : int {
    None = 0,
    Backspace = 8,
    Tab = 9,
    Return = 13,
    Escape = 27,
    Space = 32,
    Hash = 35,
    Asterisk = 42,
    Plus = 43,
    Minus = 45,
    Alpha0 = 48,  // Alpha1 to Alpha9 follow
    Semicolon = 59,
    Equals = 61,
    A = 97,
    D = 100,
    M = 109,
    Q = 113,
    S = 115,
    V = 118,
    W = 119,
    Z = 122,
    Delete = 127,
    Keypad0 = 256,  // Keypad1 to Keypad9 follow
    KeypadDivide = 267,
    KeypadMultiply = 268,
    KeypadMinus = 269,
    KeypadPlus = 270,
    KeypadEnter = 271,
    UpArrow = 273,
    DownArrow = 274,
    RightArrow = 275,
    LeftArrow = 276,
    Home = 278,
    End = 279,
    F11 = 292,
    F12 = 293,
    RightShift = 303,
    LeftShift = 304,
    RightControl = 305,
    LeftControl = 306,
    RightAlt = 307,
    LeftAlt = 308,
    LeftSystem = 311,
    RightSystem = 312,
    Other = 400,  // each key that the game does not know
};

// The code `steps` after `first`: KeyAfter(KeyCode::Keypad0, 5) is the keypad's 5.
constexpr KeyCode KeyAfter(KeyCode first, int steps) {
    return static_cast<KeyCode>(static_cast<int>(first) + steps);
}

}  // namespace engine
