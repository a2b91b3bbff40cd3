#include <filesystem>

#include "framework/core/time/clock.h"
#include "framework/graphics/painting_record.h"
#include "game/screens/start/title_screen.h"
#include "tests/game/screens/shop_fixture.h"
#include "tests/game/simulation/shops_on_disk.h"

namespace heron {
namespace {

using engine::KeyCode;

class TitleTest : public ShopTest {
  protected:
    void OpenTitle() {
        title = Show(std::make_shared<TitleScreen>(Context(), 1));
        World().notices.Reset();  // a game that was left has nothing more to tell
    }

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

    // A shop that has come to this month, on the disk and in memory.
    void Play(int slot, const std::string& name, int month, std::vector<bool> areAutomatic) {
        World().NewGame(slot, name);
        while (World().words[StateWord::Month] + 1 < month) {
            World().AdvanceTime(GameCalendar::TicksPerWeek);
        }
        for (const bool isAutomatic : areAutomatic) {
            Context().savedGames.Save(isAutomatic);
        }
    }

    // The list of games, as the next start shows it. The cursor stands on the newest save.
    void OpenGames() {
        Context().savedGames.Start();
        World().NewGame(1, "Lost");
        World().index[IndexWord::LastSlot] = 0;
        OpenTitle();
        Press(KeyCode::Return);
        Frames(2);
    }
    void Answer(bool isSure) {
        Press(isSure ? KeyCode::LeftArrow : KeyCode::DownArrow);
        Press(KeyCode::Return);
        Frames(3);
    }
    // In the menu beside the player's own save, from top to bottom.
    enum Row { Continue, NewGame, Delete };
    void Choose(Row row) {
        TapCell(0, false);
        Shoot("title-slot-menu");
        for (int i = 0; i < row; ++i) {
            Press(KeyCode::DownArrow);
        }
        Press(KeyCode::Return);
        Frames(3);
    }
    static bool IsRead(const std::string& text) {
        const PaintingRecord painting;
        Frames(1);
        return painting.Find(text).has_value();
    }

