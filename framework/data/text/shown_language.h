#pragma once

#include <functional>
#include <optional>
#include <string>
#include <utility>
#include <vector>

#include "framework/core/bytes/bytes.h"
#include "framework/data/text/language_pack.h"
#include "framework/data/text/table_texts.h"
#include "framework/data/text/translations.h"

namespace heron {

// Everything that a language needs to be shown. It is made whole and never changes afterwards, so
// that any thread can use it while the player chooses another.
struct ShownLanguage {
    static constexpr const char* InstalledPack = "installed-pack.csv";

    int index = 1;                     // 0 Japanese, 1 all others
    std::string id;                    // see LanguageList
    std::string title;                 // the language's own name
    std::string tag;                   // see language_names.h
    std::vector<std::string> folders;  // of files made for it, the best first
    Translations texts;

    // Of a language pack only
    LanguagePack pack;
    std::optional<TableTexts> tables;
    std::vector<std::pair<std::string, std::string>> samples;  // longer texts, English and its own

    // Percent of their usual size in which letters are drawn, so that a wordy language finds room.
    // `measure` tells how long a text is when it is drawn in this language.
    int LetterScale(const std::function<float(std::string_view)>& measure) const;

    // One of the game's own languages, with the texts of its folder.
    static ShownLanguage LoadOwn(int index);

    // A language pack from the game's archive.
    static ShownLanguage LoadShipped(const std::string& id);

    // A language pack from a player. `address` is where it came from.
    static ShownLanguage LoadInstalled(const std::string& address, ByteView file);
};

// The texts that translators can replace, as the game comes with them.
Terms ReadShippedTerms();

}  // namespace heron
