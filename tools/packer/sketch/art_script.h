#pragma once

#include <filesystem>
#include <map>
#include <stdexcept>
#include <string>
#include <string_view>
#include <vector>

namespace heron {

// Something in a source file of the art that cannot be read or drawn; the text names file and line.
struct ArtError : std::runtime_error {
    using std::runtime_error::runtime_error;
};

// One line of an .art file. assets/pictures/README.md explains the language.
struct ArtStep {
    std::string place;               // file and line, for messages
    std::vector<std::string> words;  // the first one says what to do
    std::vector<ArtStep> body;       // the lines up to `end`, for those that open a block
    std::vector<ArtStep> otherwise;  // those behind `else`
    std::vector<std::string> rows;   // the rows of `pixels`, as written
};

// The pictures and parts of a folder of .art files, by name.
struct ArtScript {
    std::map<std::string, ArtStep, std::less<>> pictures;
    std::map<std::string, ArtStep, std::less<>> parts;

    // Adds all files of the folder, in the order of their names. A folder that is missing adds
    // none.
    void ReadFolder(const std::filesystem::path& folder);
    void Read(std::string_view text, const std::string& fileName);
};

}  // namespace heron
