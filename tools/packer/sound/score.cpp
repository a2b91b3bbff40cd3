/*
 * Reads the text of a score into voices whose tones have their start and length in seconds. The
 * reader splits all lines into words first, then Follow carries out one line after the other.
 * Phrases are kept as lines and go through Follow again whenever they are played. Tempo, place,
 * pitch shift and chord carry over from line to line, so the order matters: a voice must come
 * before its notes, a phrase before it is played.
 */
#include "tools/packer/sound/score.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <map>
#include <sstream>
#include <stdexcept>
#include <string>
#include <utility>

#include "framework/core/maths/random_source.h"
#include "framework/core/text/text_util.h"
#include "framework/core/values/boxed_value.h"

namespace heron {

namespace {

constexpr int BeatsPerBar = 4;
constexpr double RollTime = 0.008;  // seconds from one tone of a chord to the next

using Words = std::vector<std::string>;

double Number(std::string_view text) {
    return DoubleValue::Parse(text);
}

// `f#5` as half tones.
double ReadPitch(std::string_view name) {
    static const std::map<char, int> steps = {{'c', 0}, {'d', 2}, {'e', 4}, {'f', 5},
                                              {'g', 7}, {'a', 9}, {'b', 11}};
    const auto step = name.empty() ? steps.end() : steps.find(name[0]);
    // The digit comes second, or third after a sharp or flat. In `b4` the b is the note itself, in
    // `bb4` the second one is a flat.
    const size_t digit = name.size() > 1 && (name[1] == '#' || name[1] == 'b') ? 2 : 1;
    if (step == steps.end() || digit + 1 != name.size() || name[digit] < '0' || name[digit] > '9') {
        throw std::invalid_argument("'" + std::string(name) + "' is no note");
    }
    const int shift = digit == 1 ? 0 : name[1] == '#' ? 1 : -1;
    // c4 is 60, and `f#5` is 12 * 6 + 5 + 1 = 78.
    return 12 * (name[digit] - '0' + 1) + step->second + shift;
}

class ScoreReader {
  public:
    explicit ScoreReader(std::string_view text) {
        for (const std::string& line : TextUtil::SplitLines(text)) {
            // Blank lines stay as empty entries, so that an index + 1 is the line number in
            // messages.
            lines.push_back(WordsOf(line));
        }
    }

    Score Read() {
        while (next < lines.size()) {
            // Moved on before the line is followed, because ReadPhrase goes on reading from
            // `next`.
            const size_t line = next++;
            try {
                Follow(lines[line]);
            } catch (const std::exception& error) {
                // Names the line that Read was at. A mistake inside a phrase is thus reported at
                // the line that plays it.
                throw std::invalid_argument("line " + std::to_string(line + 1) + ": " +
                                            error.what());
            }
        }
        // Moves the result out, so a reader is good for one call.
        return std::move(score);
    }

  private:
    static Words WordsOf(const std::string& line) {
        std::istringstream stream(line);
        Words words;
        // A word that begins with % ends the line, and the rest is a remark.
        for (std::string word; stream >> word && word[0] != '%';) {
            if (word != "|") {  // bar lines are for the reader
                words.push_back(word);
            }
        }
        return words;
    }

    void Follow(const Words& words) {
        if (words.empty()) {
            return;
        }
        const std::string& order = words[0];
        if (order == "tempo") {
            // Tempo 120 gives 0.5 seconds. A missing word makes at() throw, which Read turns into
            // a message with the line.
            beat = 60 / Number(words.at(1));
        } else if (order == "echo") {
            score.echoDelay = Number(words.at(1)) / 1000;
            score.echoVolume = Number(words.at(2)) / 100;
        } else if (order == "room") {
            score.room = Number(words.at(1)) / 100;
            score.width = words.size() > 2 ? Number(words[2]) / 100 : 0;
        } else if (order == "voice") {
            const auto instrument = Instruments().find(words.at(1));
            if (instrument == Instruments().end()) {
                throw std::invalid_argument("no voice sounds like '" + words[1] + "'");
            }
            // The voice points into the map of instruments, which therefore has to outlive the
            // score.
            score.voices.push_back({&instrument->second,
                                    Number(words.at(2)) / 100,
                                    Number(words.at(3)) / 1000,
                                    Number(words.at(4)) / 1000,
                                    words.size() > 5 ? Number(words[5]) / 100 : 0,
                                    {}});
            // Each voice starts again at the first beat, so that voices sound together.
            place = 0;
        } else if (order == "at") {
            // Bar 3 begins after 2 * 4 = 8 beats.
            place = (Number(words.at(1)) - 1) * BeatsPerBar;
            if (place < 0) {
                throw std::invalid_argument("the first bar is 1");
            }
        } else if (order == "phrase") {
            ReadPhrase(words.at(1));
        } else if (order == "play") {  // a phrase, perhaps so many half tones higher, so many times
            const double higher = words.size() > 2 ? Number(words[2]) : 0;
            // Added rather than set, so that nested plays add up: 7 within 12 raises by 19. It is
            // taken off again afterwards.
            raise += higher;
            // Zero times plays nothing, and a fraction counts as one more time.
            for (double times = words.size() > 3 ? Number(words[3]) : 1; times > 0; times--) {
                Play(words.at(1));
            }
            raise -= higher;
        } else if (order == "chords") {  // a phrase once on each of them
            for (size_t i = 2; i < words.size(); i++) {
                chord.clear();
                for (const std::string& name : TextUtil::SplitPlain(words[i], "+")) {
                    chord.push_back(ReadPitch(name));
                }
                Play(words[1]);
            }
            // From here on a bare number is no longer a note.
            chord.clear();
        } else {
            Notes(words);
        }
    }

