/*
 * Checks the records of the game and the RecordKeeper that changes, saves and restores them. The
 * first kind of test fills a single record by hand and compares its calculated values at the
 * limits where they change. The second kind works through a TestShop, whose keeper also writes to
 * the events, notices and index of the shop, so the effects are looked up there. Saves are tested
 * section by section between two sets of records, with equal and with different table lengths.
 * Discoveries are carried from one game to the next by StoreDiscoveries, Reset and
 * ApplyDiscoveries, in that order.
 */
#include <gtest/gtest.h>

#include "framework/data/codec/data_format_exception.h"
#include "game/data/shop_text.h"
#include "tests/game/data/test_shop.h"

using namespace heron;

namespace {

// The section numbers that are saved and loaded through a RecordKeeper here. A section missing
// from this list is not covered by the loops that use it.
const std::vector<int> RecordSections = {7, 2, 5, 11, 12, 13, 20, 24};

}  // namespace

TEST(CharacterRecord, GradesLooksAndGaugesFollowTheirSteps) {
    CharacterRecord record;
    // Each pair is the number of points at which a grade is expected, so 3 points give grade 3 and
    // 6 points grade 4. EasedGrade follows more slowly: it is 2 up to grade 5 and 3 at grade 6.
    for (const auto& [points, grade] :
         std::map<int, int>{{0, 1}, {1, 2}, {3, 3}, {6, 4}, {9, 5}, {11, 6}}) {
        record.gradePoints = points;
        EXPECT_EQ(record.Grade(), grade);
        EXPECT_EQ(record.EasedGrade(), grade < 6 ? 2 : 3);
    }
    // The need rises in steps, not with each level: it is still 30 at level 11 and 40 at level 20.
    for (const auto& [level, need] : std::map<int, int>{{0, 30}, {10, 30}, {11, 30}, {20, 40}}) {
        record.loyalty = level;
        EXPECT_EQ(record.LoyaltyNeed(), need);
    }
    record.subclass = 1;
    record.ageClass = 3;
    EXPECT_EQ(record.LookIndex(), 7);
    EXPECT_STREQ(record.KindText(), "Adult");
    record.ageClass = 0;
    EXPECT_STREQ(record.KindText(), "Girl");
}

TEST(RecordKeeper, LateStaffBringsMoreExperience) {
    TestShop shop;
    CharacterRecord& late = shop.records.characters[60];
    late.flags = CharacterRecord::LateGrade;
    late.startGrade = 2;
    const auto unlockAfter = [&](int guests) {
        for (CharacterRecord& other : shop.records.characters) {
            // The late character is one of these records too. Its id of 60 is not below guests, so
            // the loop puts it back to Unseen and the second call is an arrival again.
            other.state = other.id < guests ? CharacterRecord::Here : CharacterRecord::Unseen;
            other.flags = CharacterRecord::LateGrade | CharacterRecord::Guest;
        }
        shop.keeper.SetState(late, CharacterRecord::Here);
        return late.gradePoints;
    };
    // With three others here the start grade of 2 decides alone; with the fourth, one point is
    // added.
    EXPECT_EQ(unlockAfter(3), 2);
    EXPECT_EQ(unlockAfter(4), 3);
    // SetState also marks the character as new and enters it in the index, which outlives a single
    // game.
    EXPECT_TRUE(late.isNew && shop.index.IsCharacterFound(60));
}

TEST(RecordKeeper, TrainingEndsAtTheLevelCap) {
    TestShop shop;
    CharacterRecord employee;
    EXPECT_EQ(shop.keeper.NextLevelNeed(employee), 20);
    employee.level = 3;
    // At the cap there is no next level, which is told by -1 and not by 0. Raising the cap in the
    // state words is enough to let training go on.
    EXPECT_EQ(shop.keeper.NextLevelNeed(employee), -1);
    shop.words[StateWord::LevelCap] = 99;
    EXPECT_EQ(shop.keeper.NextLevelNeed(employee), 90);
    employee.level = 10;  // beyond all that is known
    // The cap of 99 would allow more, but there is no need known for this level, so the answer is
    // -1 again.
    EXPECT_EQ(shop.keeper.NextLevelNeed(employee), -1);
}

