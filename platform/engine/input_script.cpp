#include "platform/engine/input_script.h"

#include <algorithm>
#include <array>
#include <charconv>
#include <iomanip>
#include <sstream>
#include <stdexcept>
#include <string_view>

namespace engine {

namespace {

enum class Rest { Numbers, Key, Text, FileName };

struct Form {
    std::string_view word;
    Rest rest;
    size_t numbers;
};

constexpr std::array Forms{
    Form{"wait", Rest::Numbers, 1},    Form{"tap", Rest::Numbers, 2},
    Form{"press", Rest::Numbers, 2},   Form{"move", Rest::Numbers, 2},
    Form{"release", Rest::Numbers, 0}, Form{"pinch", Rest::Numbers, 6},
    Form{"key", Rest::Key, 0},         Form{"keydown", Rest::Key, 0},
    Form{"keyup", Rest::Key, 0},       Form{"answer", Rest::Text, 0},
    Form{"shot", Rest::FileName, 0},   Form{"pause", Rest::Numbers, 0},
    Form{"resume", Rest::Numbers, 0},  Form{"quit", Rest::Numbers, 0},
};

struct NamedKey {
    std::string_view name;
    KeyCode key;
};

constexpr std::array Keys{
    NamedKey{"left", KeyCode::LeftArrow},   NamedKey{"up", KeyCode::UpArrow},
    NamedKey{"right", KeyCode::RightArrow}, NamedKey{"down", KeyCode::DownArrow},
    NamedKey{"select", KeyCode::Return},    NamedKey{"soft1", KeyCode::LeftShift},
    NamedKey{"soft2", KeyCode::RightShift}, NamedKey{"info", KeyCode::Hash},
    NamedKey{"clear", KeyCode::Backspace},  NamedKey{"escape", KeyCode::Escape},
};

constexpr int GoalFrames = 1200;

KeyCode FindKey(const std::string& name) {
    if (name.size() == 1 && name[0] >= '0' && name[0] <= '9') {
        return KeyAfter(KeyCode::Keypad0, name[0] - '0');
    }
    for (const NamedKey& known : Keys) {
        if (known.name == name) {
            return known.key;
        }
    }
    throw std::invalid_argument("there is no key \"" + name + "\"");
}

std::vector<int> ReadNumbers(std::istringstream& in, size_t most) {
    std::vector<int> numbers;
    for (std::string word; numbers.size() < most && in >> word;) {
        int value = 0;
        const auto [end, error] = std::from_chars(word.data(), word.data() + word.size(), value);
        if (error != std::errc() || end != word.data() + word.size()) {
            throw std::invalid_argument("\"" + word + "\" is no number");
        }
        numbers.push_back(value);
    }
    return numbers;
}

std::string ReadFileName(std::istringstream& in) {
    std::string name, more;
    in >> name >> more;
    if (name.empty() || !more.empty() || name[0] == '.' || name.find('/') != std::string::npos) {
        throw std::invalid_argument("a shot needs one plain name");
    }
    return name;
}

ScriptGoal ReadGoal(std::istringstream& in) {
    ScriptGoal goal;
    const bool isText = (in >> std::ws).peek() == '"';
    if (isText) {
        if (!(in >> std::quoted(goal.text)) || goal.text.empty()) {
            throw std::invalid_argument("a text stands between two quotation marks");
        }
    } else {
        std::string kind;
        in >> kind;
        const std::vector<int> id = ReadNumbers(in, 1);
        if (kind != "window" || id.empty()) {
            throw std::invalid_argument("a goal is window ID or \"TEXT\"");
        }
        goal.window = id[0];
    }
    const std::vector<int> frames = ReadNumbers(in, 1);
    goal.frames = frames.empty() ? GoalFrames : frames[0];
    if (std::string more; in >> more) {
        throw std::invalid_argument("nothing stands after a goal but its frames");
    }
    return goal;
}

void ReadNumbersOrGoal(std::istringstream& in, size_t count, ScriptCommand& command) {
    const std::string word = command.word;
    const int first = (in >> std::ws).peek();
    if ((word == "wait" && (first == 'w' || first == '"')) || (word == "tap" && first == '"')) {
        command.word += " for";
        command.goal = ReadGoal(in);
        return;
    }
    command.numbers = ReadNumbers(in, count);
    std::string more;
    in >> more;
    if (word == "tap" && more == "until") {
        command.word += " until";
        command.goal = ReadGoal(in);
        more.clear();
    }
    if (command.numbers.size() != count || !more.empty()) {
        throw std::invalid_argument("\"" + word + "\" takes " + std::to_string(count) + " numbers");
    }
}

ScriptCommand ParseLine(const std::string& line) {
    std::istringstream in(line);
    ScriptCommand command;
    in >> command.word;
    const auto form = std::find_if(Forms.begin(), Forms.end(),
                                   [&](const Form& known) { return known.word == command.word; });
    if (form == Forms.end()) {
        throw std::invalid_argument("there is no command \"" + command.word + "\"");
    }

    switch (form->rest) {
        case Rest::Numbers:
            ReadNumbersOrGoal(in, form->numbers, command);
            break;
        case Rest::Key: {
            std::string name;
            in >> name;
            command.key = FindKey(name);
            break;
        }
        case Rest::Text:
            in.get();  // one blank; the line may begin with a tab of its own
            std::getline(in, command.text);
            break;
        case Rest::FileName:
            command.text = ReadFileName(in);
            break;
    }
    return command;
}

// The line without its comment. An answer may hold a #, as in the name of a button, and so may what
// stands between quotation marks.
std::string WithoutComment(const std::string& line) {
    if (line.starts_with("answer")) {
        return line;
    }
    bool isQuoted = false;
    const auto end = std::ranges::find_if(line, [&isQuoted](char letter) {
        isQuoted = isQuoted != (letter == '"');
        return letter == '#' && !isQuoted;
    });
    return {line.begin(), end};
}

}  // namespace

InputScript InputScript::Parse(const std::string& text, const std::string& name) {
    InputScript script;
    script.name = name;
    std::istringstream in(text);
    int number = 0;
    for (std::string line; std::getline(in, line);) {
        ++number;
        if (!line.empty() && line.back() == '\r') {
            line.pop_back();
        }
        const size_t first = line.find_first_not_of(" \t");
        if (first == std::string::npos || line[first] == '#') {
            continue;
        }
        try {
            script.commands.push_back(ParseLine(WithoutComment(line.substr(first))));
        } catch (const std::invalid_argument& error) {
            throw std::invalid_argument(name + ":" + std::to_string(number) + ": " + error.what());
        }
        script.commands.back().line = number;
    }
    return script;
}

}  // namespace engine
