#include "game/simulation/saved_games.h"
#include "tests/game/screens/game_fixture.h"

namespace heron {
namespace {

class QuitTest : public GameTest {
  protected:
    QuitTest() {
        program->stack.ShowOnly(shop, false);
        program->stack.saveGame = [this] {
            ++saves;
            EXPECT_TRUE(engine::Application::standsBetweenFrames);  // its window may change
            if (isDiskFull) {
                throw SavedGames::Failure("The disk is full.", "no room");
            }
        };
        Frames(2);
    }

    // Asks for the end, with the player's answers to the questions that follow. True when it came.
    bool Quit(const std::vector<std::string>& answers, bool hasAgreed = false) {
        for (const std::string& answer : answers) {
            uikit::Automation::Add("\t\t\t" + answer);
        }
        saves = 0;
        hasAgreed ? program->stack.QuitAsAgreed() : program->stack.RequestQuit();
        Frames(2);
        return program->stack.Count() == 0;
    }

    const std::shared_ptr<Screen> shop = std::make_shared<Screen>(WindowId::ShopFloor);
    int saves = 0;
    bool isDiskFull = false;
};

TEST_F(QuitTest, ARunningGameIsSavedWhenThePlayerMeansIt) {
    EXPECT_FALSE(Quit({"NO"}));
    EXPECT_EQ(saves, 0);
    isDiskFull = true;
    EXPECT_FALSE(Quit({"YES", "NO"}));  // rather stay than lose the game
    EXPECT_EQ(saves, 1);
    EXPECT_EQ(uikit::Automation::Shown().back().title, "The disk is full.");
    isDiskFull = false;
    EXPECT_TRUE(Quit({"YES"}));
    EXPECT_EQ(saves, 1);
}

// In the menu he has been asked already.
TEST_F(QuitTest, TheMenuSavesAsWell) {
    isDiskFull = true;
    EXPECT_FALSE(Quit({"NO"}, true));
    EXPECT_FALSE(Quit({"NO"})) << "the next time he is asked anew";
    EXPECT_EQ(saves, 0);
    EXPECT_TRUE(Quit({"YES"}, true));
    EXPECT_EQ(saves, 1);
}

TEST_F(QuitTest, TheHostIsNotAsked) {
    isDiskFull = true;
    std::string told;
    program->stack.reportError = [&](const std::string& line) { told = line; };
    engine::Application::RequestQuit();
    Frames(2);
    EXPECT_EQ(saves, 1);
    EXPECT_EQ(told, "The game was not saved: no room");
    EXPECT_EQ(program->stack.Count(), 0);
    EXPECT_TRUE(uikit::Automation::Shown().empty());
}

}  // namespace
}  // namespace heron
