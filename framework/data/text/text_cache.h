#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <unordered_map>
#include <utility>
#include <vector>

namespace heron {

// Remembers what texts became when they were looked up, for as long as they are shown. A text that
// is known costs its hash; nothing is copied.
//
// What Find and Put answer stays valid to the end of the frame, whatever happens to the cache.
class TextCache {
  public:
    // What was asked for: a text, the values for its placeholders, and how it was looked up.
    struct Question {
        std::string_view text;
        std::optional<std::string_view> values = {};
        bool byLine = false;

        bool operator==(const Question&) const = default;
    };

    const std::string* Find(const Question& question);
    const std::string& Put(const Question& question, std::string answer);

    // Forgets answers that nobody has asked for in the last 20 frames. Call it once a frame.
    void OnFrame();
    void Clear();

    size_t Size() const { return answers.size(); }

  private:
    struct Key {
        explicit Key(const Question& question)
            : text(question.text), values(question.values), byLine(question.byLine) {}
        operator Question() const { return {text, values, byLine}; }

        std::string text;
        std::optional<std::string> values;
        bool byLine;
    };
    struct Hash {
        using is_transparent = void;
        size_t operator()(const Question& question) const;
    };
    struct Equal {
        using is_transparent = void;
        bool operator()(const Question& a, const Question& b) const { return a == b; }
    };
    struct Answer {
        std::string text;
        int64_t lastUse;  // frame
    };
    using Answers = std::unordered_map<Key, Answer, Hash, Equal>;

    Answers answers;
    std::vector<std::pair<int64_t, Answers>> cleared;  // by frame; some may still be drawn
    int64_t frame = 0;
};

}  // namespace heron
