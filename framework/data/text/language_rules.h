#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace heron {

// In what order a language is offered, and what the player may do while it is shown.
struct LanguageRule {
    enum Flag {
        MaySelect = 1,   // choose another language
        MayInstall = 2,  // install language packs
        Hidden = 4,      // not in the list itself
    };
    int priority = 0;  // the highest comes first
    int flags = 0;

    bool Has(Flag flag) const { return (flags & flag) != 0; }
};

// The rules for languages. They follow from the settings and the system's language, unless the
// archive of language packs holds a file of this form:
//
//     [general]
//     value=3
//     [language auto]
//     flags=select|second
//     [packs]
//     name=de
//     priority=2
//     name=!fr       hides French
//     flags=hidden
//
// `general` has a number for whoever ships the packs, `language` is for what no rule in `packs`
// says. A section with a name holds only for that value of FrameworkConfig::languageSetting: en,
// auto or ja. Of two without one the first counts. `second` is MayInstall. A remark is a line that
// begins with a semicolon.
class LanguageRules {
  public:
    // Without an archive of language packs (an empty one will do) nothing can be chosen. `language`
    // is 0 for a Japanese system.
    LanguageRules(bool gameHasArchive, int language);

    void Read(std::string_view file);  // DataFormatException names the line that makes no sense

    LanguageRule For(std::string_view tag) const;
    int GetGeneralValue() const { return generalValue; }  // -1 when none is given

  private:
    struct Given {
        std::string name;
        std::optional<int> priority;
        std::optional<int> flags;
    };
    void ReadLine(std::string_view section, std::string_view line);
    LanguageRule DefaultFor(std::string_view language) const;

    bool hasArchive;
    std::string_view firstLanguage;
    std::vector<Given> rules;
    std::optional<int> defaultFlags;
    int generalValue = -1;
};

}  // namespace heron