TEST(RecordKeeper, CampaignsCostMoreTheMoreAreOpen) {
    TestShop shop;
    const auto price = [&](int rule, int points, int money, int open) {
        for (CampaignRecord& other : shop.records.campaigns) {
            // All campaigns are running, but just those with an id below open get the rule under
            // test. That number therefore sets how many others share the rule with the record.
            other.priceRule = other.id < open ? rule : -1;
            other.state = CampaignRecord::Running;
        }
        CampaignRecord& record = shop.records.campaigns.back();
        // The measured record is the last of the same table, so the loop above has changed it as
        // well. It has to be Locked again, so that offering it is a real change of state, and it
        // needs its own rule back.
        record.state = CampaignRecord::Locked;
        record.priceRule = rule;
        record.startPoints = points;
        record.startMoney = money;
        shop.keeper.SetState(record, CampaignRecord::Offered);
        return record.price;
    };
    // Two open campaigns with this rule raise 70 points to 80.
    EXPECT_EQ(price(4, 70, 0, 2), 80);
    EXPECT_EQ(price(1, 0, 10000, 5), 49000);
    EXPECT_EQ(price(0, 0, 1050, 1), 13000);
    EXPECT_EQ(price(0, 20, 0, 4), 45);
    EXPECT_EQ(price(3, 20, 0, 4), 105);
    // With rule -1 the price stays at its start value, however many are open.
    EXPECT_EQ(price(-1, 0, 1050, 5), 1050);
}

TEST(RecordKeeper, UnlockingPostsTheScriptOfTheRecord) {
    TestShop shop;
    ItemRecord& item = shop.records.items[20];
    item.SetState(ItemRecord::Locked);
    shop.keeper.Unlock(item);
    EXPECT_TRUE(item.isNew);
    // The code of a script is a base for its kind plus the row: item 20 gives 4020, and campaign 1
    // gives 9001 below.
    EXPECT_EQ(shop.events.TakeScript()->code, 4020);

    const int32_t known = shop.keeper.CountFlaggedStock();
    // The count is compared with the one before, so the test does not depend on how many
    // ingredients the tables unlock at the start.
    shop.keeper.SetState(shop.records.growth.back(), GrowthRecord::Unlocked);
    EXPECT_EQ(shop.keeper.CountFlaggedStock(), known + 1);

    CampaignRecord& campaign = shop.records.campaigns[1];
    shop.keeper.Offer(campaign, true);
    EXPECT_FALSE(shop.events.TakeScript());  // campaigns are not known yet
    shop.events.SetFeature(CampaignsFeature);
    shop.keeper.Offer(campaign, true);
    EXPECT_EQ(shop.events.TakeScript(), (ScriptCall{9001, 3, campaign.name, {}}));
    // The number of runs chooses the text: after a first run an offer is announced as ready again,
    // not as new.
    campaign.runs = 1;
    shop.keeper.Offer(campaign, true);
    const auto& notices = shop.notices.FloatingTexts();
    ASSERT_EQ(notices.size(), 2u);
    // Notices keep their text packed, with the name beside the template, so it must be filled
    // before it can be compared.
    EXPECT_EQ(FillText(notices[0].text), "New campaign: Sandwich board");
    EXPECT_EQ(FillText(notices[1].text), "Ready again: Sandwich board");
    // Its last command lets it rest.
    EXPECT_EQ(shop.records.FindScript(11001)->back(), (std::vector<int32_t>{32, 1}));
    // Codes of events have no base added; the code is the row. The pointer leads into the table
    // itself and is no copy.
    EXPECT_EQ(shop.records.FindScript(105), &shop.records.events[105].commands);
    // Codes that belong to no record give a null pointer and do not throw, so callers have to test
    // for it.
    for (const int32_t code : {-1, 999, 1999, 12000}) {
        EXPECT_EQ(shop.records.FindScript(code), nullptr) << code;
    }
}

