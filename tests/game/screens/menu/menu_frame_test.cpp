/*
 * Checks what menu windows have in common: moving and choosing by tap and key, questions, titles,
 * sounds, and the pace at which talks open and close. A small list menu serves as the bottom
 * window for many tests, which open real menus over it and watch the top of the stack. Time passes
 * only as the tests run frames or send input, so the numbers of frames are part of what is tested.
 * Painted text is caught by a record made before the frame that is to be examined.
 */
#include <array>

#include "framework/core/program/framework_config.h"
#include "framework/graphics/painting_record.h"
#include "game/screens/menu/menus.h"
#include "game/screens/play/shop_floor.h"
#include "tests/game/screens/shop_fixture.h"

namespace heron {
namespace {

using engine::KeyCode;

// A market stall with thirty fish, five of which are seen.
class Stall : public MenuScreen {
  public:
    explicit Stall(const ScreenContext& itsContext) : MenuScreen(itsContext, MenuMode::Market) {}

    // Used for painting and, through the fixture, for aiming taps, so both agree on where the rows
    // lie.
    static constexpr WindowShape Shape{218, 186, 8, 24, 21};
    // Receives the row of each purchase that was confirmed, which lets the tests tell "Yes" from
    // "No".
    std::vector<int> bought;

  protected:
    void Act() override {
        // Thirty entries with five in view; DrawContent must pass the same numbers, or the cursor
        // and the painted rows would part.
        MoveInList(30, 5);
        if (IsSelected()) {
            // The function runs only when the answer is yes. It reads the cursor at that moment
            // and uses this menu, which therefore has to outlive the question.
            Ask("Buy it?", [this] { bought.push_back(cursor); });
        } else {
            // Reached whenever nothing is selected, so GoBack has to find out for itself whether
            // the player wants to leave.
            GoBack();
        }
    }
    void DrawContent(Graphics& g) const override {
        const WindowBody body = DrawFrame(g, Shape);
        DrawList(g, body, 30, 5, [&](int fish, const IntRect& row) {
            g.DrawString("Fish " + std::to_string(fish), row.x + 28, row.y + 2);
        });
        DrawPrompt(g, body, "Buy");
    }
};

class MenuTest : public ShopTest {
  protected:
    // Initialised after the ShopTest base, so the context exists by then. Each test starts with a
    // fresh stall on the screen.
    std::shared_ptr<Stall> stall = Show(std::make_shared<Stall>(Context()));
    const WindowBody body = Stall::Shape.Body();

