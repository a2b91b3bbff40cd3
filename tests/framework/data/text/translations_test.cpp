/*
 * Checks how a text finds its translation when it differs from the key in numbers, spaces, line
 * breaks or tags, and that it comes back unchanged when nothing fits. Sample fills the table that
 * the lookup tests read. The test of StemSplit needs no table and looks at the cutting alone.
 */
#include "framework/data/text/translations.h"

#include <gtest/gtest.h>

namespace heron {
namespace {

Translations Sample() {
    Translations texts;
    texts.Add("Level", "レベル");
    // The first translation added for a key stays, which the case "Level" below relies on.
    texts.Add("Level", "never taken");
    texts.Add("Good day, {0}!", "こんにちは、{0}さん！");
    texts.Add("One\\nTwo", "一\\n二");
    texts.Add("Two", "二つ");
    texts.Add("<co=0,0,0>Dark <co=FF0000>red", "<co=0,0,0>こい<sz=9>赤");
    return texts;
}

TEST(Translations, FindsWhatIsWrittenAlmostLikeTheKey) {
    const Translations texts = Sample();
    const struct {
        const char* text;
        const char* shown;
    } cases[] = {
        {"Level", "レベル"},
        {"level", "level"},
        {"Level 12 (3)", "レベル 12 (3)"},
        {"12", "12"},
        {"Level x", "Level x"},
        {"<co=255,0,0><sz=9>Level 7</sz>:</co>", "<co=255,0,0><sz=9>レベル 7</sz>:</co>"},
        {"a<b", "a<b"},
        {"Good day, {0}!", "こんにちは、{0}さん！"},
        {"Good\u3000day,\u00A0{0}!", "こんにちは、{0}さん！"},
        {"One\nTwo", "一\n二"},
        // Tags that are written in another way, and the open one of the translation
        {"Dark <co=255,0,0>red</co>", "こい<sz=9>赤</sz>"},
        {"<ed=1>Dark <co=ff0000>red!", "<ed=1>こい<sz=9>赤</sz>!"},
        {"", ""},
    };
    for (const auto& [text, shown] : cases) {
        EXPECT_EQ(texts.Translate(text, false), shown) << text;
    }
}

TEST(StemSplit, CutsBeforeNumbersAndSigns) {
    // Numbers and signs are cut from the end only: "12%" leaves an empty stem, while "1 Tea" stays
    // whole.
    for (const auto& [text, stem] :
         {std::pair{"Level 12: ", "Level"}, {"Tea", "Tea"}, {"12%", ""}, {"1 Tea", "1 Tea"}}) {
        const StemSplit split("term", text);
        EXPECT_EQ(split.stem, stem);
        EXPECT_EQ(split.ToString(), text);
    }
}

TEST(Translations, LineByLine) {
    const Translations texts = Sample();
    EXPECT_EQ(texts.Translate("Two\n\nLevel 3\nnews", true), "二つ\n\nレベル 3\nnews");
    // Without the flag the whole text is one key, so neither line is translated.
    EXPECT_EQ(texts.Translate("Two\nLevel 3", false), "Two\nLevel 3");
    EXPECT_EQ(Translations().Translate("Two\nLevel 3", true), "Two\nLevel 3");
}

}  // namespace
}  // namespace heron
