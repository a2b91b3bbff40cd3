#pragma once

#include <filesystem>
#include <optional>
#include <string>
#include <vector>

#include "tools/packer/stories/mistakes.h"

namespace heron {

// One scene as it is written: a title, when it may be told, then speeches and what happens.
struct Scene {
    struct Line {
        enum Kind { Speech, Then, Word, Note, Letter, Picture };

        SourcePlace place;
        Kind kind;
        std::string name;  // who speaks, or which picture is shown
        std::string text;
    };

    SourcePlace place;  // of the title
    std::string title;
    std::optional<int32_t> number{};  // by which saved games know it
    std::string when{};
    bool isLesson = false;  // a second shop leaves out what is said
    SourcePlace whenPlace{};
    std::vector<Line> lines{};

    bool IsTold() const { return when == "told"; }  // by other scenes, goods, people or trips
    // What the game itself calls, `first tip` for example; empty for other scenes.
    std::string GameCall() const;
    // Told, and nothing but speeches: whoever tells it says them without its event.
    bool IsTalk() const;
};

// All scenes of the folder's .story files, in the order of their names.
std::vector<Scene> ReadScenes(const std::filesystem::path& folder, Mistakes& mistakes);

// Phrases are divided by commas.
std::vector<std::string> SplitPhrases(const std::string& text);

}  // namespace heron
