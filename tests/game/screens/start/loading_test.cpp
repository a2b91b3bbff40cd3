#include <stdexcept>

#include "game/screens/start/loading_screen.h"
#include "tests/game/screens/game_fixture.h"

namespace heron {
namespace {

// The player reads it over the room in which he has waited, and then the program ends.
TEST_F(GameTest, AGameThatCannotBeLoadedSaysWhy) {
    const std::vector<LoadingScreen::Step> steps{
        [] {}, [] { throw std::runtime_error("The game's file slot00.dat is damaged: line 3"); }};
    bool isReady = false;
    testing::internal::CaptureStderr();
    program->stack.ShowOnly(
        std::make_shared<LoadingScreen>([] { return false; }, steps, [&] { isReady = true; }, 1),
        false);
    for (int i = 0; i < 2000 && program->stack.Top()->id != WindowId::ErrorReport; ++i) {
        Frames(1);
    }
    EXPECT_EQ(program->stack.Count(), 2);
    Frames(1);
    Shoot("loading-failed");
    for (int i = 0; i < 10 && program->stack.Count() > 0; ++i) {
        Frames(1);
    }
    EXPECT_EQ(program->stack.Count(), 0);
    EXPECT_FALSE(isReady);
    EXPECT_NE(testing::internal::GetCapturedStderr().find("line 3"), std::string::npos);
}

}  // namespace
}  // namespace heron
