/*
 * Turns the text of .art files into trees of steps, without working out any values. Reader goes
 * through the lines once and calls itself for each block, with `next` moving on for all depths
 * alike. ArtScript::Read then files the outermost steps by name, and ReadFolder feeds it one file
 * after another. Broken nesting and wrong or repeated heads end the reading with an ArtError.
 */
#include "tools/packer/sketch/art_script.h"

#include <algorithm>
#include <array>
#include <set>
#include <sstream>

#include "framework/core/bytes/whole_file.h"
#include "framework/core/text/text_util.h"

namespace heron {

namespace {

// A word listed here makes Block read on to an `end` of its own; if it were missing, that `end`
// would close the block around it.
constexpr auto BlockWords =
    std::to_array<std::string_view>({"picture", "part", "if", "repeat", "at", "mirror", "group",
                                     "within", "scale", "solid", "turn", "move", "tilt"});

class Reader {
  public:
    Reader(std::string_view text, std::string name)
        : lines(TextUtil::SplitLines(text)), fileName(std::move(name)) {}

    // Reads up to the `end` or `else` that closes the block, or to the end of the file.
    std::vector<ArtStep> Block(bool nested) {
        std::vector<ArtStep> steps;
        while (next < lines.size()) {
            ArtStep step = Line();
            if (step.words.empty()) {
                continue;
            }
            const std::string& word = step.words[0];
            if (word == "end" || word == "else") {
                if (!nested) {
                    throw ArtError(step.place + ": '" + word + "' without a block");
                }
                closedBy = word;
                return steps;
            }
            if (word == "pixels") {
                ReadRows(step);
            } else if (std::find(BlockWords.begin(), BlockWords.end(), word) != BlockWords.end()) {
                step.body = Block(true);
                // The nested call leaves behind the word that closed it. With `if a`, x, `else`,
                // y, `end`, x goes to the body and y to otherwise.
                if (closedBy == "else") {
                    step.otherwise = Block(true);
                }
            }
            steps.push_back(std::move(step));
        }
        if (nested) {
            throw ArtError(fileName + ": an 'end' is missing at the end of the file");
        }
        return steps;
    }

  private:
    ArtStep Line() {
        ArtStep step;
        std::istringstream words(lines[next++]);
        // `next` has already moved on, so the first line counts as 1.
        step.place = fileName + ":" + std::to_string(next);
        // A `#` starts a remark only at the beginning of a word.
        for (std::string word; words >> word && word[0] != '#';) {
            step.words.push_back(word);
        }
        return step;
    }

    // Rows are kept as text, not split into words, so `#` can be a letter and an empty line still
    // counts as a row.
    void ReadRows(ArtStep& step) {
        while (next < lines.size()) {
            const std::string row = TextUtil::Trim(lines[next++]);
            if (row == "end") {
                return;
            }
            step.rows.push_back(row);
        }
        throw ArtError(step.place + ": the rows have no 'end'");
    }

    std::vector<std::string> lines;
    std::string fileName;
    size_t next = 0;
    std::string closedBy;
};

}  // namespace

void ArtScript::Read(std::string_view text, const std::string& fileName) {
    for (ArtStep& step : Reader(text, fileName).Block(false)) {
        if (step.words.size() < 2 || (step.words[0] != "picture" && step.words[0] != "part")) {
            throw ArtError(step.place + ": a file holds only pictures and parts, each with a name");
        }
        auto& list = step.words[0] == "picture" ? pictures : parts;
        // Name and place are copied first, as the step may have been moved from by the time the
        // message is made.
        const std::string name = step.words[1];
        const std::string place = step.place;
        if (!list.emplace(name, std::move(step)).second) {
            throw ArtError(place + ": there is a second '" + name + "'");
        }
    }
}

void ArtScript::ReadFolder(const std::filesystem::path& folder) {
    if (!std::filesystem::exists(folder)) {
        return;
    }
    // The iterator promises no order, so the set sorts the paths.
    std::set<std::filesystem::path> files;
    for (const auto& entry : std::filesystem::directory_iterator(folder)) {
        if (entry.path().extension() == ".art") {
            files.insert(entry.path());
        }
    }
    for (const std::filesystem::path& file : files) {
        Read(AsText(WholeFile::Read(file).value()),
             (folder.filename() / file.filename()).generic_string());
    }
}

}  // namespace heron
