#include "tools/packer/sound/score.h"

#include <algorithm>
#include <map>
#include <sstream>
#include <stdexcept>

#include "framework/core/text/text_util.h"
#include "framework/core/values/boxed_value.h"

namespace heron {

namespace {

double Number(std::string_view text) {
    return DoubleValue::Parse(text);
}

Timbre ReadTimbre(const std::string& name) {
    static const std::map<std::string, Timbre> timbres = {
        {"sine", Timbre::Sine},       {"triangle", Timbre::Triangle}, {"square", Timbre::Square},
        {"noise", Timbre::Noise},     {"wood", Timbre::Wood},         {"string", Timbre::String},
        {"whistle", Timbre::Whistle}, {"squeeze", Timbre::Squeeze},   {"bell", Timbre::Bell}};
    const auto timbre = timbres.find(name);
    if (timbre == timbres.end()) {
        throw std::invalid_argument("no voice sounds like '" + name + "'");
    }
    return timbre->second;
}

// `f#5` as half tones.
double ReadPitch(std::string_view name) {
    static const std::map<char, int> steps = {{'c', 0}, {'d', 2}, {'e', 4}, {'f', 5},
                                              {'g', 7}, {'a', 9}, {'b', 11}};
    const auto step = name.empty() ? steps.end() : steps.find(name[0]);
    const size_t digit = name.size() > 1 && (name[1] == '#' || name[1] == 'b') ? 2 : 1;
    if (step == steps.end() || digit + 1 != name.size() || name[digit] < '0' || name[digit] > '9') {
        throw std::invalid_argument("'" + std::string(name) + "' is no note");
    }
    const int shift = digit == 1 ? 0 : name[1] == '#' ? 1 : -1;
    return 12 * (name[digit] - '0' + 1) + step->second + shift;
}

class ScoreReader {
  public:
    explicit ScoreReader(std::string_view text) : lines(TextUtil::SplitLines(text)) {}

    Score Read() {
        while (next < lines.size()) {
            const size_t line = next++;
            try {
                Line(Words(line));
            } catch (const std::exception& error) {
                throw std::invalid_argument("line " + std::to_string(line + 1) + ": " +
                                            error.what());
            }
        }
        return std::move(score);
    }

  private:
    std::vector<std::string> Words(size_t line) const {
        std::istringstream stream(lines[line]);
        std::vector<std::string> words;
        for (std::string word; stream >> word && word[0] != '%';) {
            if (word != "|") {  // bar lines are for the reader
                words.push_back(word);
            }
        }
        return words;
    }

    void Line(const std::vector<std::string>& words) {
        if (words.empty()) {
            return;
        }
        const std::string& order = words[0];
        if (order == "tempo") {
            beat = 60 / Number(words.at(1));
        } else if (order == "echo") {
            score.echoDelay = Number(words.at(1)) / 1000;
            score.echoVolume = Number(words.at(2)) / 100;
        } else if (order == "voice") {
            score.voices.push_back({ReadTimbre(words.at(1)),
                                    Number(words.at(2)) / 100,
                                    Number(words.at(3)) / 1000,
                                    Number(words.at(4)) / 1000,
                                    {}});
            time = 0;
        } else if (order == "phrase") {
            std::vector<std::string>& phrase = phrases[words.at(1)];
            for (std::vector<std::string> notes; next < lines.size();) {
                notes = Words(next++);
                if (notes == std::vector<std::string>{"end"}) {
                    return;
                }
                phrase.insert(phrase.end(), notes.begin(), notes.end());
            }
            throw std::invalid_argument("the phrase has no 'end'");
        } else if (order == "play") {  // a phrase, perhaps so many half tones higher, so many times
            const auto phrase = phrases.find(words.at(1));
            if (phrase == phrases.end()) {
                throw std::invalid_argument("there is no phrase '" + words[1] + "'");
            }
            raise = words.size() > 2 ? Number(words[2]) : 0;
            for (double times = words.size() > 3 ? Number(words[3]) : 1; times > 0; times--) {
                Notes(phrase->second);
            }
            raise = 0;
        } else {
            Notes(words);
        }
    }

    void Notes(const std::vector<std::string>& words) {
        if (score.voices.empty()) {
            throw std::invalid_argument("notes need a voice first");
        }
        for (size_t i = 0; i + 1 < words.size(); i += 2) {
            if (words[i] == "slide") {
                slide = Number(words[i + 1]);
                continue;
            }
            const double length = Number(words[i + 1]) * beat;
            if (words[i] != "r") {
                for (const std::string& name : TextUtil::SplitPlain(words[i], "+")) {
                    score.voices.back().tones.push_back(
                        {time, length, ReadPitch(name) + raise, slide});
                }
            }
            slide = 0;
            time += length;
            score.length = std::max(score.length, time);
        }
        if (words.size() % 2 != 0) {
            throw std::invalid_argument("each note needs its length");
        }
    }

    std::vector<std::string> lines;
    size_t next = 0;
    std::map<std::string, std::vector<std::string>> phrases;
    Score score;
    double beat = 0.5;
    double time = 0;
    double raise = 0;
    double slide = 0;
};

}  // namespace

Score ReadScore(std::string_view text) {
    return ScoreReader(text).Read();
}

}  // namespace heron
