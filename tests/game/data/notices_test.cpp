/*
 * Checks what the game tells the player and the texts it keeps: posted events with their scripts,
 * floating texts, news, window requests, falling effects, packed texts, typed names, state words
 * and the save index. The tests build fresh objects, mostly a TestShop whose parts share one
 * state, so none depends on another. They change state through calls and then drain the queues.
 * The order of the expectations matters there, as TakeScript, TakeNews and OpenRequest hand out an
 * entry once and go on to the next. Saving is checked by writing from one object and loading into
 * a second, new one.
 */
#include <gtest/gtest.h>

#include <algorithm>

#include "framework/core/text/string_util.h"
#include "framework/data/codec/data_format_exception.h"
#include "game/data/shop_text.h"
#include "tests/game/data/test_shop.h"

using namespace heron;

// The subject is fixed when an event is posted, not when its script is taken: the first call still
// carries 7 although the subject is 8 by then. An event posted without a name gets the shop's
// name.
TEST(EventLog, CountsEventsAndKeepsTheirScriptsInOrder) {
    TestShop shop;
    shop.words.shopName = "Heron";
    shop.events.SetSubject(7);
    shop.events.PostEvent(44, "Hana", {1, 2});
    shop.events.SetSubject(8);
    shop.events.PostEvent(44);
    // Numbers outside the table are ignored: they neither throw nor queue a script, and EventSeen
    // answers false for them.
    shop.events.PostEvent(-1);
    shop.events.PostEvent(1000);
    EXPECT_EQ(shop.events.counts[44], 2);
    EXPECT_TRUE(shop.events.EventSeen(44));
    EXPECT_FALSE(shop.events.EventSeen(45) || shop.events.EventSeen(-1) ||
                 shop.events.EventSeen(1000));
    EXPECT_EQ(shop.events.TakeScript(), (ScriptCall{44, 7, "Hana", {1, 2}}));
    EXPECT_EQ(shop.events.TakeScript(), (ScriptCall{44, 8, "Heron", {}}));
    // PostFirst refuses an event that has been seen and queues nothing, so the queue is still
    // empty on the next line.
    EXPECT_FALSE(shop.events.PostFirst(44));
    EXPECT_FALSE(shop.events.TakeScript());
    EXPECT_TRUE(shop.events.PostFirst(45));
    EXPECT_EQ(shop.events.TakeScript(), (ScriptCall{45, 8, "Heron", {}}));
}

TEST(Notices, NewsWaitsForNoticesAndStaysInTheSave) {
    TestShop shop;
    shop.notices.ShowFloatingText(Notices::General, "Hello");
    // The same text again adds no second entry, so two texts are left from three calls.
    shop.notices.ShowFloatingText(Notices::General, "Hello");
    shop.notices.ShowFloatingText(Notices::Record, "Best day ever");
    EXPECT_EQ(shop.notices.FloatingTexts().size(), 2u);
    shop.notices.PostNews({16, 3}, Notices::Campaign, "");
    shop.notices.PostNews({}, Notices::Market, "New goods");
    int ticks = 0;
    while (!shop.notices.FloatingTexts().empty()) {
        EXPECT_FALSE(shop.notices.TakeNews());
        shop.notices.TickFloatingTexts();
        ticks++;
    }
    EXPECT_EQ(ticks, 100);

    const Bytes saved = shop.Save(shop.notices, 6);
    TestShop other;
    other.Load(other.notices, 6, saved);
    // The empty text and the empty command are both legal news and must come back as they were, in
    // the order of posting.
    EXPECT_EQ(other.notices.TakeNews(), (Notices::News{{16, 3}, Notices::Campaign, ""}));
    EXPECT_EQ(other.notices.TakeNews(), (Notices::News{{}, Notices::Market, "New goods"}));
    EXPECT_FALSE(other.notices.TakeNews());
}

