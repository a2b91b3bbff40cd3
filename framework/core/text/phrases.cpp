#include "framework/core/text/phrases.h"

#include <algorithm>
#include <functional>
#include <string>
#include <tuple>

#include "framework/core/text/phrase_weights.h"

namespace heron {

namespace {

constexpr std::u32string_view Openings = U"（「『【〈《";
constexpr std::u32string_view Closings = U"）」』】〉》";
constexpr std::u32string_view Pauses = U" \n\u3000、。，．・：；？！…→";

// A word that is too long for a line may be torn between any two East Asian letters, but none of
// these begins a line.
constexpr std::u32string_view Followers = U"ーぁぃぅぇぉっゃゅょァィゥェォッャュョ";
constexpr char32_t FirstEastAsian = 0x2E80;

// Words that the weights alone would tear apart.
constexpr std::u32string_view WholeWords[] = {
    U"男の子",   U"女の子",     U"立て札",   U"絵の具",     U"すきとおっ", U"にこにこ",
    U"上がっ",   U"まがっ",     U"まにあわ", U"二人がかり", U"うな丼",     U"夕ごはん",
    U"か月",     U"葉っぱ巻き", U"つれて",   U"はって",     U"みかえ",     U"泡だて器",
    U"朝ごはん", U"昼ごはん",   U"晩ごはん", U"そうじ屋",   U"遊び道具",
};

bool IsIn(std::u32string_view letters, char32_t letter) {
    return letters.find(letter) != std::u32string_view::npos;
}

// Only hiragana say by themselves where a word ends. Of all others the kind does.
char32_t KindOf(char32_t letter) {
    const auto isBetween = [=](char32_t first, char32_t last) {
        return letter >= first && letter <= last;
    };
    return isBetween(U'ァ', U'ヾ')                          ? U'カ'
           : isBetween(0x4E00, 0x9FFF) || letter == U'々'   ? U'漢'
           : isBetween(U'0', U'9')                          ? U'0'
           : isBetween(U'a', U'z') || isBetween(U'A', U'Z') ? U'A'
                                                            : letter;
}

int WeightOf(int place, std::u32string_view letters) {
    const auto found = std::ranges::lower_bound(
        PhraseWeights, std::tuple(place, letters), {},
        [](const PhraseWeight& weight) { return std::tuple(weight.place, weight.letters); });
    const bool isKnown =
        found != std::end(PhraseWeights) && found->place == place && found->letters == letters;
    return isKnown ? found->weight : 0;
}

bool IsInsideWord(std::u32string_view text, size_t index) {
    return std::ranges::any_of(WholeWords, [&](std::u32string_view word) {
        const size_t start = index - std::min(index, word.size() - 1);
        const size_t found = text.substr(start, index - start + word.size() - 1).find(word);
        return found != std::u32string_view::npos;
    });
}

// --- Lines ---

using Rule = std::function<bool(size_t index)>;  // whether a line may begin there

// One Japanese letter and its full stop look lost on a last line: what stands before them joins
// them there, unless that would leave as little behind.
size_t WithCompany(std::u32string_view text, size_t start, size_t lineBreak, const Rule& mayBegin) {
    constexpr size_t Few = 2;
    const size_t end = std::min(text.find(U'\n', lineBreak), text.size());
    if (end - lineBreak > Few || text[lineBreak] < FirstEastAsian) {
        return lineBreak;
    }
    for (size_t i = lineBreak - 1; i - start > end - i; --i) {
        if (mayBegin(i)) {
            return i;
        }
    }
    return lineBreak;
}

// The last place up to `end` that suits a line, or that will do when a word is too long for it.
size_t FindBreak(std::u32string_view text, size_t start, size_t end) {
    const bool isJapanese = std::ranges::any_of(
        text, [](char32_t letter) { return letter >= U'ぁ' && letter <= U'ヺ'; });
    const Rule mayTear = [&](size_t i) {
        return text[i] >= FirstEastAsian && !IsIn(Openings, text[i - 1]) &&
               !IsIn(Closings, text[i]) && !IsIn(Pauses, text[i]) && !IsIn(Followers, text[i]);
    };
    const Rule beginsWord = [&](size_t i) {
        const char32_t last = text[i - 1];
        if (last == U' ' || last == U'-') {
            return true;
        }
        if (!isJapanese) {
            return mayTear(i);
        }
        const bool isEastAsian = last >= FirstEastAsian || text[i] >= FirstEastAsian;
        return isEastAsian && !IsIn(Followers, text[i]) && BeginsPhrase(text, i);
    };
    for (const Rule& mayBegin : {beginsWord, mayTear}) {
        for (size_t i = end; i > start; --i) {
            if (mayBegin(i)) {
                return WithCompany(text, start, i, mayBegin);
            }
        }
    }
    return end;
}

}  // namespace

size_t FindLineEnd(std::u32string_view text, std::span<const float> widths, size_t start,
                   float width) {
    float used = 0;
    for (size_t i = start; i < text.size(); ++i) {
        if (text[i] == U'\n') {
            return i;
        }
        used += widths[i];
        if (width > 0 && text[i] != U' ' && used > width + 0.01f && i > start) {
            return FindBreak(text, start, i);
        }
    }
    return text.size();
}

bool BeginsPhrase(std::u32string_view text, size_t index) {
    const char32_t last = text[index - 1];
    const char32_t next = text[index];
    if (IsIn(Openings, last) || IsIn(Closings, next) || IsIn(Pauses, next)) {
        return false;
    }
    if (IsIn(Pauses, last) || IsIn(Openings, next)) {
        return true;
    }
    constexpr int Reach = 3;  // letters on each side
    constexpr int Longest = 3;
    const size_t start = index - std::min<size_t>(index, Reach);
    std::u32string kinds;
    for (const char32_t letter : text.substr(start, index - start + Reach)) {
        kinds += KindOf(letter);
    }
    int sum = PhraseThreshold;
    for (size_t i = 0; i < kinds.size(); ++i) {
        const int place = static_cast<int>(start + i) - static_cast<int>(index);
        for (size_t length = 1; length <= std::min<size_t>(Longest, kinds.size() - i); ++length) {
            sum += WeightOf(place, std::u32string_view(kinds).substr(i, length));
        }
    }
    return sum > 0 && !IsInsideWord(text, index);
}

}  // namespace heron
