#pragma once

#include <string>
#include <vector>

#include "framework/core/text/culture.h"
#include "framework/data/text/language_rules.h"

namespace heron {

// A language that the player can choose.
struct LanguageChoice {
    std::string title;  // in that language
    std::string id;     // by which the choice is kept; see LanguageList
    std::string tag;
};

// The languages that come with the game: its own two, and the packs in the archive `packs.dat`,
// which has a file ending in .csv for each. A second file of a pack has a `+` in its name.
//
// The id of a pack is the names of its files with a comma between them. Every other id is the
// address from which the player has fetched a language pack.
class LanguageList {
  public:
    static constexpr const char* Archive = "packs.dat";
    static constexpr const char* Japanese = "builtin:0";
    static constexpr const char* English = "builtin:1";
    static bool IsAddress(const std::string& id);

    // The game's own languages alone. `language` is 0 for a Japanese system.
    explicit LanguageList(int language);
    static LanguageList ReadShipped(int language);

    const std::vector<LanguageChoice>& Shown() const { return shown; }
    bool IsHidden(const std::string& id) const;
    bool MaySelect() const;  // some language lets the player choose another
    LanguageRule RuleFor(const std::string& tag) const { return rules.For(tag); }

    // The id of the language that suits a player best, of the first where none does.
    std::string For(const Culture& culture) const;

  private:
    LanguageList(std::vector<LanguageChoice> choices, LanguageRules languageRules);

    LanguageRules rules;
    std::vector<LanguageChoice> shown;
    std::vector<LanguageChoice> hidden;
};

}  // namespace heron
