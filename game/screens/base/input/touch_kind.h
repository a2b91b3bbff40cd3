#pragma once

namespace heron {

// The kinds of touch areas on the game's main layer: how each looks when touched, and which key it
// presses or which value of the top window it sets. The number of an area (its `sub`) names the key
// or the value; see ParamId.
struct TouchKind {
    enum Id : int {
        TitleEntry = 0,  // moves the title's menu; released, it selects
        HeldArrow = 1,   // its key is held as long as the finger stays, with a pop
        Button = 2,      // over the whole layer it means "go on"
        Tab = 3,         // a field that keeps its glow
        KeyTap = 4,      // one key at a tap
        HeldKey = 5,     // its key is held
        KeyPress = 6,    // its key at the press
        KeyRelease = 7,  // and at the release
        MainMenuRow = 8,
        MenuRow = 9,
        PagedRow = 10,  // of a list with pages
        ScrolledRow = 11,
        ScrollBar = 12,  // draws itself; dragged by its column
        Strip = 13,      // beside a list: dragging scrolls
        WideBar = 14,
        HiddenBar = 15,
        Field = 16,       // around a list, as Strip
        Floor = 17,       // of the shop; its screen takes all events
        PageArrow = 18,   // as HeldArrow
        LevelTrack = 19,  // a row of steps; draws itself
        ValueLeft = 20,   // arrows beside a value; draw themselves
        ValueRight = 21,
        Repeat = 22,  // sets its value in each frame
        FramedSprite = 23,
        FramedLeft = 24,
        FramedRight = 25,
        Count
    };
};

}  // namespace heron
