#include "game/screens/play/shop_floor.h"

#include "game/characters/guest.h"
#include "tests/game/screens/shop_fixture.h"

namespace heron {
namespace {

using engine::KeyCode;

class ShopFloorTest : public ShopTest {
  protected:
    ShopFloorTest() {
        PassTime(300);
        World().events.SetFeature(FollowHintShown);
        shop = Show(std::make_shared<ShopFloor>(Context()));
    }

    // Nothing that the rules tell gets between the player and his shop.
    void CloseNews() {
        while (const auto request = World().notices.OpenRequest()) {
            World().CloseUnseen(*request);
        }
    }
    void PassTime(int ticks) {
        World().isUnattended = true;
        for (int i = 0; i < ticks; ++i) {
            World().Tick();
        }
        World().isUnattended = false;
        CloseNews();
    }
    bool IsOnTop() const { return Context().stack.Top() == shop; }
    void CloseTop() {
        Context().stack.Top()->Close();
        Frames(2);
    }
    void TapMap(IntPoint place) {
        const IntPoint at = shop->Map().ToCanvas(place);
        Tap(static_cast<float>(at.x), static_cast<float>(at.y));
    }
    void TapMiddle() { Tap(120, 152); }

    std::shared_ptr<ShopFloor> shop;
};

TEST_F(ShopFloorTest, TheClockRunsOnlyWhileNothingLiesOverTheShop) {
    const auto ticks = [&] { return World().words[StateWord::ColourTick]; };
    int32_t before = ticks();
    Frames(10);
    EXPECT_EQ(ticks(), before + 10);
    World().words[StateWord::DoubleSpeed] = 1;
    before = ticks();
    Frames(10);
    EXPECT_EQ(ticks(), before + 20);
    Press(KeyCode::M);
    EXPECT_FALSE(IsOnTop());
    before = ticks();
    Frames(10);
    EXPECT_EQ(ticks(), before);
    Shoot("play-first");
}

}  // namespace
}  // namespace heron