TEST(Notices, NewsAboutSomebodyCanBeTakenBack) {
    TestShop shop;
    shop.notices.PostNews({9, 0, 3, 7}, Notices::General, "");
    shop.notices.PostNews({9, 7}, Notices::General, "");
    // Both commands contain a 7, so a plain search for the number would remove too much. The one
    // with the 7 in fourth place goes, the one with it in second place stays.
    shop.notices.RemoveEntriesFor(7);
    EXPECT_EQ(shop.notices.TakeNews()->command, (std::vector<int32_t>{9, 7}));
    EXPECT_FALSE(shop.notices.TakeNews());
}

// A new container may bring a whole row of dishes at once.
TEST(Notices, EachIsShownForItsWholeTime) {
    TestShop shop;
    std::map<std::string, int> shown;
    for (const char* text : {"Tuna", "Squid", "Egg", "Salmon", "Eel", "Shrimp", "Clam"}) {
        shop.notices.ShowFloatingText(Notices::General, text);
    }
    while (!shop.notices.FloatingTexts().empty()) {
        const auto& notices = shop.notices.FloatingTexts();
        // The first MostShown entries are on screen and the rest wait behind them. Counting comes
        // before the tick, so a text's last tick is counted too.
        for (size_t i = 0; i < std::min(notices.size(), Notices::MostShown); i++) {
            shown[notices[i].text]++;
        }
        shop.notices.TickFloatingTexts();
    }
    EXPECT_EQ(shown.size(), 7U);
    for (const auto& [text, ticks] : shown) {
        EXPECT_EQ(ticks, 44) << text;
    }
}

TEST(Notices, ARequestStaysUntilItsWindowHasClosed) {
    TestShop shop;
    Notices& notices = shop.notices;
    const ScheduledContinuation rest{.call = {}, .nextCommand = 2};
    notices.OpenNotice({.mode = MenuMode::Applicants});
    // The held script belongs to the request opened last, here Applicants. That is why closing
    // Review returns nothing and closing Applicants returns the rest.
    notices.HoldScript(rest, {});
    notices.OpenNotice({.mode = MenuMode::Review});
    const ScreenRequest applicants = *notices.OpenRequest();
    EXPECT_EQ(applicants.mode, MenuMode::Applicants);
    // HasRequest asks for requests that still wait to be opened; an opened one stays in Requests
    // until it is closed.
    EXPECT_TRUE(notices.HasRequest());
    const ScreenRequest review = *notices.OpenRequest();  // over the other
    EXPECT_EQ(review.mode, MenuMode::Review);
    EXPECT_FALSE(notices.HasRequest() || notices.OpenRequest());

    // Windows close by number, so the upper one can go first while the lower one keeps its script.
    EXPECT_FALSE(notices.CloseRequest(review.number));
    EXPECT_EQ(notices.CloseRequest(applicants.number), rest);
    EXPECT_TRUE(notices.Requests().empty());

    notices.OpenNotice({.mode = MenuMode::Review});
    // The new request has the same mode as the closed one but another number, so an outdated
    // number must not close it.
    EXPECT_FALSE(notices.CloseRequest(review.number));  // closed long ago
    EXPECT_TRUE(notices.HasRequest());
}

TEST(Notices, EffectsEndWithTheirPictures) {
    TestShop shop;
    shop.notices.AddFallingEffect(10, 20, 30, 0.5f, 0, -2);
    shop.notices.UpdateEffects();
    const Notices::Effect& star = shop.notices.Effects().at(0);
    // Positions are kept in hundredths: 10 becomes 1000 and the speed of 0.5 adds 50, while 30
    // becomes 3000 and the speed of -2 takes away 200.
    EXPECT_EQ(star.x, 1050);
    EXPECT_EQ(star.z, 2800);
    // Ten more updates make eleven, after which the effect is still there; the twelfth removes it.
    for (int tick = 1; tick < 11; tick++) {
        shop.notices.UpdateEffects();
    }
    EXPECT_EQ(shop.notices.Effects().size(), 1u);
    shop.notices.UpdateEffects();
    EXPECT_TRUE(shop.notices.Effects().empty());
}

