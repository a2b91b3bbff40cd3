#include "tools/packer/stories/scene.h"

#include <algorithm>
#include <charconv>

#include "framework/core/bytes/whole_file.h"
#include "framework/core/text/text_util.h"

namespace heron {

namespace {

constexpr std::string_view LineEnd = " /";  // a letter breaks its line here

std::vector<std::string> ReadLines(const std::filesystem::path& file) {
    return TextUtil::SplitLines(AsText(WholeFile::Read(file).value()));
}

// Lines that belong together, with what goes on in the next line put behind it.
struct Paragraph {
    struct Line {
        int number;
        std::string text;
    };
    std::vector<Line> lines;
};

std::vector<Paragraph> ReadParagraphs(const std::filesystem::path& file, Mistakes& mistakes) {
    std::vector<Paragraph> paragraphs(1);
    int number = 0;
    for (const std::string& line : ReadLines(file)) {
        number++;
        const std::string text = TextUtil::Trim(line);
        std::vector<Paragraph::Line>& lines = paragraphs.back().lines;
        if (line.starts_with('#')) {
            continue;
        }
        if (line.find('\t') != std::string::npos) {
            mistakes.Add(file, number, "there is a TAB; two blanks will do");
        } else if (text.empty()) {
            if (!lines.empty()) {
                paragraphs.emplace_back();
            }
        } else if (line[0] != ' ') {
            lines.push_back({number, text});
        } else if (lines.empty()) {
            mistakes.Add(file, number, "this goes on with a line that is not there");
        } else if (std::string& last = lines.back().text; last.ends_with(LineEnd)) {
            last.replace(last.size() - LineEnd.size(), LineEnd.size(), "\n" + text);
        } else {
            last += " " + text;
        }
    }
    if (paragraphs.back().lines.empty()) {
        paragraphs.pop_back();
    }
    return paragraphs;
}

// `Half a boat #225` is a title with a number.
void SetTitle(Scene& scene, const std::string& text) {
    scene.title = text;
    const size_t mark = text.rfind(" #");
    if (mark == std::string::npos) {
        return;
    }
    int32_t number = 0;
    const char* const end = text.data() + text.size();
    const auto [stop, error] = std::from_chars(text.data() + mark + 2, end, number);
    if (error == std::errc() && stop == end) {
        scene.title = text.substr(0, mark);
        scene.number = number;
    }
}

Scene ReadScene(const std::filesystem::path& file, const Paragraph& paragraph, Mistakes& mistakes) {
    constexpr std::string_view When = "when ";
    const std::vector<Paragraph::Line>& lines = paragraph.lines;
    Scene scene{file, lines[0].number, {}};
    SetTitle(scene, lines[0].text);
    if (lines.size() < 2 || !lines[1].text.starts_with(When)) {
        mistakes.Add(file, scene.line,
                     "the line below the title '" + scene.title + "' must begin with 'when'");
        return scene;
    }
    scene.when = lines[1].text.substr(When.size());
    scene.whenLine = lines[1].number;
    for (size_t i = 2; i < lines.size(); i++) {
        const auto& [number, text] = lines[i];
        if (text == "then" || text.starts_with("then ")) {
            scene.lines.push_back({number, Scene::Line::Then, {}, TextUtil::Trim(text.substr(4))});
            continue;
        }
        const size_t colon = text.find(": ");
        if (colon == std::string::npos) {
            mistakes.Add(file, number, "a name and a colon are missing before '" + text + "'");
            continue;
        }
        const std::string name = text.substr(0, colon);
        constexpr std::string_view Picture = "Picture ";
        Scene::Line line{number, Scene::Line::Speech, name, text.substr(colon + 2)};
        if (name == "{0}") {
            line.kind = Scene::Line::Word;
        } else if (name == "Note") {
            line.kind = Scene::Line::Note;
        } else if (name == "Letter") {
            line.kind = Scene::Line::Letter;
        } else if (name.starts_with(Picture)) {
            line.kind = Scene::Line::Picture;
            line.name = name.substr(Picture.size());
        }
        scene.lines.push_back(line);
    }
    return scene;
}

}  // namespace

std::string Scene::GameCall() const {
    constexpr std::string_view Game = "game: ";
    return when.starts_with(Game) ? when.substr(Game.size()) : "";
}

bool Scene::IsTalk() const {
    return IsTold() && !number && std::ranges::all_of(lines, [](const Line& spoken) {
               return spoken.kind == Line::Speech;
           });
}

std::vector<Scene> ReadScenes(const std::filesystem::path& folder, Mistakes& mistakes) {
    std::vector<std::filesystem::path> files;
    for (const auto& entry : std::filesystem::directory_iterator(folder)) {
        if (entry.path().extension() == ".story") {
            files.push_back(entry.path());
        }
    }
    std::ranges::sort(files);
    std::vector<Scene> scenes;
    for (const std::filesystem::path& file : files) {
        for (const Paragraph& paragraph : ReadParagraphs(file, mistakes)) {
            scenes.push_back(ReadScene(file, paragraph, mistakes));
        }
    }
    return scenes;
}

std::vector<std::string> SplitPhrases(const std::string& text) {
    return TextUtil::Split(text, ", ", {.trim = true, .dropEmpty = true});
}

}  // namespace heron
