#include "game/screens/menu/text_pages.h"

#include <algorithm>
#include <array>
#include <vector>

namespace heron {

namespace {

enum Unit { Paragraph, Line, Sentence, UnitCount };

// How many bytes of a text belong to its first sentence, with the spaces behind it.
size_t SentenceLength(std::string_view text) {
    constexpr std::array<std::string_view, 6> Ends{".", "!", "?", "。", "！", "？"};
    constexpr std::array<std::string_view, 6> Quotes{"\"", "'", ")", "」", "』", "）"};
    size_t place = 0;
    const auto pass = [&](const auto& marks) {
        const auto mark = std::ranges::find_if(
            marks, [&](std::string_view one) { return text.substr(place).starts_with(one); });
        place += mark == marks.end() ? 0 : mark->size();
        return mark != marks.end();
    };
    while (place < text.size()) {
        const size_t before = place;
        if (!pass(Ends)) {
            ++place;
            continue;
        }
        const bool needsSpace = place - before == 1;  // as in "3.5"; wide marks stand alone
        while (pass(Ends) || pass(Quotes)) {
        }
        const size_t next = std::min(text.find_first_not_of(' ', place), text.size());
        if (next > place || !needsSpace) {
            return next;
        }
    }
    return text.size();
}

size_t LengthOf(Unit unit, std::string_view text) {
    if (unit == Sentence) {
        return SentenceLength(text);
    }
    const std::string_view end = unit == Paragraph ? "\n\n" : "\n";
    const size_t found = text.find(end);
    return found == std::string_view::npos ? text.size() : found + end.size();
}

std::string_view WithoutEnd(std::string_view text) {
    return text.substr(0, text.find_last_not_of('\n') + 1);
}

struct PageWriter {
    const int linesPerPage;
    const std::function<int(std::string_view)>& countLines;
    std::string written{};

    int PagesOf(std::string_view text) const {
        return (countLines(WithoutEnd(text)) + linesPerPage - 1) / linesPerPage;
    }

    void Write(std::string_view text, Unit unit) {
        while (!text.empty()) {
            const std::string_view part = text.substr(0, LengthOf(unit, text));
            text.remove_prefix(part.size());
            const int page = std::max(PagesOf(written), 1);
            const bool isLong = PagesOf(part) > 1;
            if (PagesOf(written + std::string(part)) > page) {
                if (isLong && unit + 1 < UnitCount) {
                    Write(part, static_cast<Unit>(unit + 1));
                    continue;
                }
                BeginPage(page);
            }
            written += part;
        }
    }

    void BeginPage(int pagesBefore) {
        written = WithoutEnd(written);
        if (!written.empty()) {
            written.append(
                static_cast<size_t>(pagesBefore * linesPerPage - countLines(written) + 1), '\n');
        }
    }
};

}  // namespace

std::string EndPagesWell(std::string_view text, int linesPerPage,
                         const std::function<int(std::string_view)>& countLines) {
    PageWriter writer{linesPerPage, countLines};
    writer.Write(text, Paragraph);
    return writer.written;
}

}  // namespace heron