TEST(RecordKeeper, WhatAListHasShownIsNewNoMore) {
    TestShop shop;
    RecordTables& records = shop.records;
    // This is a reference, so the checks of lane below see what ForgetNews changes in the table.
    FurnitureType& lane = records.Furniture(FurnitureType::PlainLane);
    lane.isNew = records.contests[1].isNew = true;
    records.campaigns[1].isNew = records.campaigns[2].isNew = true;

    records.arrangements[1].isNew = true;
    shop.keeper.ForgetNews(TableId::Arrangements);
    EXPECT_FALSE(records.arrangements[1].isNew);
    records.items[1].isNew = records.items[2].isNew = true;
    // Stock is what makes the first item something that could be bought. The second is left
    // without it and has to stay new.
    records.items[1].stock = 1;
    shop.keeper.ForgetNews(TableId::Items);
    EXPECT_FALSE(records.items[1].isNew);
    EXPECT_TRUE(records.items[2].isNew) << "nobody could buy it yet";
    shop.keeper.ForgetNews(TableId::Contests);
    EXPECT_FALSE(records.contests[1].isNew);
    // The lists for arrangements, items and contests have been shown by now, and none of them may
    // touch the news of another table.
    EXPECT_TRUE(lane.isNew);
    shop.keeper.ForgetNews(TableId::Furniture);
    EXPECT_FALSE(lane.isNew);
    // Campaigns are forgotten one by one through their id, so the neighbour keeps its mark.
    shop.keeper.ForgetNews(CampaignId(1));
    EXPECT_FALSE(records.campaigns[1].isNew);
    EXPECT_TRUE(records.campaigns[2].isNew);
    // Messages are never new, and asking for them is an error of the caller, not a request to be
    // ignored.
    EXPECT_THROW(shop.keeper.ForgetNews(TableId::Messages), std::invalid_argument);
}

TEST(ContestRecord, LaterPlacesGetLess) {
    ContestRecord contest;
    contest.prizeMoney = 1000;
    // Places count from 0 for the winner. Each of the next three loses another fifth, so 1000
    // becomes 800, 600 and 400. Place 4 is outside these steps and gets the whole sum.
    for (const auto& [place, prize] :
         std::map<int, int>{{0, 1000}, {1, 800}, {2, 600}, {3, 400}, {4, 1000}}) {
        EXPECT_EQ(contest.PrizeFor(place), prize) << place;
    }
}

TEST(ItemRecord, PricesRiseLessWithEachPurchaseOfSomeGoods) {
    // Starts from a fixed step of 1000, so the returned price shows directly how much of the step
    // was added.
    const auto raise = [](int flags, int uses, int price) {
        ItemRecord item;
        item.priceStep = 1000;
        item.flags = flags;
        item.uses = uses;
        item.price = price;
        item.RaisePrice();
        return item.price;
    };
    // Without a flag the whole step is added, even after 40 purchases. GroupB and HideStock begin
    // with less or lose more of it as uses grow.
    EXPECT_EQ(raise(0, 40, 0), 1000);
    EXPECT_EQ(raise(ItemRecord::GroupB, 0, 0), 800);
    EXPECT_EQ(raise(ItemRecord::GroupB, 6, 0), 700);
    EXPECT_EQ(raise(ItemRecord::HideStock, 35, 0), 200);
    EXPECT_EQ(raise(ItemRecord::HideStock, 40, 0), 100);
    // The price has an upper limit: 9999950 and 1000 would be 10000950, which is cut to 10000000.
    EXPECT_EQ(raise(0, 0, 9999950), 10000000);
}

TEST(GrowthRecord, TellsAboutItself) {
    GrowthRecord record;
    // The last level with a known need is 4 here; from 5 on the answer is -1.
    for (const auto& [level, need] : std::map<int, int>{{1, 20}, {4, 50}, {5, -1}, {30, -1}}) {
        record.level = level;
        EXPECT_EQ(record.NextLevelNeed(), need) << level;
    }
    record.stats = {1, 2, 30, 40};
    EXPECT_EQ(record.SumFirstStats(), 3);
    EXPECT_EQ(record.SumLastStats(), 70);
    record.likings[5] = 6;
    EXPECT_EQ(record.SecondaryPair(2, 1), 6);
    // No row is filled yet, which gives -1, so the result must be tested before it is used as an
    // index.
    EXPECT_EQ(record.BestRow(&GrowthRecord::Variant::work), -1);
    record.variants[1] = {3, 600, 20};
    record.variants[4] = {3, 200, 90};
    // The same two rows are compared by the member that is passed in, so each of them can be the
    // best for another question.
    EXPECT_EQ(record.BestRow(&GrowthRecord::Variant::need), 1);
    EXPECT_EQ(record.BestRow(&GrowthRecord::Variant::price), 4);
}

