#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "framework/data/text/term_references.h"
#include "framework/data/text/terms.h"

namespace heron {

// A language that a player has made: a table with two columns, and more for remarks. People write
// it by hand or with a spreadsheet; ReadPackLines knows how.
//
//     #title,Deutsch
//     #tag,de
//     #app,25
//     t12,"Guten Tag, {0}"
//     t13,Lachs
//
// The lines with # come first. #scale gives the size of the letters in percent or `auto`; #author,
// #date and #version are for people. Then comes a line for each text, by the number of its term. An
// empty first column gives a further text of the same term. Other lines are left out, and what has
// no text stays English. How texts use others: see ResolveReferences.
struct LanguagePack {
    static constexpr int AutoScale = -1;

    std::string title;
    std::string tag;                    // see language_names.h
    std::string author, date, version;  // for people
    std::string app;                    // the number of its game
    int scale = AutoScale;
    TermTexts texts;

    // Reads the files in their order; later ones replace texts of earlier ones. DataFormatException
    // says in words for the player why it cannot be used.
    static LanguagePack Read(const std::vector<std::string>& files, const Terms& terms);

    // Only what the lines with # say; all of it is empty for what is no language pack.
    static LanguagePack ReadHeader(std::string_view file);
    bool IsForThisGame() const;

    // A pack that translators can go on with: each term with the text that it has here, else its
    // own, and the English text above it where that is another. The Japanese behind it tells what
    // a short word means. Versions count in hundredths.
    std::string Write(const Terms& terms, const TermTexts& japanese, int newVersion) const;
};

}  // namespace heron
