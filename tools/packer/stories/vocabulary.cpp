/*
 * Turns the phrases of writers into the lists of numbers that scripts consist of. Conditions and
 * commands each have a list of phrases with the step that each one means. Read tries such a list
 * from the top: Align lines the words up, and Match reads what stands at the open places and puts
 * it into the step. The first phrase that fits decides; if none does, Read throws. AddFixedNames
 * has to run before texts with months, seasons, parts or marks are read, since those are looked up
 * in `names`.
 */
#include "tools/packer/stories/vocabulary.h"

#include <algorithm>
#include <charconv>
#include <limits>
#include <optional>
#include <stdexcept>

#include "framework/core/text/text_util.h"
#include "game/data/accounts.h"
#include "game/data/game_event.h"
#include "game/data/script_forms.h"
#include "game/data/state_words.h"

namespace heron {

namespace {

using Numbers = std::vector<int32_t>;

// The conditions `quiet` and `mark quiet` mean the same, since AddFixedNames gives that mark this
// number. The command `quiet` does not use it: it posts an event.
constexpr int32_t QuietMark = 0x80;

// Stand in a step for what was written at the first and second open place of its phrase.
enum Place : int32_t { First = std::numeric_limits<int32_t>::max() - 1, Second };

// A phrase as writers say it, and the step that it means. Open places in it are
//     5          a number; `$0` is the first one that the game hands over
//     5+         numbers: 5 is exactly 5, 5+ five or more, 5-8 from five to eight
//     5:00+      hours of the day: from then on, or 5:00-8:00
//     <person>   a name of that kind; only a name has several words
//     <month>+   names: June, June+ or June-August
//     <mark>s    one name, or several with `and`
struct Phrase {
    std::string form;
    // First and Second give way to all the numbers read at their place, so a finished step can be
    // longer than this one. Other numbers are copied as they are.
    Numbers step;
};

// The count of numbers tells ranges apart: `year 5+` becomes {Year, 5}, `year 5` becomes {Year, 5,
// 5} and `year 5-8` becomes {Year, 5, 8}.
const std::vector<Phrase>& Conditions() {
    using enum Condition::Kind;
    static const std::vector<Phrase> phrases = {
        {"never", {Never}},
        {"year 5+", {Year, First}},
        {"<month>+", {Month, First}},
        {"<season>+", {Season, First}},
        {"week 3+", {Week, First}},
        {"5:00+", {Hour, First}},
        {"minute 30+", {Minute, First}},
        {"quiet", {HasFeature, QuietMark}},
        {"mark <mark>", {HasFeature, First}},
        {"open <part>", {HasFeature, First}},
        {"first in the review", {HasFeature, WasFirst}},
        {"second shop", {HasFeature, HadShop}},
        {"money 5,000+", {Money, First}},
        {"guest <person>", {PersonIsHere, First}},
        {"visits of <person> 5+", {Visits, First, Second}},
        {"visits 100+", {AllVisits, First}},
        {"can build <thing>", {Furniture, First}},
        {"built <thing> 1+", {Furniture, First, Second}},
        {"land 1+", {Plots, First}},
        {"quality 5+", {BestQuality, First}},
        {"rating 60+", {ShopRating, First}},
        {"shop level 1+", {ShopLevel, First}},
        {"staff level 4+", {StaffLevel, First}},
        {"dishes 8+", {DishCount, First}},
        {"won <contest>", {ContestIsWon, First}},
        {"after <campaign>", {CampaignRests, First}},
        {"runs of <campaign> 1+", {CampaignRuns, First, Second}},
        {"campaigns 1+", {AllCampaignRuns, First}},
    };
    return phrases;
}

// A step has its own order: `applicants 3 of grade 1` becomes {ShowApplicants, 1, 3}. `tell
// <scene>` has no code in front, so the numbers stored under the scene's name are the whole
// command.
const std::vector<Phrase>& Commands() {
    using enum Command::Code;
    constexpr int32_t Food = 0, Extras = 1;
    static const std::vector<Phrase> phrases = {
        {"tell <scene>", {First}},
        {"quiet", {PostEvent, StoryEvent::QuietWhile}},
        {"wait 800", {Wait, First}},
        {"money 5,000", {BookMoney, First, static_cast<int32_t>(Account::Other)}},
        {"money 5,000 account 2", {BookMoney, First, Second}},
        {"points 20", {GivePoints, First}},
        {"mark <mark>s", {SetFeatures, First}},
        {"unmark <mark>s", {ClearFeatures, First}},
        {"open <part>s", {SetFeatures, First}},
        {"close <part>s", {ClearFeatures, First}},
        {"guest <person>", {WelcomePerson, First}},
        {"item <item>", {GiveItem, First, 0}},
        {"item <item> 2", {GiveItem, First, Second}},
        {"sell <item>", {BringToMarket, First, 0}},
        {"sell <item> 2", {BringToMarket, First, Second}},
        {"deliveries 1", {WidenRestock, First}},
        {"can build <thing>", {GiveFurniture, First, 0}},
        {"can build <thing> 2", {GiveFurniture, First, Second}},
        {"land 1", {GiveLand, First}},
        {"ingredient <ingredient>", {GiveIngredient, First}},
        {"dish <dish>", {GiveDish, First}},
        {"house dishes 1", {AddHousePlaces, First}},
        {"serve on <container>", {GiveContainer, First}},
        {"room for food on <container>", {AddPlace, First, Food}},
        {"room for extras on <container>", {AddPlace, First, Extras}},
        {"campaign <campaign>", {OfferCampaign, First}},
        {"crowd 1", {AddCrowd, First}},
        {"applicants 3 of grade 1", {ShowApplicants, Second, First}},
        {"staff room 1", {RaiseStaffLimit, First}},
        {"staff level 1", {RaiseLevelCap, First}},
        {"back from course", {BringBackLent}},
        {"Toto cooks 8", {TeachPartTimer, First}},
    };
    return phrases;
}

// ---- What is written at the open places ----

// 12,000 is 12000.
std::optional<int32_t> ToNumber(std::string_view text) {
    // from_chars would stop at a comma, so they go first. What is left must be a number to its end
    // and fit 32 bits: empty text, `12x` and 3,000,000,000 give nothing.
    const std::string digits = TextUtil::Replace(text, ",", "");
    int32_t number = 0;
    const char* const end = digits.data() + digits.size();
    const auto [stop, error] = std::from_chars(digits.data(), end, number);
    return error == std::errc() && stop == end ? std::optional(number) : std::nullopt;
}

std::optional<Numbers> ReadNumber(std::string_view text) {
    // `$0` to `$9` become the ten lowest values of int32_t, so `wait $0` is {Wait, -2147483648}.
    // Ranges do not take them, because they are read by ToNumber alone.
    if (text.size() == 2 && text[0] == '$' && text[1] >= '0' && text[1] <= '9') {
        return Numbers{std::numeric_limits<int32_t>::min() + (text[1] - '0')};
    }
    const std::optional<int32_t> number = ToNumber(text);
    return number ? std::optional(Numbers{*number}) : std::nullopt;
}

// `5`, `5+` or `5-8`: the lowest and the highest. `first` and `last` read one of them.
template <class ReadFirst, class ReadLast>
std::optional<Numbers> ReadBounds(std::string_view text, ReadFirst first, ReadLast last) {
    if (text.ends_with('+')) {
        const std::optional<int32_t> lowest = first(text.substr(0, text.size() - 1));
        return lowest ? std::optional(Numbers{*lowest}) : std::nullopt;
    }
    // The search skips the first character, so a minus there does not divide: `-3-4` runs from -3
    // to 4. Without a dash the whole text is both ends, and `5` becomes {5, 5}.
    const size_t dash = text.find('-', 1);
    const std::optional<int32_t> lowest = first(text.substr(0, dash));
    const std::optional<int32_t> highest = last(dash == text.npos ? text : text.substr(dash + 1));
    if (!lowest || !highest) {
        return std::nullopt;
    }
    // Ends that cannot be read answer nothing, and other phrases get their turn. `8-5` can be read
    // but runs backwards, so it throws and Read can give that as the reason.
    if (*lowest > *highest) {
        throw std::invalid_argument("'" + std::string(text) + "' ends before it begins");
    }
    return Numbers{*lowest, *highest};
}

// The hour that begins at five is the sixth.
std::optional<Numbers> ReadHours(std::string_view text) {
    const auto hour = [](std::string_view time) {
        return time.ends_with(":00") ? ToNumber(time.substr(0, time.size() - 3)) : std::nullopt;
    };
    // Only the lower end counts one up, because a span until 8:00 ends with the hour that begins
    // at seven: `5:00-8:00` becomes {6, 8}.
    const auto next = [&](std::string_view time) {
        const std::optional<int32_t> begins = hour(time);
        return begins ? std::optional(*begins + 1) : std::nullopt;
    };
    // A lone `5:00` is refused before ReadBounds, which would take it for the span from 6 to 5 and
    // say that it ends before it begins.
    const bool isSpan = text.ends_with('+') || text.find('-') != text.npos;
    return isSpan ? ReadBounds(text, next, hour) : std::nullopt;
}

std::optional<Numbers> ReadNames(std::string_view place, const std::string& text,
                                 const Names& names) {
    const size_t end = place.find('>');
    const std::string_view kind = place.substr(1, end - 1);
    const std::string_view form = place.substr(end + 1);
    if (form == "+") {
        // An unknown name gives nothing here and does not throw. `<month>+` is one open place that
        // takes in all words, so `guest Anna` lines up with it too, and an error about months
        // would hide the real reason.
        const auto find = [&](std::string_view name) {
            return names.Has(kind, name) ? std::optional(names.Find(kind, name).at(0))
                                         : std::nullopt;
        };
        return ReadBounds(text, find, find);
    }
    if (form == "s") {
        // Joins the bits of all names: `stove and fun` is 0x400 | 0x800, which is 0xC00. This
        // needs names that have bits of their own.
        int32_t all = 0;
        for (const std::string& name : TextUtil::SplitPlain(text, " and ")) {
            all |= names.Find(kind, name).at(0);
        }
        return Numbers{all};
    }
    return names.Find(kind, text);
}

// ---- Phrases ----

bool IsName(std::string_view word) {
    return word.starts_with('<');
}
bool IsNumber(std::string_view word) {
    return word[0] >= '0' && word[0] <= '9';
}

// What a text says at the open places of a phrase, word by word; nothing when it has other words.
std::optional<std::vector<std::pair<std::string, std::string>>> Align(const std::string& form,
                                                                      const std::string& text) {
    const std::vector<std::string> words = TextUtil::SplitPlain(form, " ");
    const std::vector<std::string> given = TextUtil::SplitPlain(text, " ");
    if (given.size() < words.size()) {
        return std::nullopt;
    }
    // All words that the text has beyond the form go to its first name: `visits of Old Tom 5+` has
    // five against four, so the person is `Old Tom`. In a form without names they stay over, and
    // it does not fit.
    size_t more = given.size() - words.size();  // words of the name
    std::vector<std::pair<std::string, std::string>> places;
    size_t next = 0;
    for (const std::string& word : words) {
        std::string said = given[next++];
        if (IsName(word)) {
            for (; more > 0; more--) {
                said += " " + given[next++];
            }
        }
        if (IsName(word) || IsNumber(word)) {
            places.emplace_back(word, said);
        } else if (word != said) {
            return std::nullopt;
        }
    }
    return more == 0 ? std::optional(places) : std::nullopt;
}

// The step that a text means if it has the form of this phrase. Throws for names that nobody has.
std::optional<Numbers> Match(const Phrase& phrase, const std::string& text, const Names& names) {
    const auto places = Align(phrase.form, text);
    if (!places) {
        return std::nullopt;
    }
    std::vector<Numbers> values(places->size());
    // Names come second because an unknown one throws. `item red lamp` lines up with `item <item>
    // 2`, but `lamp` is no number, so nobody looks for an item `red`.
    for (const bool isName : {false, true}) {  // a wrong number says that it is another phrase
        for (size_t i = 0; i < places->size(); i++) {
            const auto& [place, said] = (*places)[i];
            if (IsName(place) != isName) {
                continue;
            }
            std::optional<Numbers> value;
            if (isName) {
                value = ReadNames(place, said, names);
            } else if (place.ends_with(":00+")) {
                // Has to be asked before the other ranges, since `5:00+` ends with a plus too.
                value = ReadHours(said);
            } else if (place.ends_with('+')) {
                value = ReadBounds(said, ToNumber, ToNumber);
            } else {
                value = ReadNumber(said);
            }
            if (!value) {
                return std::nullopt;
            }
            values[i] = *value;
        }
    }
    Numbers step;
    for (const int32_t number : phrase.step) {
        if (number == First || number == Second) {
            // The difference is 0 or 1, the position among the open places. With 3 as the person's
            // number, `visits of <person> 5-8` gives {Visits, 3, 5, 8}.
            const Numbers& said = values.at(static_cast<size_t>(number - First));
            step.insert(step.end(), said.begin(), said.end());
        } else {
            step.push_back(number);
        }
    }
    return step;
}

std::string FirstWord(const std::string& text) {
    return text.substr(0, text.find_first_of(" +-"));
}

// The phrases that begin with the word that looks most like the first one of a text.
std::string Suggest(const std::vector<Phrase>& phrases, const std::string& text,
                    const Names& names) {
    std::vector<std::pair<std::string, std::string>> beginnings;  // first word, whole phrase
    for (const Phrase& phrase : phrases) {
        // A phrase that is only a range of names has no first word to compare, so the names
        // themselves stand in for it. Cutting `<` and `>+` from `<month>+` leaves the kind,
        // `month`.
        if (phrase.form.ends_with(">+")) {
            const std::string kind = phrase.form.substr(1, phrase.form.size() - 3);
            for (const std::string& name : names.All(kind)) {
                beginnings.emplace_back(name, name);
            }
        } else {
            beginnings.emplace_back(FirstWord(phrase.form), phrase.form);
        }
    }
    std::vector<std::string> words;
    for (const auto& [word, form] : beginnings) {
        words.push_back(word);
    }
    const std::string nearest = Names::Nearest(FirstWord(text), words);
    std::string found;
    // Phrases can share a first word: for `visits` the answer is `; is it 'visits of <person> 5+'
    // or 'visits 100+'?`.
    for (const auto& [word, form] : beginnings) {
        if (word == nearest) {
            found += (found.empty() ? "; is it '" : " or '") + form + "'";
        }
    }
    return found + (found.empty() ? "" : "?");
}

Numbers Read(const std::vector<Phrase>& phrases, const std::string& text, const Names& names,
             const std::string& what) {
    std::string reason;  // why the first phrase of this form does not fit
    for (const Phrase& phrase : phrases) {
        // An error does not end the search. `item lamp 2` is first taken for an item called `lamp
        // 2`; if there is none, that error is kept, and the later form with a number can still
        // fit.
        try {
            if (const std::optional<Numbers> step = Match(phrase, text, names)) {
                return *step;
            }
        } catch (const std::invalid_argument& error) {
            reason = reason.empty() ? error.what() : reason;
        }
    }
    throw std::invalid_argument(reason.empty() ? "nobody knows the " + what + " '" + text + "'" +
                                                     Suggest(phrases, text, names)
                                               : reason);
}

}  // namespace

// Each condition in the answer starts with 1 if `not` turns it and with 0 if not, then come its
// kind and numbers: `not year 5+` is {{1, Year, 5}}.
Script ReadCondition(const std::string& phrase, const Names& names) {
    constexpr std::string_view Not = "not ";
    const bool isTurned = phrase.starts_with(Not);
    const std::string text = isTurned ? phrase.substr(Not.size()) : phrase;
    const size_t either = text.find(" or ");
    if (either == std::string::npos) {
        Numbers condition = Read(Conditions(), text, names, "condition");
        condition.insert(condition.begin(), isTurned ? 1 : 0);
        return {condition};
    }
    // `February or August` are the months from one to the other, without those between them.
    const int32_t first = names.Find("month", text.substr(0, either)).at(0);
    const int32_t last = names.Find("month", text.substr(either + 4)).at(0);
    // Only months can be joined by `or`, and the earlier one has to come first, since the span
    // runs from the lower number to the higher.
    if (isTurned || first >= last) {
        throw std::invalid_argument("'" + phrase + "' is too much for one phrase");
    }
    // `February or August` becomes {0, Month, 2, 8} and {1, Month, 3, 7}: February to August, but
    // not March to July.
    return {{0, Condition::Month, first, last}, {1, Condition::Month, first + 1, last - 1}};
}

std::vector<int32_t> ReadCommand(const std::string& phrase, const Names& names) {
    return Read(Commands(), phrase, names, "command");
}

void AddFixedNames(Names& names) {
    // Numbers the names of a kind one after the other, so their order in the lists below counts:
    // months start at 1 and June is 6, seasons start at 0 and autumn is 2.
    const auto add = [&](const char* kind, int32_t first, std::initializer_list<const char*> all) {
        for (const char* name : all) {
            names.Add(kind, name, {first++});
        }
    };
    add("month", 1,
        {"January", "February", "March", "April", "May", "June", "July", "August", "September",
         "October", "November", "December"});
    add("season", 0, {"spring", "summer", "autumn", "winter"});
    add("picture", 0, {"harbour", "sign", "door"});
    add("picture", 5, {"egg", "wedding", "whale", "homecoming"});

    // Parts and marks go into the same steps: `open` and `mark` both become SetFeatures and differ
    // only in the kind of name they take.
    names.Add("part", "market", {MarketFeature});
    names.Add("part", "points", {PointsFeature});
    names.Add("part", "messages", {MessagesFeature});
    names.Add("part", "campaigns", {CampaignsFeature});
    names.Add("part", "moving", {ChangeThingsFeature});

    // Saved games hold them, so new ones go to the end; there is room for one more.
    names.Add("mark", "quiet", {QuietMark});
    // Doubling gives each mark one bit, from 0x400 for `stove` to 0x20000000 for `answer`, so that
    // ReadNames can join several in one number.
    int32_t mark = 0x400;
    for (const char* name :
         {"stove", "fun", "pair", "case", "nest", "egg", "chick", "key", "home", "lamp", "light",
          "ring", "wed", "words", "storm", "whale", "dance", "boat", "map", "answer"}) {
        names.Add("mark", name, {mark});
        mark *= 2;
    }
    AddGameCalls(names);
}

}  // namespace heron
