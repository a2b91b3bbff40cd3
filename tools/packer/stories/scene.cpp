/*
 * Reads the .story files of a folder into scenes. ReadParagraphs cuts a file at its empty lines
 * and joins lines that go on; ReadScene then takes the first line of a paragraph as title, the
 * second as condition and the rest as speeches and actions. Mistakes do not stop the reading, so
 * scenes can be incomplete until the caller has let Mistakes throw.
 */
#include "tools/packer/stories/scene.h"

#include <algorithm>
#include <charconv>
#include <regex>

#include "framework/core/bytes/whole_file.h"
#include "framework/core/text/text_util.h"

namespace heron {

namespace {

constexpr std::string_view LineEnd = " /";  // a letter breaks its line here

// Lines that belong together, with what goes on in the next line put behind it.
struct Paragraph {
    // The place is that of the first source line, also when others were joined to it.
    struct Line {
        SourcePlace place;
        std::string text;
    };
    std::vector<Line> lines;
};

// What a line of its own begins with, and no speech that goes on: `then`, `Lady Plum:`. Within a
// sentence, `then` is a word like others.
std::string BeginningOfLine(const std::string& text, const std::string& before) {
    static const std::regex beginning(R"((then|(\{0\}|Picture \w+|[A-Z]\w*( [A-Z]\w*)*):)( .*)?)");
    std::smatch found;
    // `then` counts only if the text before it ends with one of these signs: after `He left.` it
    // begins a line, after `We eat and` it does not. A name with a colon counts after whatever
    // text.
    const bool isNew =
        std::regex_match(text, found, beginning) &&
        (found.str(1) != "then" || before.find_last_of(".!?\")") + 1 == before.size());
    return isNew ? found.str(1) : "";
}

std::vector<Paragraph> ReadParagraphs(const std::filesystem::path& file, Mistakes& mistakes) {
    std::vector<Paragraph> paragraphs(1);
    SourcePlace place{file.filename().string()};
    for (const std::string& line : TextUtil::SplitLines(AsText(WholeFile::Read(file).value()))) {
        // Comments and empty lines are counted too, because RecordScenes finds the title in the
        // file again by this number.
        place.line++;
        const std::string text = TextUtil::Trim(line);
        std::vector<Paragraph::Line>& lines = paragraphs.back().lines;
        // Only a # in the first column makes a comment. It does not end the paragraph.
        if (line.starts_with('#')) {
            continue;
        }
        if (line.find('\t') != std::string::npos) {
            mistakes.Add(place, "there is a TAB; two blanks will do");
        } else if (text.empty()) {
            // Several empty lines in a row divide only once, so no empty paragraph comes between
            // two scenes.
            if (!lines.empty()) {
                paragraphs.emplace_back();
            }
        } else if (line[0] != ' ') {
            lines.push_back({place, text});
        } else if (lines.empty()) {
            mistakes.Add(place, "this goes on with a line that is not there");
        } else if (const std::string next = BeginningOfLine(text, lines.back().text);
                   !next.empty()) {
            mistakes.Add(place, "'" + next + "' begins a new line: no blanks before it, please");
        } else if (std::string& last = lines.back().text; last.ends_with(LineEnd)) {
            last.replace(last.size() - LineEnd.size(), LineEnd.size(), "\n" + text);
        } else {
            last += " " + text;
        }
    }
    // ReadScene takes lines[0] unasked, so the empty paragraph left by a file's end, or by an
    // empty file, has to go.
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
    // The number must reach to the end of the text: `Room #2b` stays a title as a whole, without a
    // number.
    if (error == std::errc() && stop == end) {
        scene.title = text.substr(0, mark);
        scene.number = number;
    }
}

Scene ReadScene(const Paragraph& paragraph, Mistakes& mistakes) {
    constexpr std::string_view When = "when ";
    const std::vector<Paragraph::Line>& lines = paragraph.lines;
    Scene scene{lines[0].place, {}};
    SetTitle(scene, lines[0].text);
    if (lines.size() < 2 || !lines[1].text.starts_with(When)) {
        mistakes.Add(scene.place,
                     "the line below the title '" + scene.title + "' must begin with 'when'");
        return scene;
    }
    scene.when = lines[1].text.substr(When.size());
    // This has to be cut off before IsTold or GameCall are asked, as they read the rest: `told,
    // lesson` leaves `told`.
    constexpr std::string_view Lesson = ", lesson";
    scene.isLesson = scene.when.ends_with(Lesson);
    if (scene.isLesson) {
        scene.when.resize(scene.when.size() - Lesson.size());
    }
    scene.whenPlace = lines[1].place;
    for (size_t i = 2; i < lines.size(); i++) {
        const auto& [place, text] = lines[i];
        if (text == "then" || text.starts_with("then ")) {
            scene.lines.push_back({place, Scene::Line::Then, {}, TextUtil::Trim(text.substr(4))});
            continue;
        }
        // The first colon with a blank behind it divides, so `Plum: Listen: rain` is Plum saying
        // `Listen: rain`.
        const size_t colon = text.find(": ");
        if (colon == std::string::npos) {
            mistakes.Add(place, "a name and a colon are missing before '" + text + "'");
            continue;
        }
        const std::string name = text.substr(0, colon);
        constexpr std::string_view Picture = "Picture ";
        Scene::Line line{place, Scene::Line::Speech, name, text.substr(colon + 2)};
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
        // With each {0} taken out, a brace that is left is a mistake, except in scenes that the
        // game calls.
        const std::string others = TextUtil::Replace(line.text, "{0}", "");
        if (scene.GameCall().empty() && others.find('{') != std::string::npos) {
            mistakes.Add(place, "only {0} stands for something here");
        }
        scene.lines.push_back(line);
    }
    // A scene that the game calls may be empty.
    if (scene.lines.empty() && scene.GameCall().empty()) {
        mistakes.Add(scene.place, "nothing is said or done in '" + scene.title + "'");
    }
    return scene;
}

}  // namespace

std::string Scene::GameCall() const {
    constexpr std::string_view Game = "game: ";
    return when.starts_with(Game) ? when.substr(Game.size()) : "";
}

bool Scene::IsTalk() const {
    // A number makes even a scene of mere speeches no talk, so it is told through its event.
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
    // A directory is listed in no certain order. NumberEvents numbers new scenes by their place in
    // the list, so without sorting the same sources could get other numbers.
    std::ranges::sort(files);
    std::vector<Scene> scenes;
    for (const std::filesystem::path& file : files) {
        for (const Paragraph& paragraph : ReadParagraphs(file, mistakes)) {
            scenes.push_back(ReadScene(paragraph, mistakes));
        }
    }
    return scenes;
}

std::vector<std::string> SplitPhrases(const std::string& text) {
    return TextUtil::Split(text, ", ", {.trim = true, .dropEmpty = true});
}

}  // namespace heron