    // Adding 20 leads from a place inside the window to one on the screen, and 8 more leads from
    // the upper edge of the row into it.
    void TapRow(int row) { Tap(100, static_cast<float>(20 + body.Row(row).y + 8)); }
    void TapPrompt() { Tap(120, static_cast<float>(20 + body.bottom + 10)); }
};

TEST_F(MenuTest, TheFirstTapOnARowOnlyMovesTheCursor) {
    TapRow(0);  // it lies there already, but nobody has chosen that row
    Frames(2);
    EXPECT_EQ(Context().stack.Top(), stall);
    TapRow(3);
    Frames(2);
    EXPECT_EQ(Context().stack.Top(), stall);
    // The tap moved the cursor to row 3 but asked nothing; the second tap on the same row opens
    // the question.
    EXPECT_EQ(stall->GetParam(ParamId::Cursor), 3);
    TapRow(3);
    Frames(2);
    Shoot("menu-frame");
    EXPECT_NE(Context().stack.Top(), stall);
    Tap(87, 20 + 161);  // "Yes"
    Frames(2);
    EXPECT_EQ(stall->bought, std::vector{3});
    // The prompt acts on the row under the cursor without a second tap. Answering "No" leaves the
    // list of purchases as it was.
    TapPrompt();
    Frames(2);
    Press(KeyCode::RightArrow);
    Press(KeyCode::Return);  // "No"
    Frames(2);
    EXPECT_EQ(stall->bought, std::vector{3});
}

TEST_F(MenuTest, KeysRunThroughAListAndOut) {
    Press(KeyCode::UpArrow);
    EXPECT_EQ(stall->GetParam(ParamId::Cursor), 29);
    // Up from row 0 wraps to 29, the last of 30. With five rows in view the first of them is 30 -
    // 5 = 25. Down wraps back to the top.
    EXPECT_EQ(stall->GetParam(ParamId::FirstRow), 25);
    Press(KeyCode::DownArrow);
    EXPECT_EQ(stall->GetParam(ParamId::FirstRow), 0);
    Press(KeyCode::Escape);
    EXPECT_FALSE(stall->IsActive());
}

TEST_F(MenuTest, ChoicesAndTheWayBackAreHeard) {
    // Done before the listening begins, so that the sound of this tap is not counted.
    TapRow(0);
    std::vector<int> heard;
    // Looks at the sound requests at the end of each frame. The exact list expected below also
    // shows that no sound is requested twice.
    Context().stack.frameEnd = [&] {
        for (const int sound : {GameSounds::Click, GameSounds::Back}) {
            if (World().notices.soundRequests.at(static_cast<size_t>(sound)).priority > 0) {
                heard.push_back(sound);
            }
        }
    };
    TapPrompt();
    Frames(2);
    Press(KeyCode::RightArrow);
    Press(KeyCode::Return);  // "No"; a question is answered in silence
    Frames(2);
    Press(KeyCode::Escape);
    EXPECT_EQ(heard, (std::vector<int>{GameSounds::Click, GameSounds::Back}));
    Context().stack.frameEnd = nullptr;  // it would outlive this test
}

TEST_F(MenuTest, TheNumbersOfTheMainMenuStandInItsRows) {
    Show(MakeMainMenu(Context()));
    // Made before the frame, since it catches only what is painted while it exists.
    const PaintingRecord painting;
    Frames(1);
    const std::string dishes = std::to_string(World().dishes.All().size());
    const auto place = painting.Find(dishes);
    ASSERT_TRUE(place);
    // The picture has three pixels to a unit: the number must stand within 30 units to the right
    // of its label and within 12 units of its height.
    EXPECT_LT(place->x, painting.Find("Dishes")->x + 30 * 3);
    EXPECT_LT(std::abs(place->y - painting.Find("Dishes")->y), 12 * 3);
}

TEST_F(MenuTest, QuestionsAreTitledByWhoAsks) {
    // Opens the menu over the stall, lets it appear, records one frame and closes it again, so
    // that the next one starts from the same state.
    const auto isTitled = [this](const MenuPtr& menu, const char* title) {
        stall->Open(menu);
        Frames(2);
        const PaintingRecord painting;
        Frames(1);
        const bool isFound = painting.Find(title).has_value();
        menu->Close();
        Frames(1);
        return isFound;
    };
    EXPECT_TRUE(isTitled(MakeMessage(Context(), "Sold out."), "Notice"));
    // A message with answers is a question of the game and bears its name, while one without is a
    // notice. A question asked by a menu bears the title of that menu.
    EXPECT_TRUE(isTitled(MakeMessage(Context(), "Quit?", {"Yes", "No"}), "The Grey Heron"));
    TapRow(0);
    TapPrompt();
    Frames(2);
    const PaintingRecord painting;
    Frames(1);
    EXPECT_TRUE(painting.Find("Buy it?") && painting.Find("Market"));
}

TEST_F(MenuTest, ATapBesideThePromptsOfAThingChangesNothing) {
    for (const int32_t type : {FurnitureType::KitchenStation, FurnitureType::Reception}) {
        const MenuPtr page =
            Show(MakeThingPage(Context(), *World().map.FacilitiesOfKind(type).front()));
        // This place lies beside the prompts. The station has some, so its page stays open; the
        // reception has none, and there any tap closes the page.
        Tap(120, 200);
        Frames(2);
        const bool hasPrompts = type == FurnitureType::KitchenStation;
        EXPECT_EQ(Context().stack.Top() == page, hasPrompts) << "else a tap closes it";
    }
}

TEST_F(MenuTest, AStationTellsWhoIsAway) {
    Facility& station = *World().map.FacilitiesOfKind(FurnitureType::KitchenStation).front();
    ASSERT_TRUE(station.worker);
    CharacterRecord& cook = World().records.characters[station.worker->typeIndex];
    Show(MakeThingPage(Context(), station));
    for (const bool isAway : {false, true}) {
        // The first round leaves the state alone and the second lends the cook away under the open
        // page, which must follow the record.
        cook.state = isAway ? CharacterRecord::Lent : cook.state;
        const PaintingRecord painting;
        Frames(1);
        EXPECT_EQ(painting.Find("Away").has_value(), isAway);
    }
    Shoot("station-away");
}

TEST_F(MenuTest, TheReviewEndsForWhoeverKeepsSelecting) {
    const MenuPtr review = Show(MakeReview(Context()));
    // The limit turns a review that never ends into a failure instead of an endless loop.
    for (int i = 0; i < 100 && review->IsActive(); ++i) {
        Press(KeyCode::Return);
        Frames(12);  // a talk wants to be read
    }
    EXPECT_FALSE(review->IsActive());
}

TEST_F(MenuTest, WhoeverWasHiredIsNoApplicantAfterLoading) {
    Employees& employees = World().employees;
    World().accounts.AddMoney(1000000, Account::Other);
    // Leaves room for both, so that no question about dismissing somebody comes in between.
    World().words[StateWord::StaffLimit] = 9;
    const std::vector<CharacterId> people = employees.PickCandidates(3, 2);
    ASSERT_EQ(people.size(), 2u);
    ASSERT_TRUE(employees.HireStaff(people[0]));
    // The first of the two is employed already, as after loading a saved game, so the menu must
    // pass over that one and offer the second.
    stall->Open(MakeApplicants(Context(), people));
    for (int i = 0; i < 20 && !employees.IsEmployed(people[1]); ++i) {
        Frames(10);                 // the first has something to say
        Press(KeyCode::LeftArrow);  // the question begins on "No"
        Press(KeyCode::Return);
    }
    EXPECT_TRUE(employees.IsEmployed(people[1]));
    // Now both are employed. With nobody left to offer, the menu has to close by itself.
    const MenuPtr applicants = MakeApplicants(Context(), people);
    stall->Open(applicants);
    Frames(2);
    EXPECT_FALSE(applicants->IsActive());
}

TEST_F(MenuTest, ThreeValuesGoRoundAndRound) {
    // Opens the choice on value 0, sends one arrow and one closing key and returns the result.
    // Left from 0 wraps to 2, right gives 1, and Escape reports a cancel even though the cursor
    // has moved.
    const auto choose = [this](KeyCode key, KeyCode end) {
        const MenuPtr menu = MakeThreeWay(Context(), "Speed", {"Normal", "Double", "Full"}, 0);
        stall->Open(menu);
        Frames(2);
        Press(key);
        Press(end);
        Frames(2);
        EXPECT_FALSE(menu->IsActive());
        return menu->result;
    };
    EXPECT_EQ(choose(KeyCode::LeftArrow, KeyCode::Return), 2);
    EXPECT_EQ(choose(KeyCode::RightArrow, KeyCode::Return), 1);
    EXPECT_EQ(choose(KeyCode::RightArrow, KeyCode::Escape), MenuScreen::Cancelled);
}

TEST_F(MenuTest, DevelopersHurryThroughTalksButBuyNothing) {
    // The switch is static and would reach into the tests that follow, so it is turned off again
    // at the end.
    FrameworkConfig::debugDialogs = true;
    const MenuPtr page = MakeNewIngredient(Context(), 0);
    stall->Open(page);
    Frames(2);
    EXPECT_TRUE(page->IsActive());
    // Held down rather than pressed, so that it hurries on through each frame. The stall on top
    // afterwards shows that no question was left open.
    engine::Input::KeyDown(engine::KeyAfter(KeyCode::Keypad0, 6));
    Frames(10);
    EXPECT_EQ(Context().stack.Top(), stall);
    // The key is released and a frame run, so that it does not count as held in a later test.
    engine::Input::KeyUp(engine::KeyAfter(KeyCode::Keypad0, 6));
    Frames(1);
    FrameworkConfig::debugDialogs = false;
}

TEST_F(MenuTest, TheRulesSpeakOneAfterTheOther) {
    Notices& notices = World().notices;
    // Clears away the requests that the shop itself has made, so that the counts below concern
    // only the two added here.
    while (const auto request = notices.OpenRequest()) {
        notices.CloseRequest(request->number);
    }
    notices.OpenNotice({.mode = MenuMode::NewIngredient, .about = {0}});
    notices.OpenNotice({.mode = MenuMode::NewIngredient, .about = {1}});
    Frames(3);
    EXPECT_EQ(notices.Requests().size(), 2u);
    // Both requests wait, but only one page lies over the stall. The second opens once the first
    // is closed and its request is done.
    EXPECT_EQ(Context().stack.Count(), 2);
    const auto first = Context().stack.Top();
    first->Close();
    Frames(3);
    EXPECT_EQ(notices.Requests().size(), 1u);
    EXPECT_NE(Context().stack.Top(), first);
    EXPECT_EQ(Context().stack.Count(), 2);
}

// The window is away for a moment, so that nobody takes one's words for the other's.
TEST_F(MenuTest, AnotherPersonBeginsAfterAPause) {
    std::vector<Conversation>& talks = World().records.conversations;
    // The second talk has the same speaker as the first, the third another one.
    const std::array<CharacterId, 3> speakers{4, 4, 5};
    for (size_t i = 0; i < speakers.size(); ++i) {
        talks.at(i) = {.speaker = speakers[i], .next = -1, .lines = {"Hello!"}};
        World().notices.OpenNotice(
            {.mode = MenuMode::Conversation, .about = {static_cast<int32_t>(i)}});
    }
    // Counts frames until the name is painted: 1 if it is there in the first, 20 if it does not
    // come. A new record for each frame keeps earlier paintings out.
    const auto framesUntilSeen = [this](CharacterId speaker) {
        int frames = 0;
        for (bool isSeen = false; !isSeen && frames < 20; ++frames) {
            const PaintingRecord painting;
            Frames(1);
            isSeen = painting.Find(World().records.characters[speaker].name).has_value();
        }
        return frames;
    };
    framesUntilSeen(speakers[0]);
    Frames(2);
    Press(KeyCode::Return);
    EXPECT_LE(framesUntilSeen(speakers[1]), 2);
    Frames(2);
    Press(KeyCode::Return);
    // The same speaker goes on within two frames, but a change of speaker has to leave a gap of
    // several.
    EXPECT_GE(framesUntilSeen(speakers[2]), 4);
}

class SquareMenuTest : public ShopTest {
  protected:
    // On a square screen there is little room beside the panel, so the key for going back comes
    // close to the contents.
    SquareMenuTest() : ShopTest(700, 700) {}
};

TEST_F(SquareMenuTest, NothingLiesUnderAKey) {
    Show(std::make_shared<ShopFloor>(Context()))->Open(MakeGuestBook(Context()));
    Frames(2);
    const PaintingRecord painting;
    Frames(1);
    const FloatPoint back = painting.Find("Back").value();
    const float unit = Context().layers.panel->scalePercent / 100;
    for (const PaintingRecord::Part& part : painting.parts) {
        // Whatever reaches past 26 units left of the label and 15 above it lies in the corner of
        // the key. Parts without text may do so; of texts, only the label itself.
        const bool isUnder =
            part.area.Right() > back.x - 26 * unit && part.area.Bottom() > back.y - 15 * unit;
        EXPECT_TRUE(!isUnder || part.text.empty() || part.text == "Back") << part.text;
    }
}

TEST_F(MenuTest, WhoeverHasNoNameIsCalledWhatHeIsOnce) {
    const auto& people = World().records.characters;
    // Finds somebody whose name is just the title. A window painting both would show the same
    // words twice.
    const auto stranger = std::ranges::find_if(
        people, [](const CharacterRecord& person) { return person.name == person.title; });
    ASSERT_NE(stranger, people.end());
    Show(MakeConversation(Context(), {{stranger->id, {"Hello!"}}}));
    const PaintingRecord painting;
    Frames(1);
    EXPECT_EQ(std::ranges::count(painting.parts, stranger->name, &PaintingRecord::Part::text), 1);
}

// Whoever taps around in the shop has not read anything yet.
TEST_F(MenuTest, ATalkOverTheShopWaitsForItsReader) {
    MenuPtr talk;
    // Tells whether a talk, opened over the given window, survives two quick presses. The first
    // ends the writing and the second would close it.
    const auto staysOver = [&](const std::shared_ptr<Window>& below) {
        Show(below);
        talk = MakeConversation(Context(), {{4, {"Hello!"}}});
        Context().stack.Open(talk);
        Frames(2);
        Press(KeyCode::Return);
        Press(KeyCode::Return);
        return talk->IsActive();
    };
    Show(stall);
    Frames(6);  // he has seen it
    EXPECT_FALSE(staysOver(stall));
    EXPECT_TRUE(staysOver(std::make_shared<ShopFloor>(Context())));
    // Even after this wait the press comes too early over the shop; only after eight more frames
    // does it close the talk.
    Frames(8);
    Press(KeyCode::Return);
    EXPECT_TRUE(talk->IsActive());
    Frames(8);
    Press(KeyCode::Return);
    EXPECT_FALSE(talk->IsActive());
}

TEST_F(MenuTest, WhatFollowsAChoiceIsReadAsFastAsHeLikes) {
    const auto shop = Show(std::make_shared<ShopFloor>(Context()));
    Frames(20);
    const auto menu = std::make_shared<Stall>(Context());
    shop->Open(menu);
    Frames(6);
    menu->Close();
    // Lets the menu disappear first, so that the talk opens over the shop, but right after a
    // choice. The long wait for a reader must then not apply.
    Frames(1);
    const MenuPtr talk = MakeConversation(Context(), {{4, {"Hello!"}}});
    Context().stack.Open(talk);
    Frames(2);
    Press(KeyCode::Return);
    EXPECT_TRUE(talk->IsActive()) << "the second click of two loses no word";
    Press(KeyCode::Return);
    EXPECT_FALSE(talk->IsActive());
}

TEST_F(MenuTest, ATouchRightAfterTheLastWordWasMeantToHurryIt) {
    // After 3 frames the first press only completes the text and the second closes the talk. After
    // 20 frames the text has stood for a while, so the first press closes it.
    const auto isOpenAfter = [this](int frames) {
        Show(stall);
        Frames(6);  // he has seen it
        const MenuPtr talk = MakeConversation(Context(), {{4, {"Hello!"}}});
        Context().stack.Open(talk);
        Frames(frames);
        Press(KeyCode::Return);
        const bool isOpen = talk->IsActive();
        Press(KeyCode::Return);
        EXPECT_FALSE(talk->IsActive());
        return isOpen;
    };
    EXPECT_TRUE(isOpenAfter(3));
    EXPECT_FALSE(isOpenAfter(20));
}

TEST_F(MenuTest, AMenuThatOpensIsSeenBeforeSomebodySpeaksAboutIt) {
    const auto isSeen = [](const char* text) {
        const PaintingRecord painting;
        Frames(1);
        return painting.Find(text).has_value();
    };
    Show(std::make_shared<Stall>(Context()));
    Frames(1);
    Context().stack.Open(MakeConversation(Context(), {{4, {"Hello!"}}}));
    // Each look runs a frame of its own, so the talk has to hold back for at least two frames
    // while the stall is seen.
    EXPECT_TRUE(isSeen("Fish 0"));
    EXPECT_FALSE(isSeen("Hello!"));
    Frames(20);
    EXPECT_TRUE(isSeen("Hello!"));
    // Once the talk is shown, the menu below it is no longer painted.
    EXPECT_FALSE(isSeen("Fish 0"));
}

}  // namespace
}  // namespace heron
