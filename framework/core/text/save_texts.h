#pragma once

#include <string>
#include <string_view>

namespace heron {

// Replaces texts inside stored data, while FrameworkConfig::saveTextTable is set. The shipped table
// `save-texts.tsv` has a line for each: the stored text, a tab, what is read instead. To make such
// a table, play with desktopMode on: every text that is written is added to the file of that name
// in the folder `export`, ready to be edited.
//
// Only short texts with letters take part, and no markup or web addresses. Whoever reads or writes
// stored texts calls both operations, from any thread; while the setting is off they do nothing.
class SaveTexts {
  public:
    static std::string TranslateOnRead(std::string text);
    static void CollectOnWrite(std::string_view text);

    // Reads the table anew when it is needed next.
    static void Reset();
};

}  // namespace heron
