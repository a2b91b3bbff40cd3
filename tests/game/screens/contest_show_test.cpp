#include "game/screens/play/contest_show.h"

#include "framework/data/text/text_service.h"
#include "game/data/shop_text.h"
#include "game/screens/draw/shop_style.h"
#include "game/screens/screen_base.h"
#include "tests/game/screens/picture_sheet.h"
#include "tests/game/screens/shop_fixture.h"

namespace heron {
namespace {

constexpr int32_t Mats = 4;
constexpr int32_t PicnicCup = 0;         // two rivals
constexpr int32_t ThreeBridgesCup = 10;  // three

// Nothing but the show.
class ShowScreen : public ScreenBase {
  public:
    explicit ShowScreen(const ScreenContext& itsContext)
        : ScreenBase(itsContext, WindowId::ShopFloor),
          show(itsContext.world, itsContext.pictures) {}

    void Draw(Graphics& g) const override {
        g.Fill(ShopColor::Line, 0, 0, Width(), Height());
        show.Draw(g, Width(), Height());
        Panel().RegisterPanelElement(TouchKind::HeldKey);
    }

    ContestShow show;

  protected:
    void OnUpdate() override { show.Update(View().IsKeyDown(Keys::Select)); }
};

class ContestShowTest : public ShopTest {
  protected:
    ContestShowTest() {
        PassNews();
        World().employees.HireStaff(Mats);
    }

    // Closes what the rules tell, up to the show.
    void PassNews() {
        Notices& notices = World().notices;
        while (notices.HasRequest()) {
            const Notices::Request request = *notices.OpenRequest();
            if (request.what == Notices::Request::Play) {
                showRequest = request.number;
                return;
            }
            World().CloseUnseen(request);
        }
    }

    // Enters a dish of this level and lets time pass until the show.
    void Enter(int32_t contest, int32_t level) {
        Dish dish = *World().dishes.Find(-1);
        dish.levels.fill(level);
        dish.name = dishName;
        ContestRecord& record = World().records.contests[static_cast<size_t>(contest)];
        record.needContainer = -1;
        record.needIngredient = -1;
        record.state = 1;
        World().words[StateWord::OfferMonths] = 0;
        ASSERT_TRUE(World().contests.Enter(contest, std::make_shared<Dish>(dish)));
        World().words[StateWord::ContestMonths] = 0;
        AwaitShow();
    }
    void AwaitShow() {
        World().isUnattended = false;
        showRequest = 0;
        for (int i = 0; i < 2000 && showRequest == 0; ++i) {
            World().Tick();
            PassNews();
        }
        ASSERT_TRUE(World().contests.Stage());
    }
    // As the play screen does it when the show is over.
    void GoOn() {
        World().scripts.CloseRequest(showRequest);
        World().Tick();
        PassNews();
    }

    static std::string TextOf(const TextLayout& words) {
        std::string text;
        int line = 0;
        for (const TextLayout::Run& run : words.runs) {
            text += std::exchange(line, run.line) == run.line ? "" : " ";
            text += run.style.text;
        }
        return text;
    }
    // All that is said, in its order.
    std::vector<std::string> Tell() const {
        ContestShow show(World(), Context().pictures);
        std::vector<std::string> said;
        const TextLayout* last = nullptr;
        for (int i = 0; i < LongestShow && !show.IsOver(); ++i) {
            show.Update(false);
            if (show.Words() != nullptr && show.Words() != last) {
                said.push_back(TextOf(*show.Words()));
            }
            last = show.Words();
        }
        EXPECT_TRUE(show.IsOver());
        return said;
    }

    static constexpr int LongestShow = 5000;

