#include "framework/data/text/shown_language.h"
#include "framework/data/text/text_service.h"
#include "framework/graphics/painting_record.h"
#include "game/screens/menu/menus.h"
#include "tests/game/screens/shop_fixture.h"

namespace heron {
namespace {

// Pictures on a page leave its words in sight.
class ReadablePagesTest : public ShopTest {
  protected:
    static const engine::Color8& PixelAt(float x, float y) {
        return engine::Device::Get().Window().Row(static_cast<int>(y))[static_cast<int>(x)];
    }
};

TEST_F(ReadablePagesTest, NoPortraitCoversWhatItSays) {
    for (const char* language : {LanguageList::English, LanguageList::Japanese}) {
        TextService::Select(language, {}, false);
        constexpr int Room = 172;
        std::string line = "H";
        while (Font().StringWidth(line + "H") <= Room) {
            line += "H";
        }
        const std::string four = line + "\n" + line + "\n" + line + "\n" + line;
        for (const CharacterRecord& speaker : World().records.characters) {
            Show(MakeConversation(Context(), {{speaker.id, {four}}}));
            Press(engine::KeyCode::Return);  // all of it
            PaintingRecord painting;
            Frames(1);
            std::erase_if(painting.parts, [&](const auto& part) { return part.text != line; });
            ASSERT_EQ(painting.parts.size(), 4U);
            const FloatRect first = painting.parts.front().area;
            const FloatRect last = painting.parts.back().area;
            int covered = 0;
            for (float y = 0; y < first.height; ++y) {
                for (float x = first.x; x < first.Right(); ++x) {
                    covered += PixelAt(x, first.y + y) == PixelAt(x, last.y + y) ? 0 : 1;
                }
            }
            EXPECT_EQ(covered, 0) << language << ", " << speaker.name;
        }
    }
}

TEST_F(ReadablePagesTest, NamesStandOnDarkGround) {
    const RecordTables& records = World().records;
    const std::pair<MenuPtr, std::string> pages[] = {
        {MakeNewGuest(Context(), 0), records.characters[0].name},
        {MakeNewThing(Context(), FurnitureType::Door, false), "Door"},
        {MakeNewIngredient(Context(), 0), records.growth[0].name},
        {MakeNewContainer(Context(), 1), records.containers[1].name}};
    for (const auto& [page, name] : pages) {
        Show(page);
        const PaintingRecord painting;
        Frames(1);
        const auto text = std::ranges::find(painting.parts, name, &PaintingRecord::Part::text);
        ASSERT_NE(text, painting.parts.end()) << name;
        constexpr float Beside = 6;  // behind the letters' edge
        const float middle = text->area.y + text->area.height / 2;
        for (const float x : {text->area.x - Beside, text->area.Right() + Beside}) {
            EXPECT_LT(PixelAt(x, middle).g, 128) << name;
        }
    }
}

TEST_F(ReadablePagesTest, HelpOfManyLinesStaysOnItsPage) {
    std::string pack = "#tag,de\n#scale,100\n#app,25\n";
    for (const auto& [id, term] : ReadShippedTerms()) {
        if (term.sources[0].starts_with("Make it the best shop in the harbour. After")) {
            pack += "t" + std::to_string(id) + ",Eins\\n2\\n3\\n4\\n5\\n6\\n7\\nAcht\n";
        }
    }
    TextService::Select("/deutsch.csv", Bytes(pack.begin(), pack.end()), false);
    Show(MakeHelp(Context()));
    const PaintingRecord painting;
    Frames(1);
    const auto areaOf = [&](const char* text) {
        return std::ranges::find(painting.parts, text, &PaintingRecord::Part::text)->area;
    };
    constexpr float PixelsPerUnit = 3, PageHeight = 112;
    EXPECT_LT(areaOf("Acht").Bottom() - areaOf("Eins").y, PixelsPerUnit * PageHeight);
}

TEST_F(ReadablePagesTest, APageBeginsWithAWholeLineWhateverSizeTheLettersHave) {
    const std::string pack = "#tag,de\n#scale,70\n#app,25\n";
    TextService::Select("/deutsch.csv", Bytes(pack.begin(), pack.end()), false);
    Show(MakePagedText(Context(), "A\nB\nC\nD\nE\nF\nG\nH\nI\nJ\nK\nL"));
    Press(engine::KeyCode::RightArrow);
    const PaintingRecord painting;
    Frames(1);
    const auto first = std::ranges::find(painting.parts, "G", &PaintingRecord::Part::text);
    ASSERT_NE(first, painting.parts.end());
    EXPECT_GE(first->area.y, first->clip.y);
    const auto last = std::ranges::find(painting.parts, "L", &PaintingRecord::Part::text);
    ASSERT_NE(last, painting.parts.end());
    EXPECT_LE(last->area.Bottom(), last->clip.Bottom());
}

// Half of the arms between the cards would be neither seen nor hidden.
TEST_F(ReadablePagesTest, CardsOfTheReviewHangOnABareWall) {
    Show(MakeReview(Context()));
    Press(engine::KeyCode::Return);
    constexpr int PixelsPerUnit = 3, WindowTop = 20, BetweenCards = 45;
    const WindowBody body = WindowShape{223, 206, 8, 8, 8}.Body();
    const auto wallAt = [&](int x) {
        return PixelAt(PixelsPerUnit * (body.left + x),
                       PixelsPerUnit * (WindowTop + body.top + BetweenCards));
    };
    constexpr int Middle = 104, Planks = 20;
    EXPECT_EQ(wallAt(Middle), wallAt(Middle + 2 * Planks));
}

}  // namespace
}  // namespace heron
