/*
 * Puts the shop into a late state by writing to the world's records, opens a menu over it, sends
 * keys and checks which texts are painted, which screen is on top or what the records hold
 * afterwards. The fixture marks events as already counted, so that explanations do not come
 * between the keys. Menus take their contents from the same records the tests change, so the
 * records are set before the screen is shown, and changes under an open page need a frame or two
 * to appear. The last test opens no menu and checks how letters are divided into pages.
 */
#include "framework/data/text/text_service.h"
#include "framework/graphics/draw_system.h"
#include "game/data/ingredient_rating.h"
#include "game/data/record_keeper.h"
#include "game/screens/menu/change_blocks.h"
#include "game/screens/menu/text_pages.h"
#include "tests/game/screens/menu/known_shop.h"
#include "tools/stranger/text_faults.h"

namespace heron {
namespace {

using engine::KeyCode;

// What a player meets who has had his shop for years.
class LateMenusTest : public KnownShopTest {};

// Finished entries must sink below those still open, in the contest list as in the campaign list.
TEST_F(LateMenusTest, ListsEndWithWhatIsDone) {
    auto& contests = World().records.contests;
    // Contests 0 and 1 are won and 2 to 4 are open, so the expected order is 2, 3 and 4, followed
    // by the two that are won.
    for (size_t i = 0; i < 5; ++i) {
        contests.at(i).state = i < 2 ? ContestRecord::Won : ContestRecord::Unlocked;
    }
    Show(MakeContests(Context()));
    EXPECT_TRUE(Reads(contests[2].name) && Reads(contests[3].name));
    // Four steps from the first row reach the fifth, which scrolls the won contests into view.
    Keys({KeyCode::DownArrow, KeyCode::DownArrow, KeyCode::DownArrow, KeyCode::DownArrow});
    EXPECT_TRUE(Reads(contests[1].name) && Reads(contests[0].name));

    constexpr int32_t Invitations = 1;
    std::vector<CampaignRecord*> campaigns;
    for (CampaignRecord& campaign : World().records.campaigns) {
        if (campaign.menuGroup == Invitations) {
            // The size is the index of the current campaign, because it is appended only
            // afterwards: 0 to 3 rest after one run, and from 4 on they are offered. The group
            // needs at least five campaigns for the checks below.
            campaign.state =
                campaigns.size() < 4 ? CampaignRecord::Resting : CampaignRecord::Offered;
            campaign.runs = campaigns.size() < 4 ? 1 : 0;
            campaigns.push_back(&campaign);
        }
    }
    Show(MakeCampaigns(Context(), Invitations));
    EXPECT_TRUE(Reads(campaigns[4]->name));
    EXPECT_FALSE(Reads(campaigns[0]->name));
    // Up wraps round to the last row, which must hold a campaign that has already run. Choosing it
    // brings the refusal instead of a start.
    Keys({KeyCode::UpArrow, KeyCode::Return});  // from the first to the last
    EXPECT_TRUE(Reads("That can be done only once."));
}

TEST_F(LateMenusTest, ListsBeginWithWhatIsNewOrCanBeTaken) {
    RecordTables& records = World().records;
    for (ItemRecord& item : records.items) {
        item.state = ItemRecord::Unlocked;
        item.stock = 1;
    }
    World().keeper->ForgetNews(TableId::Items);
    constexpr size_t RiceVinegar = 2, SpringWater = 3, StaffLocker = 70;
    // Set after the news is forgotten, so that this is the one item that counts as new.
    records.items[SpringWater].isNew = true;
    // Nothing in the loop clears the flag. The second round relies on the first visit to the
    // market having used it up, after which the list opens elsewhere and the item is out of view.
    for (const bool isNew : {true, false}) {  // at its place, also when he comes again
        Show(MakeMarket(Context()));
        EXPECT_EQ(Reads(records.items[SpringWater].name), isNew);
        EXPECT_NE(Reads(records.items[StaffLocker].name), isNew) << "makes the shop itself better";
        // In the first round the name is in view at once and no key is sent. In the second the
        // cursor walks down until the row scrolls in, which is when the cursor has reached it.
        while (!Reads(records.items[SpringWater].name)) {
            Keys({KeyCode::DownArrow});
        }
        // Item 2 comes right before item 3. If one step up lands on it, the cursor stood on the
        // new item, and that item was not moved from its usual place.
        Keys({KeyCode::UpArrow});
        EXPECT_TRUE(IsPointedAt(records.items[RiceVinegar].name));
    }

    World().keeper->ForgetNews(TableId::Arrangements);
    for (ArrangementRecord& dish : records.arrangements) {
        World().dishes.Unlock(dish, false);
        // Written after Unlock, so that whatever Unlock does to the flag, only the last
        // arrangement ends up new.
        dish.isNew = &dish == &records.arrangements.back();
    }
    const auto dishes = Show(MakeDishes(Context()));
    EXPECT_TRUE(Reads("Always on the menu") && Reads(records.arrangements.back().name));
    // One step down must reach the new dish although it is the last in the records, so it has to
    // be listed near the top.
    Keys({KeyCode::DownArrow, KeyCode::Return});
    EXPECT_TRUE(Sees(MenuMode::DishPage) && Reads(records.arrangements.back().name));
    // This closes the list itself, not just the page above it. The flag is read after that, since
    // the news has to be used up once the list is left.
    dishes->Close();
    Frames(2);
    EXPECT_FALSE(records.arrangements.back().isNew);

    constexpr ContainerId Box = 1;
    // The first contest that demands this container, and below it the first dish served in one.
    // Both results are used directly, so the game data must contain them.
    const auto picnic = std::ranges::find(records.contests, Box, &ContestRecord::needContainer);
    const std::vector<DishPtr> menu = World().dishes.All();
    const DishPtr lunch = *std::ranges::find(menu, Box, &Dish::container);
    lunch->levels.fill(9);
    // With 20 on each level against 9, this dish would lead a list sorted by quality alone. Return
    // takes the row under the cursor, which must be the dish that fits the contest.
    menu.front()->levels.fill(20);  // better, but on a plate
    Show(MakeContestDish(Context(), picnic->id));
    Keys({KeyCode::Return});
    EXPECT_TRUE(Sees(MenuMode::ConfirmDish) && Reads(lunch->name));
}

TEST_F(LateMenusTest, WhoeverTurnsToOtherCampaignsCanTakeOneAtOnce) {
    constexpr int32_t Leaflets = 0, Invitations = 1;
    int invitations = 0;
    for (CampaignRecord& campaign : World().records.campaigns) {
        // The counter rises only for campaigns of the second group, because && skips it for
        // others. It is 0 for the first of them, so exactly that one is offered and the rest are
        // locked.
        const bool isOffered = campaign.menuGroup == Leaflets ||
                               (campaign.menuGroup == Invitations && invitations++ == 0);
        campaign.state = isOffered ? CampaignRecord::Offered : CampaignRecord::Locked;
    }
    Show(MakeCampaigns(Context(), Leaflets));
    // Turning the page must leave the cursor on the one campaign that can be taken, so that Return
    // opens a question without another step.
    Keys({KeyCode::RightArrow, KeyCode::Return});
    EXPECT_TRUE(Sees(MenuMode::Message));
}

TEST_F(LateMenusTest, CampaignsThatAreDoneAreNotCounted) {
    constexpr int32_t Trips = 3;
    constexpr int CampaignIcon = 3;
    World().events.SetFeature(CampaignsFeature);
    int trips = 0;
    for (CampaignRecord& campaign : World().records.campaigns) {
        campaign.state = CampaignRecord::Resting;
        // Counts the trips, all of them resting. This number would stand in the menu if finished
        // campaigns were counted too.
        trips += campaign.menuGroup == Trips ? 1 : 0;
    }
    Show(MakeMainMenu(Context(), CampaignIcon));
    Keys({KeyCode::Return});
    EXPECT_TRUE(Sees(MenuMode::CampaignMenu));
    EXPECT_FALSE(Reads(std::to_string(trips)));
}

TEST_F(LateMenusTest, TheStarOfANewCampaignHidesNoPicture) {
    // Copies the pixels, because the next frame paints over the picture and a pointer into it
    // would compare the new frame with itself.
    const auto icon = [] {
        constexpr IntRect Place{66, 273, 48, 36};  // of the first row
        std::vector<engine::Color8> pixels;
        for (int y = Place.y; y < Place.Bottom(); ++y) {
            const engine::Color8* row = engine::Application::ShownPicture()->Row(y);
            pixels.insert(pixels.end(), row + Place.x, row + Place.Right());
        }
        return pixels;
    };
    CampaignRecord& leaflets = World().records.campaigns[0];
    leaflets.state = CampaignRecord::Offered;
    leaflets.isNew = false;
    Show(MakeCampaigns(Context(), leaflets.menuGroup));
    const std::vector<engine::Color8> before = icon();
    // Only this flag differs between the two pictures, so any changed pixel in the rectangle comes
    // from the star.
    leaflets.isNew = true;
    Frames(1);
    // Compared inside EXPECT_TRUE, so that a failure does not print lists of pixels.
    EXPECT_TRUE(icon() == before);
}

TEST_F(LateMenusTest, BeforeAParadeIsPaidHeHearsThatTheSeatsAreFull) {
    constexpr int32_t Leaflets = 0;
    for (CampaignRecord& campaign : World().records.campaigns) {
        campaign.state =
            campaign.name == "Heron parade" ? CampaignRecord::Offered : CampaignRecord::Locked;
    }
    World().words[StateWord::RatingBase] = 100;
    // AddMoney returns the new balance, which is kept to show later that nothing was spent.
    const int64_t money = World().accounts.AddMoney(1'000'000, Account::Other);
    Show(MakeCampaigns(Context(), Leaflets));
    Keys({KeyCode::Return, KeyCode::Return});
    Frames(60);  // until all is said
    EXPECT_TRUE(Reads("Our seats fill up as it is...."));
    Shoot("menu-parade");
    // Closes the warning. The question about the price comes only after it and needs a few frames
    // to open.
    Keys({KeyCode::Return});
    Frames(5);
    EXPECT_TRUE(Reads("Start Heron parade for 4,000?"));
    Keys({KeyCode::Return});
    EXPECT_EQ(World().accounts.Money(), money) << "after a warning it begins on \"No\"";
}

TEST_F(LateMenusTest, CampaignsComeBackInTheMonthThatIsTold) {
    constexpr int32_t Leaflets = 0;
    for (CampaignRecord& campaign : World().records.campaigns) {
        campaign.state = CampaignRecord::Locked;
    }
    CampaignRecord& leaflets = World().records.campaigns[0];
    leaflets.state = CampaignRecord::Resting;
    World().words[StateWord::Week] = 1;
    World().words[StateWord::Ticks] = 0;
    // Sets the rest so that exactly the given number of weeks remains, then opens the list anew
    // and looks for the wording.
    const auto tells = [&](int32_t weeks, const char* when) {
        leaflets.ticksRested = (leaflets.restWeeks - weeks) * GameCalendar::TicksPerWeek;
        Show(MakeCampaigns(Context(), Leaflets));
        return Reads(when);
    };
    // The shop is in week 1 of a month of four, counted from 0. Two more weeks give week 3, still
    // this month; 3 give week 4 and 6 give week 7, both next month; 7 give week 8, two months on.
    // The checks stand on both sides of each border.
    EXPECT_TRUE(tells(2, "this month"));
    EXPECT_TRUE(tells(3, "next month"));
    EXPECT_TRUE(tells(6, "next month"));
    EXPECT_TRUE(tells(7, "in 2 months"));
}

TEST_F(LateMenusTest, ADishForAContestAfterTheFinalScoreIsAskedTwice) {
    World().words[StateWord::Year] = 15;
    World().words[StateWord::Month] = 2;
    World().records.contests[0].state = ContestRecord::Unlocked;
    Show(MakeContests(Context()));
    // The list already carries a remark; the spoken warning follows when a dish is confirmed.
    EXPECT_TRUE(Reads("Too late for the final score"));
    Show(MakeConfirmDish(Context(), World().dishes.All(), 0));
    Keys({KeyCode::Return});
    Frames(60);
    EXPECT_TRUE(Reads("That ends after our last evening...."));
}

TEST_F(LateMenusTest, WhoeverIsNeededForAContestIsNotDismissedUnawares) {
    constexpr CharacterId Mats = 4;
    World().employees.HireStaff(Mats);
    World().words[StateWord::OfferMonths] = 0;
    World().records.contests[0].state = ContestRecord::Unlocked;
    // Without this entry nobody would be needed for a contest, and the dismissal would have
    // nothing to warn about.
    ASSERT_TRUE(World().contests.Enter(0, World().dishes.Find(-1)));
    // The posted scripts run first and the notices are emptied afterwards. The other way round,
    // what the scripts announce would open over the page.
    World().scripts.RunPosted();
    World().notices.Reset();  // nobody speaks about it
    // English comes last on purpose: it stays selected after the loop, and the sentence checked
    // there is English.
    for (const char* language : {LanguageList::Japanese, LanguageList::English}) {
        TextService::Select(language, {}, false);
        Show(MakeEmployeePage(Context(), World().employees.List(), 0));
        Keys({KeyCode::LeftShift});
        const PaintingRecord painting;
        Frames(1);
        // The scale in percent divided by 100 gives the size of one unit in the picture. An empty
        // set means that no text fault was found in this language.
        EXPECT_EQ(TextFaults(painting, Context().layers.panel->scalePercent / 100).found,
                  std::set<std::string>());
    }
    EXPECT_TRUE(Reads("Then nobody can go to the contest."));
}

TEST_F(LateMenusTest, AJourneyMayTakeTwoMonths) {
    constexpr int32_t Trips = 3;
    constexpr CampaignId RoundTheWorld = 49;
    for (CampaignRecord& campaign : World().records.campaigns) {
        campaign.state = CampaignRecord::Locked;
    }
    CampaignRecord& journey = World().records.campaigns[RoundTheWorld];
    journey.state = CampaignRecord::Offered;
    Show(MakeCampaigns(Context(), Trips));
    EXPECT_TRUE(Reads("Takes two months."));
    journey.state = CampaignRecord::Running;
    // The full length is still to come and reads as more than a month. Once half of it has run,
    // one month of the two remains and reads as a whole one.
    journey.runTicks = journey.length;
    Frames(2);
    EXPECT_TRUE(Reads("Over a month left."));
    journey.ticksRun = journey.length / 2;
    Frames(2);
    EXPECT_TRUE(Reads("A whole month left."));
}

TEST_F(LateMenusTest, ACourseTellsWhoIsAway) {
    constexpr CharacterId Mats = 4;
    constexpr CampaignId Course = 18;
    World().employees.HireStaff(Mats);
    World().accounts.AddPoints(1000);
    ASSERT_TRUE(World().campaigns.StartCampaign(Course, Mats));
    // Takes the waiting scripts out without running them, so that no talk covers the menus.
    while (World().events.TakeScript()) {  // nobody speaks about it
    }
    World().records.campaigns[Course].ticksRun = 1;  // a week that has begun counts as a whole one
    constexpr int32_t Staff = 2;
    Show(MakeCampaigns(Context(), Staff));
    Keys({KeyCode::Return, KeyCode::Return});
    EXPECT_TRUE(Reads("Mats is away."));
    EXPECT_TRUE(Reads("A whole month left."));
    Show(MakeStaffList(Context()));
    EXPECT_TRUE(Reads("Away"));
    const int32_t most = World().words[StateWord::StaffLimit];
    // One person is employed, so the count reads 1 out of the limit, even while that person is
    // away.
    EXPECT_TRUE(Reads("Hired") && Reads("1/" + std::to_string(most)));
}

TEST_F(LateMenusTest, InAFullShopSomebodyGoesForWhoeverComes) {
    constexpr CharacterId Mats = 4, Suki = 5;
    World().accounts.AddMoney(1000000, Account::Other);
    ASSERT_TRUE(World().employees.HireStaff(Suki));
    // Lowered only after the first hiring, so that one employee already fills the shop.
    World().words[StateWord::StaffLimit] = 1;
    Show(MakeApplicants(Context(), {Mats}));
    // Stops as soon as the question is there, since another Return would answer it. The limit of
    // 50 keeps a menu that never asks from hanging the test.
    for (int i = 0; i < 50 && !Sees(MenuMode::Message); ++i) {
        Keys({KeyCode::Return});
        Frames(8);  // to see what comes next
    }
    // Being asked changes nothing yet; the place is given up only with the answer.
    EXPECT_TRUE(World().employees.IsEmployed(Suki));
    Keys({KeyCode::LeftArrow, KeyCode::Return});  // "Yes"
    EXPECT_EQ(World().employees.List(), std::vector{Mats});
}

TEST_F(LateMenusTest, WhoLooksLikeNobodyHasNobodysVisits) {
    constexpr CharacterId Hana = 0;
    World().records.characters[Hana].visits = 70;
    // The first guest of this type is the person herself. The second, spawned while she is there,
    // only looks like her, so the 70 visits must not appear on that page.
    const Agent& known = World().people.SpawnAgent(Agent::Guest, Hana);
    Show(MakePersonPage(Context(), known));
    EXPECT_TRUE(Reads("70"));
    Show(MakePersonPage(Context(), World().people.SpawnAgent(Agent::Guest, Hana)));
    EXPECT_TRUE(Reads("Heard of us from Hana."));
    EXPECT_FALSE(Reads("70"));
}

TEST_F(LateMenusTest, APartTimerTakesNobodysPlaceUnasked) {
    constexpr CharacterId Mats = 4;
    Facility& station = *World().map.FacilitiesOfKind(FurnitureType::KitchenStation).front();
    // Reads through the worker, so somebody must stand at the station both before and after the
    // change.
    const auto hasMats = [&] { return station.worker->typeIndex == Mats; };
    ASSERT_TRUE(World().employees.HireStaff(Mats));
    World().employees.AssignWorker(station, Mats);
    World().scripts.RunPosted();
    World().notices.Reset();  // he would say good morning
    Show(MakeThingPage(Context(), station));
    Keys({KeyCode::RightArrow, KeyCode::Return});
    EXPECT_TRUE(Sees(MenuMode::Message) && hasMats());
    Keys({KeyCode::Return});
    EXPECT_FALSE(hasMats());
}

// What he goes by when he reckons, hires and chooses.
TEST_F(LateMenusTest, NumbersAreThoseOfTheShop) {
    // Amounts are to be shown in full, not in hundreds, as the figures expected below are.
    World().index[IndexWord::MoneyInHundreds] = 0;
    Accounts& accounts = World().accounts;
    // Income is 700,000 + 12,000 = 712,000 and spending 3,000 + 450 = 3,450. The report must add
    // up the accounts on each side.
    accounts.AddMoney(700000, Account::Dishes);
    accounts.AddMoney(12000, Account::Facilities);
    accounts.Spend(3000, Account::Market);
    accounts.Spend(450, Account::Kitchen);
    Show(MakeShopReport(Context()));
    Keys({KeyCode::RightArrow});
    EXPECT_TRUE(Reads("712,000") && Reads("3,450"));

    constexpr CharacterId Mats = 4;
    World().records.characters[Mats].hireCost = 12300;
    Show(MakeApplicants(Context(), {Mats}));
    EXPECT_TRUE(Reads("Hire for 12,300"));

    constexpr IngredientId Omelette = 3;
    constexpr ItemId Salt = 0;
    GrowthRecord& omelette = World().records.growth[Omelette];
    ItemRecord& salt = World().records.items[Salt];
    salt.amount = 1;
    // The effect has to be known already, or the page could not be expected to tell its size.
    omelette.itemUses.known[0] = true;
    // Reckoned with the same function the game offers, so the expected number follows the records
    // instead of being fixed here.
    const int32_t more = RateItem(omelette, salt).stats[0] - omelette.stats[0];
    Show(MakeUseOnFood(Context(), Omelette, nullptr));
    EXPECT_TRUE(Reads("Taste +" + std::to_string(more) + "..."));

    const DishPtr dish = World().dishes.Find(-1);
    // Built before the level rises, so that the dish as it was stands beside the dish as it is.
    // One level more must not count as worse.
    const IngredientChange change{Omelette, omelette.stats, omelette.likings, {{dish, *dish}}};
    dish->levels[0]++;
    EXPECT_FALSE(BlocksOf(World(), change).at(0).changes.at(0).isWorse);
}

TEST_F(LateMenusTest, AGreatPriceIsPaidOnlyAfterAQuestion) {
    // Empties the market, so that the deed is the only thing on sale and lies under the cursor.
    for (ItemRecord& item : World().records.items) {
        item.stock = 0;
    }
    ItemRecord& deed = World().records.items[ItemRecord::LandDeed];
    deed.state = ItemRecord::Unlocked;
    deed.stock = 1;
    World().accounts.AddMoney(deed.price, Account::Other);
    Show(MakeMarket(Context()));
    Keys({KeyCode::Return, KeyCode::Return});
    ASSERT_TRUE(Sees(MenuMode::Message));
    // The question begins on "No", so one Return too many buys nothing. Only the step to the left
    // before the last Return of the next round buys the deed.
    Keys({KeyCode::Return});  // once too often
    EXPECT_EQ(deed.uses, 0);
    Keys({KeyCode::Return, KeyCode::LeftArrow, KeyCode::Return});
    EXPECT_EQ(deed.uses, 1);
}

TEST_F(LateMenusTest, PagesEndWithASentence) {
    constexpr int LinesPerPage = 6;
    // Counting and checking share this layout. With another font or width the lines would break
    // elsewhere and the page borders would not match.
    const auto layOut = [](std::string_view text) {
        return DrawSystem::Layout(text, Font().WithExactSize(10), 146, 8);
    };
    const auto countLines = [&](std::string_view text) { return layOut(text)->LineCount(); };
    for (const char* language : {LanguageList::English, LanguageList::Japanese}) {
        TextService::Select(language, {}, false);
        for (const std::string& message : World().records.messages) {
            const std::string letter = TextService::Lookup(message);
            const std::string text = EndPagesWell(letter, LinesPerPage, countLines);
            std::vector<std::string> lines(static_cast<size_t>(countLines(text)));
            for (const TextLayout::Run& run : layOut(text)->runs) {
                // A line may consist of several runs, which are joined to get its whole text.
                lines[static_cast<size_t>(run.line)] += run.style.text;
            }
            // With six lines to a page, 6, 12 and so on are the first lines of the pages after the
            // first.
            for (size_t next = LinesPerPage; next < lines.size(); next += LinesPerPage) {
                EXPECT_NE(lines[next], "") << "a page begins with an empty line: " << text;
                const auto last = std::find_if(lines.rend() - static_cast<int>(next), lines.rend(),
                                               [](const auto& line) { return !line.empty(); });
                const std::string end = last == lines.rend() ? "" : *last;
                const std::array<const char*, 7> marks{".", "!", "?", "\"", "。", "！", "」"};
                const auto ends = [&](const char* mark) {
                    // Spaces at the end are cut off first, so that they do not hide the mark.
                    return end.substr(0, end.find_last_not_of(' ') + 1).ends_with(mark);
                };
                // A line that also ends in the letter itself, such as a heading, may close a page
                // without a mark.
                const bool isLine = letter.find(end + "\n") != std::string::npos;
                EXPECT_TRUE(isLine || std::ranges::any_of(marks, ends)) << end;
            }
        }
    }
}

}  // namespace
}  // namespace heron