    std::string dishName = "Rice plate";
    int32_t showRequest = 0;
};

using Texts = std::vector<std::string>;

TEST_F(ContestShowTest, TellsHowTheShopWins) {
    Enter(PicnicCup, 10);
    EXPECT_EQ(Tell(), (Texts{"Quay picnic cup", "Let us begin!", "Number 1: Tilly with Pea soup.",
                             "11 points. Oh dear.", "Number 2: Brine with Ship's biscuit.",
                             "8 points. Oh dear.", "Number 3: Mats with Rice plate.",
                             "My new favourite!", "Wonderful!", "The same from me.",
                             "30 points. Wonderful!", "And the winner is ...", "Number 3, Mats!",
                             "The prize: 500! Sea salt: 2 more", "That was the Quay picnic cup."}));
    GoOn();
    Enter(PicnicCup, 10);
    const Texts again = Tell();
    EXPECT_EQ(again[again.size() - 2], "The prize: 500!") << "the goods come with the first win";
}

TEST_F(ContestShowTest, TellsHowARivalWins) {
    Enter(ThreeBridgesCup, 1);
    EXPECT_EQ(Tell(),
              (Texts{"Three bridges cup", "Let us begin!", "Number 1: Brine with Bridge roll.",
                     "24 points. Good!", "Number 2: Tao with Late supper.", "22 points. Good!",
                     "Number 3: Tilly with Three soups.", "20 points. Not bad.",
                     "Number 4: Mats with Rice plate.", "Hm, no.", "The same from me.", "I agree.",
                     "3 points. Oh dear.", "And the winner is ...", "Number 1, Brine!",
                     "The prize: 6,000!"}));
}

TEST_F(ContestShowTest, AllWordsFitIntoTheirField) {
    constexpr int Room = 26;
    dishName = CleanName("Grandmother's Wednesday mashed") + '\b';  // as long as a name can be
    const size_t count = World().records.contests.size();
    for (const char* language : {LanguageList::English, LanguageList::Japanese}) {
        TextService::Select(language, {}, false);
        for (size_t contest = 0; contest < count; ++contest) {
            SCOPED_TRACE(contest);
            Enter(static_cast<int32_t>(contest), 30);
            ContestShow show(World(), Context().pictures);
            for (int i = 0; i < LongestShow && !show.IsOver(); ++i) {
                show.Update(false);
                if (show.Words() != nullptr && show.Words()->height > Room) {
                    ADD_FAILURE() << TextOf(*show.Words());
                    break;
                }
            }
            World().contests.FinishShow();
            GoOn();
        }
    }
}

TEST_F(ContestShowTest, AHeldFingerOrKeyMakesItTwiceAsFast) {
    Enter(PicnicCup, 10);
    const auto framesOf = [&](const std::function<void()>& begin) {
        const auto screen = Show(std::make_shared<ShowScreen>(Context()));
        begin();
        int frames = 0;
        // Up to the first dish; the rest goes on alike.
        while (frames < LongestShow && !(screen->show.Words() != nullptr &&
                                         TextOf(*screen->show.Words()).starts_with("Number 1"))) {
            Frames(1);
            frames++;
        }
        return frames;
    };
    const int usual = framesOf([] {});
    const int byFinger = framesOf([] { Down(30, 250); });
    Up();
    const int byKey = framesOf([] { engine::Input::KeyDown(engine::KeyCode::Return); });
    engine::Input::KeyUp(engine::KeyCode::Return);
    EXPECT_GT(usual, 100);
    EXPECT_NEAR(byFinger, usual / 2, 3);
    EXPECT_NEAR(byKey, usual / 2, 3);
}

TEST_F(ContestShowTest, APrizeIsPaidOnceWhenTheGameIsLeftInTheMiddle) {
    Enter(PicnicCup, 10);
    {
        ContestShow left(World(), Context().pictures);
        for (int i = 0; i < 300; ++i) {
            left.Update(false);
        }
    }
    const DataTable saved = World().Pack();
    World().Unpack(saved);
    const auto prizes = [&] {
        return World().accounts.Booked(Accounts::Year, Accounts::In, Account::Other);
    };
    const int64_t before = prizes();
    AwaitShow();
    Tell();
    EXPECT_EQ(prizes(), before);
    World().Unpack(World().Pack());  // between its end and the prize
    for (int i = 0; i < 100; ++i) {
        GoOn();
    }
    const ContestRecord& contest = World().records.contests[PicnicCup];
    EXPECT_EQ(prizes() - before, contest.prizeMoney);
    EXPECT_EQ(contest.timesEntered, 1);
    EXPECT_TRUE(contest.prizeTaken);
    EXPECT_FALSE(World().contests.Stage());
}

TEST_F(ContestShowTest, OnlyTheOwnVictoryHasAFanfareAndOnlyOne) {
    const auto takeFanfare = [&] {
        return std::exchange(World().notices.soundRequests, {})[Notices::Fanfare];
    };
    Enter(ThreeBridgesCup, 1);
    Tell();
    GoOn();
    EXPECT_EQ(takeFanfare().priority, 0);
    Enter(PicnicCup, 10);
    Tell();
    const Notices::SoundRequest fanfare = takeFanfare();
    EXPECT_GT(fanfare.priority, 0);
    EXPECT_TRUE(fanfare.duckMusic);
    GoOn();
    EXPECT_EQ(World().words[StateWord::SeasonWins], 1);
    EXPECT_EQ(takeFanfare().priority, 0);
}

// --- The whole story, to look at after each change ---

struct StoryCase {
    const char* name;
    int32_t contest;
    int32_t level;
    const char* language;
};

class ContestStoryTest : public ContestShowTest, public testing::WithParamInterface<StoryCase> {};

TEST_P(ContestStoryTest, Shots) {
    constexpr int Distance = 55;  // frames
    TextService::Select(GetParam().language, {}, false);
    Enter(GetParam().contest, GetParam().level);
    const auto screen = Show(std::make_shared<ShowScreen>(Context()));
    PictureSheet sheet(6);
    for (int frame = 0; frame < LongestShow && !screen->show.IsOver(); ++frame) {
        if (frame % Distance == 0) {
            sheet.AddScreen();
        }
        Frames(1);
    }
    sheet.Write(std::string("show-") + GetParam().name);
    EXPECT_TRUE(screen->show.IsOver());
}

INSTANTIATE_TEST_SUITE_P(All, ContestStoryTest,
                         testing::Values(StoryCase{"two-lost", PicnicCup, 0, LanguageList::English},
                                         StoryCase{"three-won", ThreeBridgesCup, 30,
                                                   LanguageList::Japanese}),
                         [](const auto& one) {
                             std::string name = one.param.name;
                             std::erase(name, '-');
                             return name;
                         });

}  // namespace
}  // namespace heron
