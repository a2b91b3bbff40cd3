#include <random>
#include <set>

#include "game/screens/menu/menus.h"
#include "game/screens/play/shop_floor.h"
#include "tests/game/screens/grown_shop.h"
#include "tests/game/screens/shop_fixture.h"

namespace heron {
namespace {

using engine::KeyCode;

// Somebody who reads nothing and taps everywhere, in a shop with all menus. Nobody closes them for
// him.
class RandomMenusTest : public ShopTest {
  protected:
    RandomMenusTest() : ShopTest(240, 280) {  // small pictures are drawn faster
        GrowShop(World(), 2);
        Context().stack.reportError = [this](const std::string& line) { errors += line + "\n"; };
        GoToShop();
    }

    int Next(int count) { return static_cast<int>(chance() % static_cast<unsigned>(count)); }

    void Do() {
        constexpr std::array Codes{KeyCode::UpArrow,    KeyCode::DownArrow, KeyCode::LeftArrow,
                                   KeyCode::RightArrow, KeyCode::LeftShift, KeyCode::RightShift,
                                   KeyCode::Return,     KeyCode::Return,    KeyCode::M,
                                   KeyCode::Escape,     KeyCode::Hash};
        if (Next(2) == 0) {
            Tap(static_cast<float>(Next(240)), static_cast<float>(25 + Next(255)));
        } else {
            Press(Codes[static_cast<size_t>(Next(Codes.size()))]);
        }
        Frames(Next(3) == 0 ? 12 : 1);  // a talk wants to be read
    }

    // He may also have quit the game.
    bool IsAtHome() const {
        return Context().stack.Count() == 0 || Context().stack.Top()->id == WindowId::ShopFloor;
    }
    MenuPtr TopMenu() const {
        return IsAtHome() ? nullptr : std::dynamic_pointer_cast<MenuScreen>(Context().stack.Top());
    }

    // Whoever wants to go back, and decides something where he is asked, comes back to his shop.
    void ExpectWayHome() {
        constexpr std::array Codes{KeyCode::Escape, KeyCode::Return, KeyCode::RightArrow};
        for (int i = 0; i < 300 && !IsAtHome(); ++i) {
            Press(Codes[static_cast<size_t>(Next(Codes.size()))]);
            Frames(12);
        }
        ASSERT_TRUE(IsAtHome()) << "no way out of " << (TopMenu() ? int(TopMenu()->mode) : -1);
        if (Context().stack.Count() == 0) {
            GoToShop();
        }
    }

    void GoToShop() { Context().stack.ShowOnly(std::make_shared<ShopFloor>(Context()), false); }

    std::mt19937 chance{3};
    std::string errors;
    std::set<MenuMode> seen;
};

TEST_F(RandomMenusTest, EveryMenuHasAWayHome) {
    for (int i = 1; i <= 3000; ++i) {
        Do();
        if (const MenuPtr menu = TopMenu()) {
            seen.insert(menu->mode);
        }
        if (i % 300 == 0) {
            ASSERT_NO_FATAL_FAILURE(ExpectWayHome()) << i;
            World().accounts.AddMoney(1'000'000, Account::Other);  // so that he can go on
            World().accounts.AddPoints(100);
        }
    }
    EXPECT_EQ(errors, "");
    EXPECT_GT(seen.size(), 25U);
}

}  // namespace
}  // namespace heron
