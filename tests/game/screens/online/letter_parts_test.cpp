// What letters are made of, without a server.

#include "framework/core/bytes/byte_writer.h"
#include "framework/data/codec/field_stream.h"
#include "framework/render/storage/prefs_store.h"
#include "game/screens/online/online_data_manager.h"
#include "game/screens/online/progress_record.h"
#include "tests/game/screens/online/online_fixture.h"

namespace heron {
namespace {

TEST(LetterParts, TheCodeTellsWhatALetterBrings) {
    const struct {
        const char *code, *group, *item;
        int count;
        bool isMarked;
        const char* series;
        int part;
    } cases[] = {
        {"view.yes", "view", "yes", 1, false, "", -1},
        {"view.no", "view", "no", 0, false, "", -1},
        {"points.5.m-x", "points", "5", 5, true, "", -1},
        {"points.n-x.m-y", "points", "", 0, false, "", -1},
        {"note.hugo.review.2", "note", "hugo", 0, false, "note.hugo.review", 2},
        {"a.b.c.d", "a", "b", 0, false, "a.b.c", -1},
        {"", "", "", 0, false, "", -1},
    };
    for (const auto& wanted : cases) {
        const Letter letter(0, wanted.code, "");
        EXPECT_EQ(letter.key, "shop.58." + std::string(wanted.code));
        EXPECT_EQ(letter.group, wanted.group) << wanted.code;
        EXPECT_EQ(letter.item, wanted.item) << wanted.code;
        EXPECT_EQ(letter.itemCount, wanted.count) << wanted.code;
        EXPECT_EQ(letter.isMarked, wanted.isMarked) << wanted.code;
        EXPECT_EQ(letter.series, wanted.series) << wanted.code;
        EXPECT_EQ(letter.part, wanted.part) << wanted.code;
    }
    EXPECT_EQ(Letter(0, "shop.58.view.yes", "").key, "shop.58.view.yes");
}

TEST(LetterParts, TheServerTellsWhatOneHolds) {
    const LetterContent::List known =
        LetterContent::Parse("a\tann\t5\tHello\topen\tOne.\\nTwo.\n\nb\tbob\t6\t\tgone\t");
    ASSERT_EQ(known.size(), 2u);
    const LetterContent& open = known.at("a");
    EXPECT_EQ(open.source + open.text + open.longText, "annHello\bOne.\nTwo.\b");
    EXPECT_EQ(open.time, 5);
    EXPECT_FALSE(open.isOver);
    EXPECT_TRUE(known.at("b").isOver);
}

TEST(LetterParts, ARequestKnowsWhatItIsAbout) {
    const std::vector<Letter> letters{{0, "points.1", "Greta"},
                                      {0, "points.5", "Otis"},
                                      {0, "points.7", "Wanda"},
                                      {0, "view.yes", "Hugo"}};
    const struct {
        const char *command, *target, *code;
        int number;
        const char* words;
    } cases[] = {
        {"7\tHello", "", "", 7, "Hello\b"},
        {"x\t", "", "", 0, ""},
        {"points.1,Selma", "Selma", "points.1", 0, ""},
        {"points.1", "Greta", "points.1", 0, ""},
        {"points.9", "Wanda", "points.9", 0, ""},  // the last one of many
        {"points.0", "Wanda", "points.0", 0, ""},
        {"story.1", "", "story.1", 0, ""},
    };
    for (const auto& wanted : cases) {
        const LetterRequest request{.command = wanted.command};
        const LetterRequest::Subject subject = request.GetSubject(letters);
        EXPECT_EQ(subject.target, wanted.target) << wanted.command;
        EXPECT_EQ(subject.code, wanted.code) << wanted.command;
        EXPECT_EQ(subject.number, wanted.number) << wanted.command;
        EXPECT_EQ(subject.words, wanted.words) << wanted.command;
    }
    EXPECT_EQ(LetterRequest{.letter = 3}.GetSubject(letters).target, "Hugo");
}

TEST(LetterParts, RequestsAreOfferedAnewWhenOneIsDone) {
    const std::vector<Letter> letters{{0, "note.1", "Greta"}, {Letter::InShop, "note.2", "Otis"}};
    LetterQueue queue(letters);
    EXPECT_TRUE(queue.Add({.letter = 0}));
    EXPECT_FALSE(queue.Add({.letter = 0}));
    EXPECT_TRUE(queue.Add({.letter = 0, .kind = LetterRequest::CallBack}));
    EXPECT_TRUE(queue.Add({.letter = 1}));
    EXPECT_TRUE(queue.Add({.command = "1\tHello"}));
    EXPECT_EQ(queue.Pending(true).size(), 2u);

    std::string order;
    const auto handle = [&](const LetterRequest& request) {
        order += request.IsCommand() ? "word " : std::to_string(request.letter) + " ";
        const bool isDone = request.kind == LetterRequest::CallBack && queue.Remove(request);
        return isDone || request.IsCommand();
    };
    queue.Process(false, handle);
    EXPECT_EQ(order, "0 0 0 ");  // no game runs for the others
    EXPECT_EQ(queue.All().size(), 3u);

    // Asked for while it is at it, it only begins anew.
    order.clear();
    bool hasAsked = false;
    queue.Process(true, [&](const LetterRequest& request) {
        if (!std::exchange(hasAsked, true)) {
            queue.Process(true, handle);
            EXPECT_EQ(order, "");
        }
        return handle(request);
    });
    EXPECT_EQ(order, "0 0 1 word 0 1 ");
}

TEST(LetterParts, StagesAreToldOnce) {
    StageRecord record{.key = "shop.58.note.1", .source = "greta"};
    EXPECT_EQ(record.FormatTime(StageRecord::Taken), "");
    record.Stamp(StageRecord::Taken, 1738314605999);
    EXPECT_TRUE(record.isNews);
    EXPECT_EQ(record.Report(), "shop.58.note.1,greta,0,1738314605,-1,-1");
    EXPECT_TRUE(record.FormatTime(StageRecord::Taken).starts_with("2025-01-31 "));
    EXPECT_EQ(record.FormatDate(StageRecord::Taken), "2025-01-31");
    record.isNews = false;
    record.Stamp(StageRecord::Taken, 1738400000000);
    EXPECT_FALSE(record.isNews);
}

class StoredLettersTest : public OnlineShopTest {
  protected:
    static LetterBox& Box() { return OnlineDataManager::Get().letters; }
};

TEST_F(StoredLettersTest, OlderDataAreRead) {
    // As long as there were four letters, each told all of itself.
    ByteWriter out;
    FieldStream fields(out);
    for (int i = 0; i < 4; ++i) {
        std::string source = i == 0 ? "post" : "", text = "New", longText;
        int64_t time = 1738000000000;
        bool isTaken = i == 0, isHandedOut = i == 0, isReported = false;
        int32_t at = i == 0 ? 1738000000 : -1, never = -1, stage = i == 0 ? 2 : -1;
        fields.Text(source);
        fields.Int64(time);
        fields.Text(text);
        fields.Text(longText);
        fields.Bool(isTaken);
        fields.Bool(isHandedOut);
        fields.Int32(at, never, at, stage);
        fields.Bool(isReported);
    }
    Box().Load(out.ToArray());
    EXPECT_TRUE(Box().MayScreenTurn());
    EXPECT_FALSE(Box().Get(1).isTaken);
    const auto telling = OnlineDataManager::Get().StartJob([] { Box().TellChanges(); });
    ASSERT_TRUE(Await([&] { return telling->IsDone(); }));
    const auto requests = server.TakeRequests();
    EXPECT_TRUE(std::ranges::any_of(requests, [](const StandInServer::Request& request) {
        return AsText(request.body) == "shop.58.view.yes,post,2,1738000000,-1,1738000000";
    }));

    // Requests that wait for a game lie with its data.
    Box().ResetShared();
    EXPECT_FALSE(Box().MayScreenTurn());
    LetterBox later(OnlineDataManager::Get());
    later.Load(Box().Save());
    later.LoadShared(Box().SaveShared());
    EXPECT_EQ(later.Save(), Box().Save());
    EXPECT_EQ(later.SaveShared(), Box().SaveShared());

    // What the server could hear of them is forgotten when the player agrees.
    const Bytes kept = Box().Save();
    for (const std::string answer : {"NO", "YES"}) {
        uikit::Automation::Add("\t\t\t" + answer);
        const auto asking =
            OnlineDataManager::Get().StartJob([] { Box().ConfirmClearStages("Forget it all?"); });
        ASSERT_TRUE(Await([&] { return asking->IsDone(); }));
        EXPECT_EQ(Box().Save() == kept, answer == "NO");
    }
}

TEST_F(StoredLettersTest, NewsOfOlderVersionsBecomeAPreference) {
    const auto read = [](int32_t version, std::optional<int32_t> flag) {
        ContentLists lists;
        lists.secondary.resize(1);
        ByteWriter out;
        FieldStream writer(out);
        ContentRecord record{.name = "a", .file = "b", .number = 2};
        std::vector<ContentRecord> records{record};
        writer.Int32(version);
        writer.List(records, [&](ContentRecord& each) { each.Fields(writer); });
        if (flag) {
            writer.Int32(*flag);
        }
        ByteReader in(out.ToArray());
        FieldStream reader(in);
        lists.Fields(reader);
        EXPECT_EQ(lists.primary, records);
        EXPECT_EQ(lists.secondary.size(), 1u);  // it ends early
        lists.primary[0].MarkDone();
        EXPECT_FALSE(lists.primary[0].IsDone());  // only kind 0 ever is
        return ContentLists::ReadPreferenceFlag();
    };
    EXPECT_EQ(ContentLists::ReadPreferenceFlag(), -1);
    EXPECT_EQ(read(103, {}), -1);
    EXPECT_EQ(read(101, 0), 0);
    EXPECT_EQ(read(100, {}), 0);  // once it is known, it stays
    PrefsStore::DeleteKey("online.content");
    EXPECT_EQ(read(100, {}), 1);
}

TEST(ProgressRecord, TellsTheAccountWhatItCounts) {
    ProgressRecord record;
    record.SetCounter(7, 1500);
    record.SetCounter(3, 998);
    record.SetCounter(7, 2);
    ProgressRecord later;
    later.Load(record.Save());
    const Bytes payload =
        later.BuildPayload({.name = "Ann", .shopName = "A", .bundleId = "b", .lists = {{1}}}, 0);
    ByteReader in{ByteView(payload)};
    FieldStream fields(in);
    std::string name;
    int32_t version = 0;
    fields.Text(name);
    fields.Int32(version);
    EXPECT_EQ(version, 225);
    const Bytes counters{0, 0, 0, 2, 0, 0, 0, 3, 0, 0, 3, 0xe6, 0, 0, 0, 7, 0, 0, 0, 2};
    EXPECT_TRUE(std::ranges::equal(ByteView(payload).last(counters.size()), counters));

    EXPECT_EQ(ProgressRecord::ReadDeviceAnswer({}).code, -1);
    EXPECT_EQ(ProgressRecord::ReadDeviceAnswer({"3", "ok"}).code, 3);
    EXPECT_FALSE(ProgressRecord::ReadDeviceAnswer({"3", "ok"}).record);
    EXPECT_EQ(ProgressRecord::ReadDeviceAnswer({"3", "ok", "AAAA"}).code, -1);
    const auto whole = ProgressRecord::ReadDeviceAnswer(
        {"3", "ok", "AAAAAQAAAAIAAAAAAAAAAwAAAAQAAAAFAAAAAQAAAAYAAAAH"});
    ASSERT_TRUE(whole.record);
    EXPECT_EQ(whole.record->time, 3);
    EXPECT_EQ(whole.record->counters, (std::vector<std::pair<int32_t, int32_t>>{{6, 7}}));
}

}  // namespace
}  // namespace heron
