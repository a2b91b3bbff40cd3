#pragma once

#include "game/data/menu_mode.h"

namespace heron {

// What all menus have, each in its own way: its soft keys, its title, and how it lies over others.
struct MenuRow {
    const char* leftKey;   // SoftLabel
    const char* rightKey;  // likewise; without one the back key selects
    int offset;            // by which it stands lower over the shop, clear of the status bar
    const char* title;     // empty when it depends on what the menu shows

    enum Trait : unsigned {
        None = 0,
        Small = 1,       // a column of commands, which stays at its place beside others
        PicksFirst = 2,  // the first tap on a row only moves the cursor there
        Tells = 4,       // only says something: the next of its kind waits until it has closed
    };
    unsigned traits = None;

    bool Has(Trait trait) const { return (traits & trait) != 0; }
};

const MenuRow& MenuRowOf(MenuMode mode);

}  // namespace heron