TEST(GrowthRecord, GrowsByAPlanOfItsOwn) {
    const auto steps = [](IngredientId id) {
        TableReport report;
        // Both ingredients get the same row text apart from their names. The different values
        // expected for level 2 thus come from the ingredient itself and not from the columns.
        const std::string line =
            SourceTables()->growth[id].name +
            "\t\t\t0\t\t0\t0\t3,0,600,20\t60\t0\t0,60;0,40;0,40;0,80\t4,4,4,4,4,4,"
            "4,4\t0\t0\t0,0,0,0\t0\tHere.\t\t1";
        RowReader row(report, TableId::Growth, id, line);
        GrowthRecord record;
        record.id = id;
        record.ParseRow(row);
        return record;
    };
    EXPECT_EQ(steps(0).growthTable[2], (DishValues{2, 3, 1, 1}));
    EXPECT_EQ(steps(1).growthTable[2], (DishValues{3, 0, 1, 5}));

    GrowthRecord record = SourceTables()->growth[0];
    record.Reset(1);
    // A gain from items must outlast a rise in level. Raise may therefore not simply copy the plan
    // into the stats: afterwards the value is that of level 2 plus the 7.
    record.stats[3] += 7;  // by some item
    record.Raise();
    EXPECT_EQ(record.level, 2);
    EXPECT_EQ(record.stats[3], record.growthTable[2][3] + 7);
    // Starting at level 2, forty more rises would lead to 42. Raise stops at 30 and does nothing
    // after that, and there is no cost for a next level.
    for (int i = 0; i < 40; i++) {
        record.Raise();
    }
    EXPECT_EQ(record.level, 30);
    EXPECT_EQ(record.NextLevelCost(), -1);
    // The pairs lie on both sides of the limits, as a limit itself already belongs to the higher
    // tier: 19 is tier 0 and 20 is tier 1.
    for (const auto& [value, tier] :
         std::map<int, int>{{19, 0}, {20, 1}, {59, 1}, {60, 2}, {179, 3}, {180, 4}}) {
        record.stats[0] = value;
        EXPECT_EQ(record.StatTier(0), tier) << value;
    }
}

TEST(RecordKeeper, StartAsTheTablesSay) {
    TestShop shop;
    const RecordTables& records = shop.records;
    EXPECT_EQ(records.characters[0].state, CharacterRecord::Here);
    EXPECT_TRUE(records.characters[0].isNew);
    EXPECT_EQ(records.growth[0].state, GrowthRecord::Unlocked);
    EXPECT_EQ(records.containers[3].state, ContainerRecord::Unlocked);
    EXPECT_EQ(records.containers[4].state, ContainerRecord::Locked);
    EXPECT_EQ(records.Furniture(FurnitureType::PlainLane).state, FurnitureType::Unlocked);
    // Not every number has a furniture type. Asking for a gap throws, so no caller gets an empty
    // type.
    EXPECT_THROW(records.Furniture(1), std::out_of_range);
    EXPECT_EQ(records.growth[0].variants[3]->price, 2000);
    // Who sells nothing of his own says what the row tells, with the command for it in front.
    EXPECT_EQ(records.contests[0].winCommands[0], std::vector<int32_t>{30});
}

TEST(RecordKeeper, ComeBackFromASave) {
    TestShop shop;
    shop.keeper.SetState(shop.records.characters[70], CharacterRecord::Here);
    shop.records.characters[70].visits = 12;
    shop.records.Furniture(28).itemUses.Add(19);
    shop.records.Furniture(28).statGains = {3, 40, 0};
    shop.records.growth[1].itemUses.Add(2);
    shop.records.growth[1].pairMarks[30] = true;
    shop.records.containers[3].AddPlace(0);
    shop.keeper.SetState(shop.records.campaigns[2], CampaignRecord::Offered);
    shop.records.contests[3].bestPlace = 2;

    // The second shop starts from the tables alone, so whatever differs from them below must have
    // come through the saved bytes.
    TestShop other;
    for (const int section : RecordSections) {
        const Bytes saved = shop.Save(shop.keeper, section);
        other.Load(other.keeper, section, saved);
        // Saving again and comparing the bytes also covers fields that are not named below. As
        // this happens right after each load, a section must not rely on one that comes later in
        // the list.
        EXPECT_EQ(other.Save(other.keeper, section), saved) << section;
    }
    EXPECT_EQ(other.records.characters[70].visits, 12);
    EXPECT_EQ(other.records.Furniture(28).StatTotal(FurnitureType::Quality), 54);
    EXPECT_TRUE(other.records.Furniture(28).itemUses.known[19]);
    EXPECT_TRUE(other.records.growth[1].pairMarks[30]);
    EXPECT_EQ(other.records.containers[3].rowSizes[0], 2);
    EXPECT_EQ(other.keeper.LoadedCounts().furniture, other.records.furniture.size());
}

