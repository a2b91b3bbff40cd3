#include <filesystem>
#include <fstream>

#include "game/screens/menu/menus.h"
#include "game/screens/start/title_screen.h"
#include "tests/game/screens/shop_fixture.h"

namespace heron {
namespace {

using engine::KeyCode;

class TitleTest : public ShopTest {
  protected:
    void OpenTitle() { title = Show(std::make_shared<TitleScreen>(Context(), 1)); }

    void Save(int slot, bool isAutomatic, const std::string& name) {
        World().NewGame(slot, name);
        Context().savedGames.Save(isAutomatic);
    }

    static void Name(const std::string& shop) {
        uikit::Automation::Add("Name of the shop\t" + shop + "\t\t#1");
    }

    // The cell of a game, 0 or 1; the lower ones are the player's own saves.
    static void TapCell(int game, bool isAutomatic) {
        Tap(static_cast<float>(71 + 97 * game), isAutomatic ? 122.0f : 169.0f);
        Frames(3);
    }

    std::string ShopName() const { return World().words.shopName; }
    bool IsAsking() const { return Context().stack.Top() != title; }

    std::shared_ptr<TitleScreen> title;
};

TEST_F(TitleTest, AStrangerOpensHisShopWithTwoTapsAndAName) {
    OpenTitle();
    Shoot("title");
    RandomSource chance = World().random;
    Frames(100);
    Shoot("title-later");
    EXPECT_EQ(chance.Next(), World().random.Next());  // looking on changes no game

    Tap(66, 88);  // "Play"
    Frames(2);
    Shoot("title-games");
    TapCell(1, true);  // nothing was saved there
    EXPECT_FALSE(IsAsking());
    Name("Harbour Roll");
    TapCell(1, false);
    Frames(5);
    EXPECT_EQ(ShopName(), "Harbour Roll\b");
    EXPECT_EQ(World().index[IndexWord::LastSlot], 1);
}

TEST_F(TitleTest, AShopWithoutANameHasTheFirstOne) {
    OpenTitle();
    Name(" ");
    Press(KeyCode::Return);
    Press(KeyCode::Return);
    Frames(5);
    EXPECT_EQ(ShopName(), "The Grey Heron");
    EXPECT_EQ(World().words[StateWord::Detailed], 0);
}

TEST_F(TitleTest, EnterTwiceGoesOnWithTheLastGame) {
    Save(0, true, "First");
    Save(1, false, "Own");
    Save(1, true, "Latest");
    World().NewGame(0, "Lost");
    World().index[IndexWord::LastSlot] = 1;
    OpenTitle();
    Press(KeyCode::Return);
    Shoot("title-saved-games");
    Press(KeyCode::Return);
    EXPECT_EQ(ShopName(), "Latest");
}

}  // namespace
}  // namespace heron
