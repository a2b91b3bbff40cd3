#include "framework/data/text/translations.h"

#include <algorithm>
#include <vector>

#include "framework/core/text/text_util.h"
#include "framework/data/text/shown_markup.h"

namespace heron {

namespace {

constexpr std::string_view Digits = "0123456789";
constexpr std::string_view Punctuation = " .,:;!?%+-/()";
constexpr std::string_view WideBlank = "\u3000";
constexpr std::string_view FixedBlank = "\u00A0";

// The text without the piece at its end that may differ from the table: a number, a sign or closing
// tags. The same text when there is none.
std::string_view WithoutLastPiece(std::string_view text) {
    const size_t number = text.size() - (text.find_last_not_of(Digits) + 1);
    if (number > 0) {
        return text.substr(0, text.size() - number);
    }
    if (!text.empty() && Punctuation.find(text.back()) != std::string_view::npos) {
        return text.substr(0, text.size() - 1);
    }
    return text.substr(0, text.size() - ClosingTagsLength(text));
}

}  // namespace

StemSplit::StemSplit(std::string itsValue, std::string_view text)
    : value(std::move(itsValue)), stem(text) {
    while (!stem.empty() && (Digits.find(stem.back()) != std::string_view::npos ||
                             Punctuation.find(stem.back()) != std::string_view::npos)) {
        stem.pop_back();
    }
    tail = text.substr(stem.size());
}

std::string ShownLines(std::string_view written) {
    return TextUtil::Replace(written, "\\n", "\n");
}

void Translations::Add(std::string_view text, std::string_view translation) {
    const std::string key = ShownLines(text.substr(OpeningTagsLength(text)));
    const std::string shown = ShownLines(translation.substr(OpeningTagsLength(translation)));
    texts.emplace(NormalForm(key), CloseTags(shown));
}

std::string Translations::Translate(std::string_view text, bool byLine) const {
    if (texts.empty()) {
        return std::string(text);
    }
    if (auto found = Find(text)) {
        return *found;
    }
    const std::string plain =
        TextUtil::Replace(TextUtil::Replace(text, WideBlank, " "), FixedBlank, " ");
    if (plain != text) {
        if (auto found = Find(plain)) {
            return *found;
        }
    }
    if (!byLine || text.find('\n') == std::string_view::npos) {
        return std::string(text);
    }
    std::vector<std::string> lines = TextUtil::SplitPlain(text, "\n");
    for (std::string& line : lines) {
        line = Translate(line, false);
    }
    return TextUtil::Join(lines, "\n");
}

std::optional<std::string> Translations::Find(std::string_view text) const {
    const std::string_view tags = text.substr(0, OpeningTagsLength(text));
    const std::string_view rest = text.substr(tags.size());
    std::string_view key = rest;
    while (!key.empty()) {
        if (const std::string* found = FindKey(key)) {
            return std::string(tags) + *found + std::string(rest.substr(key.size()));
        }
        const std::string_view shorter = WithoutLastPiece(key);
        if (shorter.size() == key.size()) {
            break;
        }
        key = shorter;
    }
    return std::nullopt;
}

const std::string* Translations::FindKey(std::string_view text) const {
    auto found = texts.find(text);
    if (found == texts.end() && text.find_first_of("{<") != std::string_view::npos) {
        found = texts.find(NormalForm(text));
    }
    return found == texts.end() ? nullptr : &found->second;
}

}  // namespace heron
