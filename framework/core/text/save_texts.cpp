/*
 * Swaps stored texts for the ones a table gives, and gathers new texts for such a table. Both
 * operations share one table behind a mutex: TranslateOnRead loads the shipped file when needed
 * and looks a text up, CollectOnWrite enters an unknown text as its own replacement and writes the
 * file out again. Texts are looked up by a key without name marks, real line feeds or tabs, the
 * same form that stands in the file. Reset empties the table, and the next read loads it again.
 */
#include "framework/core/text/save_texts.h"

#include <algorithm>
#include <filesystem>
#include <map>
#include <mutex>
#include <optional>
#include <set>

#include "framework/core/bytes/stream_exception.h"
#include "framework/core/bytes/whole_file.h"
#include "framework/core/program/debug_log.h"
#include "framework/core/program/folders.h"
#include "framework/core/program/framework_config.h"
#include "framework/core/text/string_util.h"
#include "framework/core/text/text_marks.h"
#include "framework/core/text/text_util.h"

namespace heron {

namespace {

constexpr const char* FileName = "save-texts.tsv";
constexpr int LengthLimit = 128;

struct Table {
    std::mutex lock;
    bool isLoaded = false;
    std::map<std::string, std::string> replacements;  // by key
    std::set<std::string> results;                    // all replacements
};

Table& GetTable() {
    static Table table;
    return table;
}

bool TakesPart(std::string_view text) {
    // The bytes of a character outside ASCII are negative as signed char, so each such character
    // counts as a letter: "12:30" stays out, "12時" takes part.
    const bool hasLetter = std::any_of(text.begin(), text.end(), [](char c) {
        return (c >= 'a' && c <= 'z') || (c >= 'A' && c <= 'Z') || static_cast<signed char>(c) < 0;
    });
    return hasLetter && StringUtil::Length(text) < LengthLimit && !text.starts_with('<') &&
           !text.starts_with("http:") && !text.starts_with("https:");
}

// The text on one line and without the mark that keeps typed names from being translated.
std::string MakeKey(std::string_view text) {
    const std::string key = WithoutMark(TextUtil::Replace(text, "\r\n", "\n"));
    // Line feeds and tabs would break up the lines of the table, so they become a backslash and a
    // letter. CRLF was turned into LF before, so a text has the same key with either line end.
    return TextUtil::Replace(TextUtil::Replace(key, "\n", "\\n"), "\t", "\\t");
}

std::string FromTable(std::string_view text) {
    return TextUtil::Replace(TextUtil::Replace(text, "\\n", "\n"), "\\t", "\t");
}

void Add(Table& table, const std::string& key, const std::string& replacement) {
    // Of several lines with the same key the last one counts.
    table.replacements.insert_or_assign(key, replacement);
    table.results.insert(replacement);
}

void Load(Table& table) {
    // Set before reading, so a missing or unreadable file is tried once and not again for every
    // text.
    table.isLoaded = true;
    const std::string& shipped = Folders::Current().shipped;
    if (shipped.empty()) {
        return;
    }
    std::optional<Bytes> bytes;
    try {
        bytes = WholeFile::Read(std::filesystem::path(shipped) / FileName);
    } catch (const StreamException& error) {  // the data can be read without it
        DebugLog::Log(error);
    }
    for (const std::string& line : TextUtil::SplitLines(AsText(bytes.value_or(Bytes())))) {
        const std::vector<std::string> fields = TextUtil::SplitPlain(line, "\t");
        if (fields.size() >= 2) {
            Add(table, fields[0], fields[1]);
        }
    }
}

void Save(const Table& table) {
    std::string text;
    for (const auto& [key, replacement] : table.replacements) {
        text += key + "\t" + replacement + "\n";
    }
    const std::filesystem::path data = Folders::Current().data;
    WholeFile::Write(data / "export" / FileName, AsBytes(text));
}

}  // namespace

std::string SaveTexts::TranslateOnRead(std::string text) {
    if (!FrameworkConfig::saveTextTable) {
        return text;
    }
    Table& table = GetTable();
    const std::lock_guard guard(table.lock);
    if (!table.isLoaded) {
        Load(table);
    }
    if (!TakesPart(text)) {
        return text;
    }
    // A text that is replaced by itself was only collected, and stays as it is to the last mark.
    const auto found = table.replacements.find(MakeKey(text));
    const bool isReplaced = found != table.replacements.end() && found->second != found->first;
    return isReplaced ? FromTable(found->second) : text;
}

void SaveTexts::CollectOnWrite(std::string_view text) {
    if (!FrameworkConfig::saveTextTable || !FrameworkConfig::desktopMode || !TakesPart(text)) {
        return;
    }
    Table& table = GetTable();
    const std::lock_guard guard(table.lock);
    const std::string key = MakeKey(text);
    // A text that is itself a replacement may have come from the table: with a line that turns A
    // into B, writing B back adds nothing.
    if (!table.replacements.contains(key) && !table.results.contains(key)) {
        DebugLog::Log("new text: " + key, "SaveTexts");
        Add(table, key, key);
        Save(table);
    }
}

void SaveTexts::Reset() {
    Table& table = GetTable();
    const std::lock_guard guard(table.lock);
    table.replacements.clear();
    table.results.clear();
    table.isLoaded = false;
}

}  // namespace heron