TEST(ShopText, FillsValuesWhenItIsShown) {
    const std::string text = PackText("{0} and {1}: {2}, {1}", {"{1}", "Tea"});
    // Values are put in once and not searched again, so the "{1}" that came in as a value stays. A
    // placeholder without a value, here {2}, stays as well.
    EXPECT_EQ(FillText(text), "{1} and Tea: {2}, Tea");
    const Translate shout = [](std::string_view part) { return std::string(part) + "!"; };
    // Template and value are translated separately before they are joined: "Bye {0}!" and "Leo!"
    // give "Bye Leo!!".
    EXPECT_EQ(FillText(PackText("Bye {0}", {"Leo"}), shout), "Bye Leo!!");
    EXPECT_EQ(FillText(""), "");
    for (const auto& [number, shown] : std::map<int64_t, std::string>{{0, "0"},
                                                                      {999, "999"},
                                                                      {1000, "1,000"},
                                                                      {100000, "100,000"},
                                                                      {-1234567, "-1,234,567"}}) {
        EXPECT_EQ(GroupedNumber(number), shown);
    }
}

TEST(ShopText, NamesFromOutsideAreHarmless) {
    EXPECT_EQ(CleanName("A\x1F{0}\tB\n"), "A{0}B");
    // A \b at the end is kept, while other control characters are dropped.
    EXPECT_EQ(CleanName("Caf\u00e9\b"), "Caf\u00e9\b");
    EXPECT_EQ(CleanName("A\\nB \u200b\u202eC\u00ad"), "A B C") << "one line that can be seen";
    // A name holds 30 characters, counted as characters and not as bytes: 28 and two of the three
    // accented ones. The closing \b does not count and survives the cut.
    EXPECT_EQ(CleanName(std::string(28, 'a') + "\u00e9\u00e9\u00e9\b"),
              std::string(28, 'a') + "\u00e9\u00e9\b");
    // Just a < that begins a tag is replaced by a similar sign; the one before another < and the
    // one in "<3" stay.
    EXPECT_EQ(CleanName("<<sz=60>I <3 tea</co>\b"), "<\u2039sz=60>I <3 tea\u2039/co>\b");
    for (const char* name : {"", " \b", "\u3000", "\u200b\u00a0", "\u3164"}) {
        EXPECT_TRUE(IsBlankName(name)) << name;
    }
    EXPECT_FALSE(IsBlankName("\u3000.\b"));
}

TEST(StateWords, RefuseWhatCannotBe) {
    StateWords words;
    EXPECT_NO_THROW(words.Check(1, 1));
    words[StateWord::Contest] = 1;
    // The second argument is the first contest number that is too high: 1 passes with 2 and fails
    // with 1.
    EXPECT_NO_THROW(words.Check(1, 2));
    EXPECT_THROW(words.Check(1, 1), DataFormatException);
    words.Reset();
    // Months count from 0, so 11 is the last one allowed. The Reset before it makes sure that the
    // contest is not what fails.
    words[StateWord::Month] = 12;
    EXPECT_THROW(words.Check(1, 1), DataFormatException);
}

TEST(SaveIndex, KeepsSlotsFindsAndItsLog) {
    SaveIndex index;
    Bytes stored;
    index.store = [&](const Bytes& bytes) { stored = bytes; };
    EXPECT_EQ(index.GetSlot(1, true).dateStamp, -1);
    index.SetSlot(1, true, {3040655, "Heron", "500000"});
    index.SetCharacterFound(60);
    for (int i = 0; i < 300; i++) {
        index.AppendLog("caf\u00e9.");
    }
    index.Write();

    SaveIndex other;
    other.Load(stored);
    EXPECT_EQ(other.GetSlot(1, true).money, "500000");
    EXPECT_EQ(other.GetSlot(0, true).dateStamp, -1);
    EXPECT_TRUE(other.IsCharacterFound(60));
    EXPECT_FALSE(other.IsCharacterFound(59) || other.IsCharacterFound(61));
    // 300 entries of five characters make 1500, of which the last 1024 stay. That is 204 whole
    // entries and four characters, so the log begins inside an entry, with its "c" cut off.
    EXPECT_EQ(StringUtil::Length(other.Log()), 1024);
    EXPECT_TRUE(other.Log().starts_with("af\u00e9.caf\u00e9."));
}
