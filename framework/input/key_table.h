#pragma once

#include <cstddef>
#include <span>
#include <vector>

#include "platform/engine/key_code.h"

namespace heron {

// The keyboard for whoever looks at it himself, whatever the windows make of a key. Several keys
// may stand for one entry; 0 to 9 are the digits, of both rows.
class KeyTable {
  public:
    enum Entry : size_t {
        Asterisk = 10,
        Hash,
        Multiply,
        Divide,
        Up,
        Right,
        Down,
        Left,
        Select,
        Escape,
        Home,
        Backspace,
        Menu,
        Soft3,
        Soft4,
        Soft1,  // this and the next one are missing in desktopMode
        Soft2,
    };

    KeyTable();  // by the settings of that moment

    size_t Size() const { return entries.size(); }
    std::span<const engine::KeyCode> CodesOf(size_t entry) const { return entries.at(entry); }
    bool IsDown(size_t entry) const;  // in this frame; false for one that is missing

  private:
    std::vector<std::vector<engine::KeyCode>> entries;
};

}  // namespace heron