    std::string ShopName() const { return World().words.shopName; }
    std::string Shop() const {
        return ShopName() + " " + std::to_string(World().words[StateWord::Month] + 1);
    }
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

class WideTitleTest : public ShopTest {
  protected:
    WideTitleTest() : ShopTest(1280, 720) {}
};

// The whole scene has room there, since it is smaller.
TEST_F(WideTitleTest, IsTouchedWhereItIsSeen) {
    Show(std::make_shared<TitleScreen>(Context(), 1));
    Shoot("title-wide");
    const auto findPlay = [this] {
        return Context().layers.panel->FindArea(TouchKind::TitleEntry, 0);
    };
    ASSERT_NE(findPlay(), nullptr);
    Tap(177, 59);
    Frames(2);
    EXPECT_EQ(findPlay(), nullptr);  // the games are shown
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
    World().NewGame(1, "Own");  // and played for longer than the one that came after it
    World().AdvanceTime(GameCalendar::TicksPerWeek);
    Context().savedGames.Save(false);
    Save(1, true, "Latest");
    World().NewGame(0, "Lost");
    World().index[IndexWord::LastSlot] = 1;
    OpenTitle();
    Press(KeyCode::Return);
    Shoot("title-saved-games");
    Press(KeyCode::Return);
    EXPECT_EQ(ShopName(), "Latest");
}

TEST_F(TitleTest, WhoHasSavedByHandGoesOnFromThere) {
    Save(0, true, "Shop");
    World().AdvanceTime(GameCalendar::TicksPerWeek);
    const int32_t week = World().words[StateWord::Week];
    Context().savedGames.Save(false);
    World().NewGame(0, "Lost");
    OpenTitle();
    Press(KeyCode::Return);
    EXPECT_TRUE(IsRead("Saved, 4:30 PM")) << "as the clock over the shop";
    Press(KeyCode::Return);  // his own save offers more than to go on
    Frames(3);
    Press(KeyCode::Return);
    Frames(3);
    EXPECT_EQ(ShopName(), "Shop");
    EXPECT_EQ(World().words[StateWord::Week], week);
}

TEST_F(TitleTest, WhatWouldLoseAGameAsksFirst) {
    Save(0, true, "First");
    Context().savedGames.Save(false);
    Save(1, false, "Second");
    OpenTitle();
    Press(KeyCode::Return);
    World().NewGame(1, "Lost");
    Choose(Delete);
    Answer(false);
    EXPECT_EQ(World().index.GetSlot(0, false).shopName, "First");
    Press(KeyCode::Escape);  // the menu is still open
    Frames(3);
    Choose(Continue);
    EXPECT_EQ(ShopName(), "First");

    OpenTitle();
    Press(KeyCode::Return);
    Name("Third");
    Choose(NewGame);
    Answer(true);
    EXPECT_EQ(ShopName(), "Third\b");

    OpenTitle();
    Press(KeyCode::Return);
    Choose(Delete);
    Answer(true);
    Context().savedGames.Start();  // as at the next start
    EXPECT_EQ(World().index.GetSlot(0, false), SaveIndex::Slot());
    EXPECT_EQ(World().index.GetSlot(0, true), SaveIndex::Slot());
    EXPECT_EQ(World().index.GetSlot(1, false).shopName, "Second");
}

TEST_F(TitleTest, ANewGameOverAnAutosaveAsksFirst) {
    Save(0, true, "First");
    OpenTitle();
    Press(KeyCode::Return);
    Name("Second");
    TapCell(0, false);
    Shoot("title-question");
    Press(KeyCode::Return);  // "No"
    Frames(5);
    EXPECT_EQ(ShopName(), "First");
    TapCell(0, false);
    Press(KeyCode::LeftArrow);
    Press(KeyCode::Return);
    Frames(5);
    EXPECT_EQ(ShopName(), "Second\b");
}

using Shops = std::set<std::string>;

// The offered name is the same each time, and a new shop is younger than the old one.
TEST_F(TitleTest, ANewShopHasItsPlaceForItself) {
    for (const bool isAutomaticFirst : {false, true}) {
        Play(0, "The Grey Heron", 9, {true, false});
        const Shops both{"The Grey Heron 4", "The Grey Heron 9"};
        OpenGames();
        Name("The Grey Heron");
        Choose(NewGame);
        Answer(true);
        Frames(5);
        ASSERT_EQ(Shop(), "The Grey Heron 4");
        Context().savedGames.Save(isAutomaticFirst);
        EXPECT_EQ(ShopsOnDisk(), both);

        OpenGames();
        Press(KeyCode::Return);
        Frames(3);
        if (!isAutomaticFirst) {
            Press(KeyCode::Return);  // "Continue"
            Frames(3);
        }
        EXPECT_EQ(Shop(), "The Grey Heron 4");
        Context().savedGames.Save(true);  // he leaves
        EXPECT_EQ(ShopsOnDisk(), both);
    }
}

TEST_F(TitleTest, QuestionsNameTheShopThatGoes) {
    Play(0, "Old Shop", 9, {false});
    Play(0, "New Shop", 4, {true});
    OpenGames();
    TapCell(0, false);
    Shoot("title-start-again");
    EXPECT_TRUE(IsRead("Game 1: New Shop"));
    Answer(false);
    TapCell(0, true);
    ASSERT_EQ(Shop(), "New Shop 4");
    Context().savedGames.Save(false);

    OpenGames();
    Choose(Delete);
    EXPECT_TRUE(IsRead("Game 1: New Shop"));
    Answer(true);
    OpenGames();
    EXPECT_FALSE(World().index.IsTaken(0));
    EXPECT_EQ(ShopsOnDisk(), (Shops{"Old Shop 9", "New Shop 4"}));
}

// As the README tells it.
TEST_F(TitleTest, WhatHadToGoCanBeBroughtBack) {
    Play(0, "Old Shop", 9, {false});
    Play(0, "New Shop", 4, {false});
    const std::filesystem::path folder = Folders::Current().data + "/save";
    std::filesystem::rename(folder / "replaced-0001", folder / "0002");
    OpenGames();
    Press(KeyCode::RightArrow);
    Press(KeyCode::Return);
    Frames(3);
    Press(KeyCode::Return);
    Frames(3);
    EXPECT_EQ(Shop(), "Old Shop 9");
}

// An earlier version let two shops lie in one place, and its saves have no numbers.
TEST_F(TitleTest, OfTwoShopsInOnePlaceTheOtherOneIsSetAside) {
    const auto leave = [this](int slot, const std::string& name, int month) {
        Play(1, name, month, {});
        DataTable saved = World().Pack();
        saved.ints[static_cast<size_t>(StateWord::Shop)] = 0;
        SaveStore::WriteSlot(SaveStore::Saves, slot, saved.ToBytes());
    };
    for (const bool isAutomatic : {false, true}) {
        leave(1, "Old Shop", 9);
        leave(3, "New Shop", 4);
        const Shops both{"New Shop 4", "Old Shop 9"};
        OpenGames();
        Choose(Delete);
        Shoot("title-two-shops");
        EXPECT_TRUE(IsRead("Game 1: Old Shop, New Shop"));
        Answer(false);
        Press(KeyCode::Escape);
        Frames(3);

        isAutomatic ? TapCell(0, true) : Choose(Continue);
        Shoot("title-other-shop");
        EXPECT_TRUE(IsRead(isAutomatic ? "Old Shop" : "New Shop"));
        Answer(true);
        ASSERT_EQ(Shop(), isAutomatic ? "New Shop 4" : "Old Shop 9");
        Context().savedGames.Save(true);
        EXPECT_EQ(ShopsOnDisk(), both);
        OpenGames();
        EXPECT_FALSE(World().index.HoldsTwoShops(0));
    }
}

// Else one look at an old save would cost him all that he has played since.
TEST_F(TitleTest, AnOlderSaveOverANewerAutosaveAsksFirst) {
    Save(0, false, "Shop");
    const int32_t week = World().words[StateWord::Week];
    World().AdvanceTime(GameCalendar::TicksPerWeek);
    Clock::Advance(60000);
    Context().savedGames.Save(true);
    World().NewGame(1, "Lost");
    OpenTitle();
    Press(KeyCode::Return);
    for (const bool isSure : {false, true}) {
        TapCell(0, false);
        Press(KeyCode::Return);
        Frames(3);
        Shoot("title-older-save");
        Press(isSure ? KeyCode::LeftArrow : KeyCode::DownArrow);
        Press(KeyCode::Return);
        Frames(3);
        EXPECT_EQ(ShopName(), isSure ? "Shop" : "Lost");
    }
    EXPECT_EQ(World().words[StateWord::Week], week);
}

TEST_F(TitleTest, WhoSavedAndLeftIsNotAsked) {
    Save(0, false, "Shop");
    Context().savedGames.Save(true);
    World().NewGame(1, "Lost");
    OpenTitle();
    Press(KeyCode::Return);
    TapCell(0, false);
    Press(KeyCode::Return);
    Frames(3);
    EXPECT_EQ(ShopName(), "Shop");
}

TEST_F(TitleTest, ADamagedSaveThreatensNoAutosave) {
    Save(0, false, "Shop");
    Context().savedGames.Save(true);
    World().index.SetTrouble(0, false, "Damaged");
    SlotList places(World().index);
    places.SetCell(SaveIndex::SlotCount);
    EXPECT_FALSE(places.IsAutomatic());
    EXPECT_FALSE(places.IsLeftBehind());
}

TEST_F(TitleTest, ADamagedSaveIsToldAndKeptAndTheOtherGameGoesOn) {
    Save(0, true, "Damaged");
    Save(1, true, "Whole");
    const auto saves = [this](const std::string& pattern) {
        std::vector<std::filesystem::path> found;
        for (const auto& entry : std::filesystem::recursive_directory_iterator(home.path)) {
            if (entry.path().filename().string().starts_with(pattern)) {
                found.push_back(entry.path());
            }
        }
        return found;
    };
    ASSERT_EQ(saves("0003").size(), 1u);
    WholeFile::Write(saves("0003")[0], AsBytes("a coffee stain"));
    Context().savedGames.Start();
    OpenTitle();
    Press(KeyCode::Return);
    testing::internal::CaptureStderr();
    TapCell(0, true);
    EXPECT_TRUE(testing::internal::GetCapturedStderr().starts_with("The game was not loaded: "));
    Shoot("title-damaged");
    EXPECT_TRUE(IsAsking());
    EXPECT_EQ(ShopName(), "Whole");
    Press(KeyCode::Return);
    Frames(3);

    World().NewGame(1, "Lost");
    TapCell(1, true);
    EXPECT_EQ(ShopName(), "Whole");
    Save(0, true, "New");
    EXPECT_EQ(saves("damaged-0003").size(), 1u);
}

}  // namespace
}  // namespace heron