// A save of today is read by the next version, which knows more of everything; never the other way.
TEST(RecordKeeper, OlderSavesFitLongerTables) {
    const RecordTables& all = *SourceTables();
    // The tables are copied before they are cut, since the source tables are shared with the other
    // tests.
    auto shorter = std::make_shared<RecordTables>(all);
    // Characters with the NoState flag at the end are removed first, so that the next removal
    // takes one without that flag.
    while (shorter->characters.back().HasFlag(CharacterRecord::NoState)) {
        shorter->characters.pop_back();
    }
    shorter->characters.pop_back();
    shorter->items.pop_back();
    shorter->growth.pop_back();
    shorter->contests.pop_back();
    shorter->campaigns.pop_back();
    shorter->arrangements.pop_back();
    shorter->furniture.pop_back();
    TestShop shop;
    RecordTables oldRecords;
    // The old keeper fills its own records from the shorter tables but shares the words, events,
    // notices, calendar and index of the shop. That lets the shop's Save and Load work with both
    // keepers.
    RecordKeeper old(oldRecords, shorter, shop.words, shop.events, shop.notices, shop.calendar,
                     shop.index);
    oldRecords.characters[0].visits = 5;
    oldRecords.Furniture(28).statGains[0] = 2;
    oldRecords.growth[0].level = 4;
    for (const int section : RecordSections) {
        const Bytes saved = shop.Save(old, section);
        shop.Load(shop.keeper, section, saved);
    }
    EXPECT_EQ(shop.records.characters[0].visits, 5);
    EXPECT_EQ(shop.records.Furniture(28).statGains[0], 2);
    EXPECT_EQ(shop.records.growth[0].level, 4);
    // The last ingredient is not in the old save and begins at level 1 like in a new game.
    EXPECT_EQ(shop.records.growth.back().level, 1);
    // LoadedCounts tells how many records the save held, not how long the table is now.
    EXPECT_EQ(shop.keeper.LoadedCounts().items, all.items.size() - 1);

    // The other way round, the save holds more records than the tables and has to be refused;
    // cutting it off silently would lose progress.
    for (const int section : {7, 12, 13, 20, 24}) {
        const Bytes saved = shop.Save(shop.keeper, section);
        EXPECT_THROW(shop.Load(old, section, saved), DataFormatException) << section;
    }
    // These two sections fail as well, but the test does not fix the type of the exception.
    for (const int section : {2, 5}) {
        const Bytes saved = shop.Save(shop.keeper, section);
        EXPECT_ANY_THROW(shop.Load(old, section, saved)) << section;
    }
}