    void ReadPhrase(const std::string& name) {
        std::vector<Words> phrase;
        for (; next < lines.size(); next++) {
            if (lines[next] == Words{"end"}) {
                next++;
                // The lines are stored unchecked, so a wrong note shows up only when the phrase is
                // played. A later phrase of the same name replaces this one.
                phrases[name] = std::move(phrase);
                return;
            }
            phrase.push_back(lines[next]);
        }
        throw std::invalid_argument("the phrase has no 'end'");
    }

    void Play(const std::string& name) {
        const auto phrase = phrases.find(name);
        if (phrase == phrases.end()) {
            throw std::invalid_argument("there is no phrase '" + name + "'");
        }
        // Phrases may play others up to eight deep. The limit stops one that plays itself, which
        // would otherwise never end.
        if (++depth > 8) {
            throw std::invalid_argument("the phrase '" + name + "' plays itself");
        }
        for (const Words& words : phrase->second) {
            Follow(words);
        }
        depth--;
    }

    void Notes(const Words& words) {
        if (score.voices.empty()) {
            throw std::invalid_argument("notes need a voice first");
        }
        for (size_t i = 0; i + 1 < words.size(); i += 2) {
            if (words[i] == "slide") {
                slide = Number(words[i + 1]);
                continue;
            }
            const double length = Number(words[i + 1]);
            if (words[i] != "r") {
                // Taken once for the whole chord, so its tones are equally strong. Rests take none
                // and leave the random sequence alone.
                const double strength = Strength();
                double start = place * beat;
                for (const std::string& name : TextUtil::SplitPlain(words[i], "+")) {
                    score.voices.back().tones.push_back(
                        {start, length * beat, Pitch(name) + raise, slide, strength});
                    start += RollTime;
                }
            }
            // A slide holds for the next note or rest only.
            slide = 0;
            // The roll of a chord delays its tones but not the next note, which would otherwise
            // drift off the beat.
            place += length;
            // The latest end in any voice, with closing rests included.
            score.length = std::max(score.length, place * beat);
        }
        if (words.size() % 2 != 0) {
            throw std::invalid_argument("each note needs its length");
        }
    }

    // A number is a tone of the chord, counted from below; behind the last it goes on an octave
    // higher.
    double Pitch(const std::string& name) const {
        if (chord.empty() || name.size() != 1 || name[0] < '1' || name[0] > '9') {
            return ReadPitch(name);
        }
        const auto tone = static_cast<size_t>(name[0] - '1');
        // With the chord c4+e4+g4, `4` has index 3: 3 % 3 picks c4 and 3 / 3 adds one octave,
        // giving 72.
        return chord[tone % chord.size()] + 12 * static_cast<double>(tone / chord.size());
    }

    // A bar leans on its first beat, and a little on its third. No hand is quite even.
    double Strength() {
        static constexpr std::array<double, BeatsPerBar> beats = {1, 0.86, 0.93, 0.86};
        const double nearest = std::round(place);
        // Summed lengths seldom meet a beat exactly: three times 0.333 is 0.999 and still counts
        // as beat 1. What lies between beats is weakest.
        const double accent = std::abs(place - nearest) < 0.01
                                  ? beats[static_cast<size_t>(nearest) % BeatsPerBar]
                                  : 0.78;
        return accent * (1 - chance.NextInt(8) / 100.0);
    }

    std::vector<Words> lines;
    size_t next = 0;
    std::map<std::string, std::vector<Words>> phrases;
    int depth = 0;
    std::vector<double> chord;
    Score score;
    RandomSource chance{1};  // the same at each build
    double beat = 0.5;       // seconds
    double place = 0;        // beats since the start
    double raise = 0;
    double slide = 0;
};

}  // namespace

Score ReadScore(std::string_view text) {
    return ScoreReader(text).Read();
}

}  // namespace heron
