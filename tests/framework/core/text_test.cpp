#include <gtest/gtest.h>

#include <stdexcept>
#include <string>
#include <vector>

#include "framework/core/text/phrases.h"
#include "framework/core/text/shift_jis.h"
#include "framework/core/text/string_util.h"
#include "framework/core/text/text_util.h"
#include "framework/core/text/url_encoder.h"
#include "framework/core/text/utf8.h"

namespace heron {
namespace {

using Pieces = std::vector<std::string>;

TEST(Utf8, EachBadByteBecomesAReplacement) {
    const std::string valid = "a\u00E9\u5BFF\U0001F363\U0010FFFF";
    EXPECT_EQ(Utf8::Decode(AsBytes(valid)), valid);
    EXPECT_EQ(StringUtil::Length(valid), 5);

    const struct {
        std::string bytes, text;
    } broken[] = {
        {"\xFF", "\uFFFD"},
        {"a\xE5\xAF", "a\uFFFD\uFFFD"},          // cut
        {"\xE5z", "\uFFFDz"},                    // the next character is kept
        {"\xC0\x80", "\uFFFD\uFFFD"},            // two bytes for what needs one
        {"\xE0\x9F\xBF", "\uFFFD\uFFFD\uFFFD"},  // three for two
        {"\xF0\x8F\xBF\xBF", "\uFFFD\uFFFD\uFFFD\uFFFD"},
        {"\xED\xA0\x80", "\uFFFD\uFFFD\uFFFD"},            // half of a pair of UTF-16
        {"\xF4\x90\x80\x80", "\uFFFD\uFFFD\uFFFD\uFFFD"},  // beyond the last character
    };
    for (const auto& [bytes, text] : broken) {
        EXPECT_FALSE(Utf8::IsValid(AsBytes(bytes)));
        EXPECT_EQ(Utf8::Decode(AsBytes(bytes)), text);
    }
}

TEST(Phrases, BeginWhereReadersPause) {
    for (const std::u32string text :
         {U"グレタさんは|「そうだよ！」と。", U"港の|ラーメンを|3杯|食べました。",
          U"スープの|においから|7歩！", U"みんなに|席を|あげるね！", U"はい、|どうぞ。|ゆっくり！",
          U"メニュー→|企画→|スタッフ。", U"男の子と|女の子"}) {
        std::u32string plain = text;
        std::erase(plain, U'|');
        std::u32string cut;
        for (size_t i = 0; i < plain.size(); ++i) {
            if (i > 0 && BeginsPhrase(plain, i)) {
                cut += U'|';
            }
            cut += plain[i];
        }
        std::string shown;
        for (const char32_t letter : cut) {
            Utf8::Append(shown, letter);
        }
        EXPECT_TRUE(cut == text) << shown;
    }
}

TEST(ShiftJis, DecodesTheStandardCharacters) {
    const struct {
        std::string bytes, text;
    } cases[] = {
        {"\x82\xA0", "あ"},
        {"\x8E\xF5\x8E\x69 \\~\x7F", "寿司 \\~\x7F"},
        {"\x81\x60\x81\x5F\x81\x40", "\u301C\uFF3C\u3000"},
        {"\xB6\xDE\xA1\xDF", "ｶﾞ｡ﾟ"},
        {"\x88\x9F\x9F\xFC\xE0\x40\xEA\xA4", "亜滌漾熙"},  // both ends of the two halves
        {"\x80\xA0\xEB\xFF", "\uFFFD\uFFFD\uFFFD\uFFFD"},
        {"\x85\x40\x81\x7F\x81\x20\x84\xFC", "\uFFFD\uFFFD\uFFFD\uFFFD"},
        {"a\x82", "a"},  // the first half of a character at the end
    };
    for (const auto& [bytes, text] : cases) {
        EXPECT_EQ(ShiftJis::Decode(AsBytes(bytes)), text);
    }
}

TEST(TextUtil, FindsTheEncodingOfUnknownBytes) {
    EXPECT_EQ(TextUtil::DecodeText(AsBytes("plain")), "plain");
    EXPECT_EQ(TextUtil::DecodeText(AsBytes("寿司")), "寿司");
    EXPECT_EQ(TextUtil::DecodeText(AsBytes("\x8E\xF5\x8E\x69")), "寿司");
    EXPECT_EQ(TextUtil::DetectEncoding({}), "UTF-8");
    EXPECT_EQ(TextUtil::DetectEncoding(AsBytes("\x8E\xF5")), "Shift_JIS");
}

TEST(TextUtil, Splits) {
    EXPECT_EQ(TextUtil::SplitPlain("", ","), Pieces());
    EXPECT_EQ(TextUtil::SplitPlain(" a,,b, ", ","), (Pieces{" a", "", "b", " "}));
    EXPECT_EQ(TextUtil::SplitFields(" a,\t,b\x01, ", ","), (Pieces{"a", "", "b", ""}));
    EXPECT_EQ(TextUtil::SplitPlain("a<>b<c<>", "<>"), (Pieces{"a", "b<c", ""}));
    EXPECT_EQ(TextUtil::Split(" ,a, ", ",", {.trim = true, .dropEmpty = true}), Pieces{"a"});
    EXPECT_EQ(TextUtil::Split(R"(a\,b,c\\,d\n,\)", ",", {.escape = true}),
              (Pieces{"a,b", "c\\", "d\n", ""}));
    EXPECT_THROW(TextUtil::SplitPlain("a", ""), std::invalid_argument);

    EXPECT_EQ(TextUtil::SplitInts("1, 2,,-3", ","), (std::vector<int32_t>{1, 2, -3}));
    EXPECT_THROW(TextUtil::SplitInts("1,x", ","), std::invalid_argument);

    EXPECT_EQ(TextUtil::SplitLines("\uFEFFa\r\n\n b\n"), (Pieces{"a", "", " b"}));
    EXPECT_EQ(TextUtil::SplitLines("\n"), Pieces{""});
    EXPECT_EQ(TextUtil::SplitLines(""), Pieces());
}

TEST(TextUtil, ChangesTexts) {
    EXPECT_EQ(TextUtil::Unescape(R"(a\tb\nc\\d\qe\寿f\)"), "a\tb\nc\\def");
    EXPECT_EQ(TextUtil::Replace("aXXbX", "X", "--"), "a----b--");
    EXPECT_EQ(TextUtil::Replace("", "X", "-"), "");
    EXPECT_EQ(TextUtil::FormatArgs("{1}{0} {2} {} {x} {", {"{1}", "b"}), "b{1} {2} {} {x} {");
    EXPECT_EQ(TextUtil::FormatArgs("{10}", Pieces(11, "k")), "k");
    EXPECT_EQ(TextUtil::PadLeft("ab", 5), "   ab");
    EXPECT_EQ(TextUtil::PadLeft("寿司", 5), "寿司") << "the width counts bytes";
    EXPECT_EQ(TextUtil::PadLeft("7", 2, '0'), "07");
    EXPECT_EQ(TextUtil::PadRight("a", 5, U'寿'), "a寿寿");
    EXPECT_EQ(TextUtil::ToFullWidth("A1 ~é"), "Ａ１ ～é");
    EXPECT_EQ(TextUtil::JoinFlat(StringUtil::Table{{"1"}, {"2", "3"}, {std::nullopt}, {"4"}}, ","),
              "1,2,3,,4");
}

TEST(StringUtil, CountsCharacters) {
    const std::string text = "a寿🍣b";
    EXPECT_EQ(StringUtil::SubstringFrom(text, 2), "🍣b");
    EXPECT_EQ(StringUtil::SubstringFrom(text, 4), "");
    EXPECT_EQ(StringUtil::Substring(text, 1, 2), "寿🍣");
    EXPECT_THROW(StringUtil::SubstringFrom(text, 5), std::out_of_range);
    EXPECT_THROW(StringUtil::SubstringFrom(text, -1), std::out_of_range);
    EXPECT_THROW(StringUtil::Substring(text, 1, 4), std::out_of_range);
    EXPECT_THROW(StringUtil::Substring(text, 1, -1), std::out_of_range);

    EXPECT_EQ(StringUtil::DisplayWidth("ab"), 2);
    EXPECT_EQ(StringUtil::DisplayWidth("寿司ｶ\t🍣"), 4 + 1 + 2 + 4);
    EXPECT_EQ(StringUtil::ToLower("ABZÉ"), "abzÉ");
}

TEST(StringUtil, QuotedLists) {
    EXPECT_EQ(StringUtil::QuoteEscaped("a,b"), R"("a\,b")");
    EXPECT_EQ(StringUtil::QuoteEscaped(std::nullopt), "");
    EXPECT_EQ(StringUtil::UnquoteEscaped(""), std::nullopt);
    EXPECT_EQ(StringUtil::UnquoteEscaped("x"), "");
    EXPECT_EQ(StringUtil::UnquoteEscaped(R"("a\)"), "a");
    const std::string special = R"(\ " , & @ 寿)";
    EXPECT_EQ(StringUtil::UnquoteEscaped(StringUtil::QuoteEscaped(special)), special);

    using Views = std::vector<std::string_view>;
    EXPECT_EQ(StringUtil::SplitEscaped(R"(a\,b,c)", ','), (Views{R"(a\,b)", "c"}));
    EXPECT_EQ(StringUtil::SplitEscaped("a,", ','), (Views{"a", ""}));
    EXPECT_EQ(StringUtil::SplitEscaped("", ','), Views{""});
    EXPECT_EQ(StringUtil::SplitEscaped(R"(a,b\)", ','), (Views{"a", R"(b\)"}));

    const StringUtil::List list{"a,b", std::nullopt, "", special};
    EXPECT_EQ(StringUtil::SplitList(StringUtil::JoinList(list)), list);
    EXPECT_EQ(StringUtil::JoinTable({{"a", "b"}, {"c"}}), R"("a"&"b","c")");
    EXPECT_EQ(StringUtil::SplitTable(R"("a","b"&"c")"), (StringUtil::Table{{"a", "b"}, {"c"}}));
    EXPECT_EQ(StringUtil::JoinCube({{{"a", "b"}, {"c"}}, {{"d"}}}), R"("a"@"b"&"c","d")");
    EXPECT_EQ(StringUtil::SplitCube(R"("a","b"&"c"@"d")"),
              (StringUtil::Cube{{{"a", "b"}, {"c"}}, {{"d"}}}));
}

TEST(UrlEncoder, PercentCodes) {
    EXPECT_EQ(UrlEncoder::Encode("a b/é+"), "a%20b%2F%C3%A9%2B");
    EXPECT_EQ(UrlEncoder::Encode("Az09-_.~"), "Az09-_.~");
    EXPECT_EQ(UrlEncoder::Decode("a%20b%2f%C3%A9+"), "a b/é+");
    EXPECT_EQ(UrlEncoder::Decode("%FF"), "\uFFFD");
    for (const char* text : {"%", "%4", "a%4x", "%-1", "%%41"}) {
        EXPECT_THROW(UrlEncoder::Decode(text), std::invalid_argument) << text;
    }
}

}  // namespace
}  // namespace heron
