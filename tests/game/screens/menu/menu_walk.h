#pragma once

#include "game/screens/menu/menus.h"
#include "tests/game/screens/shop_fixture.h"

namespace heron {

// A shop whose time passes fast, and a player who finds his way through its menus.
class MenuWalk : public ShopTest {
  protected:
    using ShopTest::ShopTest;

    // The shop behind the menus: its time passes as long as none is open.
    class Floor : public ScreenBase {
      public:
        explicit Floor(const ScreenContext& itsContext)
            : ScreenBase(itsContext, WindowId::ShopFloor) {}

        void Draw(Graphics&) const override {}

      protected:
        void OnUpdate() override {
            for (int i = 0; i < 20 && !GetWorld().notices.HasRequest(); ++i) {
                GetWorld().Tick();
            }
        }
    };

    void GoToFloor() { Context().stack.ShowOnly(std::make_shared<Floor>(Context()), false); }

    std::shared_ptr<MenuScreen> Top() const {
        return std::dynamic_pointer_cast<MenuScreen>(Context().stack.Top());
    }
    bool Sees(MenuMode mode) const { return Top() && Top()->mode == mode; }

    // People explain much to a new player. He stops at what he waits for.
    void Listen(MenuMode wanted = MenuMode::Message) const {
        const auto isTold = [&] {
            return Top() && MenuRowOf(Top()->mode).Has(MenuRow::Tells) &&
                   !Sees(MenuMode::Message) && !Sees(wanted);
        };
        Frames(2);
        if (!isTold()) {
            return;
        }
        for (; isTold(); Frames(2)) {
            Press(engine::KeyCode::Return);
        }
        Frames(8);  // to see what lies below
    }

    bool WaitFor(MenuMode mode) const {
        for (int i = 0; i < 600 && !Sees(mode); ++i) {
            Frames(1);
            Listen(mode);
        }
        Listen(mode);
        return Sees(mode);
    }

    // The game is saved, the program ends, and the player goes on another day.
    void QuitAndLoad() {
        const DataTable saved = World().Pack();
        GoToFloor();
        World().Unpack(saved);
    }
};

}  // namespace heron
