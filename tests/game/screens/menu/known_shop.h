#pragma once

#include "game/screens/menu/menus.h"
#include "tests/game/screens/shop_fixture.h"

namespace heron {

// Menus in a shop where everything has been explained.
class KnownShopTest : public ShopTest {
  protected:
    KnownShopTest() { std::ranges::fill(World().events.counts, 1); }

    static void Keys(std::initializer_list<engine::KeyCode> keys) {
        for (const engine::KeyCode key : keys) {
            Press(key);
            Frames(2);
        }
    }
    bool Sees(MenuMode mode) const {
        const auto top = std::dynamic_pointer_cast<MenuScreen>(Context().stack.Top());
        return top && top->mode == mode;
    }
};

}  // namespace heron
