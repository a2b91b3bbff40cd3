#include "platform/engine/input_script.h"

#include <algorithm>
#include <array>
#include <charconv>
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
    Form{"wait", Rest::Numbers, 1},  Form{"wait window", Rest::Numbers, 2},
    Form{"tap", Rest::Numbers, 2},   Form{"press", Rest::Numbers, 2},
    Form{"move", Rest::Numbers, 2},  Form{"release", Rest::Numbers, 0},
    Form{"pinch", Rest::Numbers, 6}, Form{"key", Rest::Key, 0},
    Form{"keydown", Rest::Key, 0},   Form{"keyup", Rest::Key, 0},
    Form{"answer", Rest::Text, 0},   Form{"shot", Rest::FileName, 0},
    Form{"pause", Rest::Numbers, 0}, Form{"resume", Rest::Numbers, 0},
    Form{"quit", Rest::Numbers, 0},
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

constexpr int WindowFrames = 1200;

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

std::vector<int> ReadNumbers(std::istringstream& in) {
    std::vector<int> numbers;
    for (std::string word; in >> word;) {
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

ScriptCommand ParseLine(const std::string& line) {
    std::istringstream in(line);
    ScriptCommand command;
    in >> command.word;
    if (command.word == "wait" && (in >> std::ws).peek() == 'w') {
        std::string second;
        in >> second;
        command.word += " " + second;
    }
    const auto form = std::find_if(Forms.begin(), Forms.end(),
                                   [&](const Form& known) { return known.word == command.word; });
    if (form == Forms.end()) {
        throw std::invalid_argument("there is no command \"" + command.word + "\"");
    }

    switch (form->rest) {
        case Rest::Numbers:
            command.numbers = ReadNumbers(in);
            if (command.word == "wait window" && command.numbers.size() == 1) {
                command.numbers.push_back(WindowFrames);
            }
            if (command.numbers.size() != form->numbers) {
                throw std::invalid_argument("\"" + command.word + "\" takes " +
                                            std::to_string(form->numbers) + " numbers");
            }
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
        // An answer may hold a #, as in the name of a button.
        const bool answer = line.compare(first, 6, "answer") == 0;
        const size_t comment = answer ? std::string::npos : line.find('#');
        try {
            script.commands.push_back(ParseLine(line.substr(first, comment - first)));
        } catch (const std::invalid_argument& error) {
            throw std::invalid_argument(name + ":" + std::to_string(number) + ": " + error.what());
        }
        script.commands.back().line = number;
    }
    return script;
}

}  // namespace engine
