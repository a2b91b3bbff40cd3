#pragma once

#include "framework/graphics/painting_record.h"
#include "game/screens/menu/menus.h"
#include "tests/game/screens/shop_fixture.h"

namespace heron {

// Menus in a shop where everything has been explained.
class KnownShopTest : public ShopTest {
  protected:
    KnownShopTest() {
        std::fill_n(World().events.counts.begin(), World().records.events.size(), 1);
    }

    // At the pace of somebody who looks at what comes.
    static void Keys(std::initializer_list<engine::KeyCode> keys) {
        for (const engine::KeyCode key : keys) {
            Press(key);
            Frames(4);
        }
    }
    static bool Reads(const std::string& text) {
        PaintingRecord painting;
        Frames(1);
        return painting.Find(text).has_value();
    }
    // Whether a pointer lies before this row of a list; the row below it has none.
    static bool IsPointedAt(const std::string& row) {
        constexpr int Unit = 3, Left = 9 * Unit, Right = 17 * Unit, RowHeight = 16 * Unit;
        const PaintingRecord painting;
        Frames(1);
        const int y = static_cast<int>(painting.Find(row).value().y);
        const engine::Texture& picture = *engine::Application::ShownPicture();
        return !std::equal(picture.Row(y) + Left, picture.Row(y) + Right,
                           picture.Row(y + RowHeight) + Left);
    }
    bool Sees(MenuMode mode) const {
        const auto top = std::dynamic_pointer_cast<MenuScreen>(Context().stack.Top());
        return top && top->mode == mode;
    }
};

}  // namespace heron
