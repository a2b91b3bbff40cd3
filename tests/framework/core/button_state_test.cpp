#include "framework/core/values/button_state.h"

#include <gtest/gtest.h>

namespace heron {
namespace {

constexpr uint32_t Left = 1 << 16;
constexpr uint32_t Select = 1 << 20;
constexpr uint32_t SoftKey = 1 << 21;

TEST(ButtonState, APressCountsOnce) {
    ButtonState keys;
    keys.incoming = Left;
    keys.flags = Select | SoftKey;
    keys.released = Select;
    keys.EndFrame();
    EXPECT_EQ(keys.GetHeld(), Left | Select | SoftKey);
    EXPECT_TRUE(keys.IsPressed(Left));
    EXPECT_TRUE(keys.TakePressed(Left));
    EXPECT_FALSE(keys.TakePressed(Left));
    EXPECT_FALSE(keys.IsPressed(Select));

    keys.EndFrame();
    EXPECT_EQ(keys.GetHeld(), Select);
    EXPECT_FALSE(keys.IsPressed(~0u));

    keys.specialIncoming = true;
    keys.EndFrame();
    EXPECT_TRUE(keys.IsPressed(ButtonState::Back));
    EXPECT_FALSE(keys.TakePressed(ButtonState::Back));
}

TEST(ButtonState, AHeldKeyRepeats) {
    ButtonState keys;
    for (int press = 0; press < 8; ++press) {  // goes several times round the history
        keys.flags = Select;
        for (int frame = 1; frame <= 15; ++frame) {
            keys.EndFrame();
            EXPECT_EQ(keys.WasHeldBefore(Select, 10), frame == 1 || frame >= 11) << frame;
        }
        keys.flags = 0;
        keys.EndFrame();
        EXPECT_FALSE(keys.WasHeldBefore(Select, 10));
    }
}

TEST(ButtonState, TwoPressesMakeADoublePress) {
    const auto isDouble = [](std::initializer_list<uint32_t> frames, int window = 4) {
        ButtonState keys;
        for (const uint32_t frame : frames) {
            keys.incoming = frame;
            keys.EndFrame();
        }
        return keys.WasPressedAgain(Select, window);
    };
    EXPECT_TRUE(isDouble({Select, 0, Select}));
    EXPECT_TRUE(isDouble({Select, 0, 0, 0, 0, Select}));
    EXPECT_FALSE(isDouble({Select, 0, 0, 0, 0, 0, Select}));
    EXPECT_FALSE(isDouble({Select, Left, 0, Select}));
    EXPECT_FALSE(isDouble({Select, Select}));
    EXPECT_FALSE(isDouble({0, Select}, 100)) << "a press is not its own forerunner";
}

}  // namespace
}  // namespace heron