TEST(RecordKeeper, LaterGamesProfitFromFinishedOnes) {
    TestShop shop;
    shop.records.characters[0].loyalty = 60;
    shop.records.growth[1].pairMarks[30] = true;
    shop.records.growth[1].itemUses.Add(3);
    shop.records.Furniture(28).itemUses.Add(4);
    shop.keeper.SetState(shop.records.Furniture(FurnitureType::Fountain), FurnitureType::Unlocked);
    shop.keeper.SetState(shop.records.growth[1], GrowthRecord::Unlocked);
    shop.records.growth[1].level = 9;
    // Nothing has been stored yet, so applying discoveries must not claim that there was an
    // earlier shop.
    shop.keeper.ApplyDiscoveries();
    EXPECT_FALSE(shop.events.HasFeature(HadShop));
    shop.keeper.StoreDiscoveries();

    // Reset clears the records but not the stored discoveries; without it the values below could
    // be left over from the first game.
    shop.keeper.Reset();
    shop.keeper.ApplyDiscoveries();
    EXPECT_TRUE(shop.events.HasFeature(HadShop));
    // Progress comes back reduced: a loyalty of 60 returns as 12 and level 9 as level 3. Marks for
    // tried pairs and items return in full.
    EXPECT_EQ(shop.records.characters[0].loyalty, 12);
    EXPECT_EQ(shop.records.Furniture(FurnitureType::Fountain).state, FurnitureType::Unlocked);
    EXPECT_EQ(shop.records.growth[1].level, 3);
    // The stats have to match the level that was given, or later rises would start from wrong
    // values.
    EXPECT_EQ(shop.records.growth[1].stats, shop.records.growth[1].growthTable[3]);
    EXPECT_TRUE(shop.records.growth[1].pairMarks[30]);
    EXPECT_TRUE(shop.records.growth[1].itemUses.known[3]);
    EXPECT_TRUE(shop.records.Furniture(28).itemUses.known[4]);
    EXPECT_FALSE(shop.records.growth[1].pairMarks[31]);

    // A worse game later takes nothing away; data that are not whole count as nothing.
    shop.keeper.Reset();
    // The records are fresh here, so this stores a game with less in it. Level 3 afterwards shows
    // that storing keeps the better value.
    shop.keeper.StoreDiscoveries();
    shop.keeper.ApplyDiscoveries();
    EXPECT_EQ(shop.records.growth[1].level, 3);
    // Data of another length are dropped as a whole, so the level stays at the 1 set by Reset.
    shop.index.Discoveries().resize(200);
    shop.keeper.Reset();
    shop.keeper.ApplyDiscoveries();
    EXPECT_EQ(shop.records.growth[1].level, 1);
}

TEST(FurnitureType, GuestsComeToItInThreeWays) {
    TestShop shop;
    EXPECT_EQ(shop.records.Furniture(FurnitureType::Carousel).PlacementClass(), 2);
    EXPECT_EQ(shop.records.Furniture(FurnitureType::Tree).PlacementClass(), 0);
    FurnitureType type;
    type.useMode = 0;
    EXPECT_EQ(type.PlacementClass(), 1);
}

TEST(FurnitureType, PiecesTurnWithTheirFrame) {
    TestShop shop;
    const FurnitureType& door = shop.records.Furniture(FurnitureType::Door);
    // A quarter turn swaps width and depth: 1 by 2 in frame 0 becomes 2 by 1 in frame 1.
    EXPECT_EQ(std::pair(door.FootprintWidth(0), door.FootprintDepth(0)), std::pair(1, 2));
    EXPECT_EQ(std::pair(door.FootprintWidth(1), door.FootprintDepth(1)), std::pair(2, 1));
    EXPECT_EQ(door.FacingOfFrame(1), 2);

    // A straight lane piece is open to its guest, a corner to nobody.
    const FurnitureType& lane = shop.records.Furniture(FurnitureType::PlainLane);
    // One number for each of the four sides, where -1 means closed and 0 open without extra cost.
    EXPECT_EQ((*lane.SideCosts(0))[0], (std::vector<int32_t>{-1, -1, 0, -1}));
    EXPECT_EQ((*lane.SideCosts(7))[0], (std::vector<int32_t>{-1, -1, -1, -1}));
    // A frame that does not exist counts as closed on all sides and does not throw.
    EXPECT_EQ((*lane.SideCosts(99))[0], (std::vector<int32_t>{-1, -1, -1, -1}));

    // Guest and clerk stand on both sides of the reception and look at each other.
    const FurnitureType& reception = shop.records.Furniture(FurnitureType::Reception);
    for (int frame = 0; frame < 4; frame++) {
        const std::vector<Place>& places = reception.Places(frame);
        // This must be an ASSERT, which ends the test, because the lines below read three entries.
        ASSERT_EQ(places.size(), 3u);
        // The two places mirror each other around the middle at 30 and 15, whatever the frame. In
        // frame 1 the guest is at 40 and 20, so the clerk is at 20 and 10.
        EXPECT_EQ(places[0].x + places[1].x, 60);
        EXPECT_EQ(places[0].y + places[1].y, 30);
        // Facings run from 0 to 3, so two steps further, wrapped at 4, is the opposite direction.
        EXPECT_EQ((places[0].facing + 2) % 4, places[1].facing);
        EXPECT_EQ(places[2].group, 2);
    }
    EXPECT_EQ(reception.Places(1)[0].x, 40);
    EXPECT_EQ(reception.Places(1)[0].y, 20);
    EXPECT_FALSE(shop.records.Furniture(65).CostsGuests());
}
