/*
 * The command line of the packer. main picks a mode by the number of words and the first of them,
 * and each mode returns the exit code: 0 for success, 1 for faults in the sources or missing art,
 * 2 for a wrong call. Exceptions that a mode does not handle itself end in main as one message and
 * code 1.
 */
#include <exception>
#include <filesystem>
#include <iostream>
#include <string>

#include "framework/core/bytes/whole_file.h"
#include "tools/packer/art_list.h"
#include "tools/packer/game_data.h"
#include "tools/packer/source_check.h"
#include "tools/packer/stories/story_tables.h"
#include "tools/packer/table_packer.h"
#include "tools/packer/term_packer.h"

namespace {

constexpr const char* Usage =
    "usage: packer ASSETS DATA [--complete] [--sheets DIR] [--only SET]   makes the data folder\n"
    "       packer --check ASSETS              tells what is wrong with tables and stories\n"
    "       packer --number ASSETS             numbers new scenes for saved games, and new texts\n"
    "                                          for language packs; do it before a release\n"
    "       packer --header INDEX.TSV HEADER   makes the header with the pictures' names\n"
    "  --complete    a picture or sound that is still missing is an error\n"
    "  --sheets DIR  writes pages with all pictures to look at\n"
    "  --only SET    makes nothing but this set of pictures\n";

int WriteHeader(const std::string& index, const std::string& header) {
    const std::string text = heron::MakeArtHeader(heron::ReadArtList(index));
    const auto old = heron::WholeFile::Read(header);
    // Writes when there is no old content or when the text differs.
    if (!old || heron::AsText(*old) != text) {  // else all that draws would be built again
        heron::WholeFile::Write(header, heron::AsBytes(text));
    }
    return 0;
}

int Check(const std::filesystem::path& assets) {
    try {
        heron::CheckRecords(heron::ReadTables(assets));
        return 0;
    } catch (const std::invalid_argument& mistakes) {
        // The mistakes are the result of this mode, so they are printed without the prefix that
        // main gives to other errors.
        std::cerr << mistakes.what() << '\n';
        return 1;
    }
}

int Pack(int count, char** words) {
    // The caller must have made sure of both folders, words 1 and 2; options begin at word 3.
    heron::PackOptions options{words[1], words[2], {}, {}};
    bool complete = false;
    for (int i = 3; i < count; i++) {
        const std::string word = words[i];
        if (word == "--complete") {
            // Takes effect after packing, on the report and the exit code.
            complete = true;
        } else if (word == "--sheets" && i + 1 < count) {
            // The next word is used up as the value, whatever it says. If it is missing, the
            // condition fails and the usage is shown.
            options.sheets = words[++i];
        } else if (word == "--only" && i + 1 < count) {
            options.onlySet = words[++i];
        } else {
            std::cerr << Usage;
            return 2;
        }
    }
    // The data is packed before anything missing is reported, so code 1 from `--complete` does not
    // mean that no data was made.
    const std::vector<std::string> missing = heron::PackGameData(options);
    if (complete) {
        for (const std::string& name : missing) {
            std::cerr << "missing: " << name << '\n';
        }
        return missing.empty() ? 0 : 1;
    }
    return 0;
}

}  // namespace

int main(int count, char** words) {
    try {
        // The modes come before Pack, which would take `--check` for the name of the assets
        // folder.
        if (count == 4 && std::string(words[1]) == "--header") {
            return WriteHeader(words[2], words[3]);
        }
        if (count == 3 && std::string(words[1]) == "--check") {
            return Check(words[2]);
        }
        if (count == 3 && std::string(words[1]) == "--number") {
            const std::filesystem::path assets = words[2];
            const heron::Tables tables = heron::ReadTables(assets);
            // The operands run from left to right, so the scenes are numbered before the texts.
            std::cout << heron::RecordScenes(assets / "stories") << " scenes and "
                      << heron::RecordTerms(tables, assets / "tables/terms.tsv")
                      << " texts have a number now\n";
            return 0;
        }
        if (count >= 3) {
            return Pack(count, words);
        }
    } catch (const std::exception& error) {
        std::cerr << "packer: " << error.what() << '\n';
        return 1;
    }
    std::cerr << Usage;
    return 2;
}
