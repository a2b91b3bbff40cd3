#include "framework/core/text/phrases.h"

#include <algorithm>
#include <string>
#include <tuple>

#include "framework/core/text/phrase_weights.h"

namespace heron {

namespace {

constexpr std::u32string_view Openings = U"（「『【〈《";
constexpr std::u32string_view Closings = U"）」』】〉》";
constexpr std::u32string_view Pauses = U" \n\u3000、。，．・：；？！…→";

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

}  // namespace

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
