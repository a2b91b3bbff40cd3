/*
 * Builds a dish's name from the words of its ingredients and makes sure that the menu does not
 * have it yet. WordsOf collects the words by importance; ProposeDishName translates them and tries
 * the plain name, then the epithets, then numbers; Join puts the words that are left in the order
 * of their places. Importance decides what is dropped when a name is too wide, the place only
 * where a word stands.
 */
#include "game/simulation/dish_name.h"

#include <algorithm>
#include <array>

#include "framework/core/text/string_util.h"
#include "framework/core/text/text_util.h"
#include "framework/data/text/text_service.h"
#include "game/data/growth_record.h"
#include "game/data/small_records.h"

namespace heron {

namespace {

constexpr int Widest = 20;  // as StringUtil::DisplayWidth counts

// They tell dishes of the same ingredients apart.
constexpr std::array<const char*, 12> Epithets = {"Sunday", "Harbour", "Lucky", "Festive",
                                                  "Stormy", "Moonlit", "Happy", "Secret",
                                                  "Quiet",  "Grand",   "Merry", "Little"};

struct Word {
    int32_t place;  // in the name
    std::string text;
};

// The main ingredient's first. Each comes once.
std::vector<Word> WordsOf(const Dish& dish, const RecordTables& records) {
    const GrowthRecord& first = records.growth[dish.FirstIngredient()];
    std::vector<Word> words{{first.mainPlace, first.mainWord}};
    for (const IngredientId ingredient : dish.Ingredients()) {
        const GrowthRecord& addition = records.growth[ingredient];
        if (std::ranges::find(words, addition.sideWord, &Word::text) == words.end()) {
            words.push_back({addition.sidePlace, addition.sideWord});
        }
    }
    std::erase_if(words, [](const Word& word) { return word.text.empty(); });
    // The list must not stay empty, as the epithet is inserted behind its first word.
    if (words.empty()) {
        words = {{0, first.name}, {1, records.containers[dish.container].name}};
    }
    return words;
}

// Sorts a copy, since the caller still needs the order by importance to drop words from the end.
std::string Join(std::vector<Word> words, std::string_view space) {
    std::ranges::stable_sort(words, {}, &Word::place);
    std::vector<std::string> texts;
    std::ranges::transform(words, std::back_inserter(texts), &Word::text);
    return TextUtil::Join(texts, space);
}

}  // namespace

NameLanguage NameLanguage::Shown() {
    return {[](std::string_view word) { return TextService::Lookup(word); },
            !TextService::IsJapanese()};
}

std::string ProposeDishName(const Dish& dish, const RecordTables& records, const Dishes& menu,
                            const NameLanguage& language) {
    const std::string space = language.hasSpaces ? " " : "";
    std::vector<Word> words = WordsOf(dish, records);
    // Translated first, because width and comparison are about the words as they are shown.
    for (Word& word : words) {
        word.text = FillText(word.text, language.translate);
    }
    const std::vector<DishPtr> dishes = menu.All();
    // Attempt 0 is the plain name, 1 to 12 add an epithet, and 13 gives 13 - 12 + 1 = 2 as the
    // first number. Numbers do not run out, so a free name is found in the end.
    for (size_t attempt = 0;; attempt++) {
        std::vector<Word> chosen = words;
        std::string end;
        if (attempt > Epithets.size()) {
            end = space + std::to_string(attempt - Epithets.size() + 1);
        } else if (attempt > 0) {
            // Second in importance, so the other additions are dropped before it; its place of -1
            // puts it ahead of words placed from 0 on.
            chosen.insert(chosen.begin() + 1,
                          {-1, FillText(Epithets[attempt - 1], language.translate)});
        }
        // The number counts for the width but is not dropped. The first word stays even if it is
        // too wide alone.
        while (chosen.size() > 1 && StringUtil::DisplayWidth(Join(chosen, space) + end) > Widest) {
            chosen.pop_back();
        }
        const std::string name = Join(chosen, space) + end;
        const auto hasName = [&](const DishPtr& other) {
            return FillText(other->name, language.translate) == name;
        };
        if (std::ranges::none_of(dishes, hasName)) {
            return name + NameMark;
        }
    }
}

}  // namespace heron
