/*
 * Splits a text into letters and the looks that its tags give them. MarkupReader goes through the
 * text once, with a stack of the open tags, and each letter notes the number of the style that is
 * on top at that moment. Styles are only ever added, so these numbers stay right when tags close.
 * A tag that cannot be read is no error: its characters become letters.
 */
#include "framework/graphics/text_markup.h"

#include <algorithm>
#include <array>
#include <charconv>

#include "framework/core/text/utf8.h"

namespace heron {

namespace {

// The number must fill the whole text, so "12a" and an empty text fail. The test for 0 is needed
// because from_chars takes a minus sign for an int. `value` may have changed even when the answer
// is false.
bool ReadWhole(std::string_view text, int base, int highest, int& value) {
    const char* end = text.data() + text.size();
    const auto [last, error] = std::from_chars(text.data(), end, value, base);
    return error == std::errc() && last == end && value >= 0 && value <= highest;
}

// "FF8000" or "255,128,0".
bool ReadColor(std::string_view text, Argb& color) {
    int rgb = 0;
    // Six characters are tried as hex first. "10,1,1" has six too, but its comma stops the hex
    // reading, and it goes on to the channels below.
    if (text.size() == 6 && ReadWhole(text, 16, 0xFFFFFF, rgb)) {
        color = 0xFF000000 | static_cast<Argb>(rgb);
        return true;
    }
    std::array<int, 3> channels{};
    for (size_t i = 0; i < channels.size(); ++i) {
        // The last channel takes all that is left, so a fourth number makes the colour unreadable.
        const size_t comma = i < 2 ? text.find(',') : text.size();
        if (comma == std::string_view::npos ||
            !ReadWhole(text.substr(0, comma), 10, 255, channels[i])) {
            return false;
        }
        // After the last channel there is no comma to step over, hence the limit to what is left.
        text.remove_prefix(std::min(text.size(), comma + 1));
    }
    color = GetColorOfRGB(channels[0], channels[1], channels[2]);
    return true;
}

bool ReadEdge(std::string_view text, TextEdge& edge) {
    int kind = 0;
    const size_t comma = text.find(',');
    // Without a comma this takes the whole text. The limit of 2 keeps the cast below within
    // TextEdge::Kind.
    if (!ReadWhole(text.substr(0, comma), 10, 2, kind)) {
        return false;
    }
    edge = TextEdge::Make(static_cast<TextEdge::Kind>(kind));
    return comma == std::string_view::npos || ReadColor(text.substr(comma + 1), edge.color);
}

// Applies the opening tag `name` to the style. False when it is none.
bool Apply(std::string_view name, std::string_view value, DrawCommand& style) {
    Argb color = 0;
    int size = 0;
    TextEdge edge;
    // Values are read into locals first, so one that cannot be read leaves the style as it was.
    if (name == "co" && ReadColor(value, color)) {
        style.color = color;
    } else if (name == "sz" && ReadWhole(value, 10, 255, size)) {
        style.size = size;
    } else if (name == "ed" && ReadEdge(value, edge)) {
        style.edge = edge;
    } else {
        return false;
    }
    return true;
}

class MarkupReader {
  public:
    MarkedText Read(std::string_view text, bool markup) {
        // Style 0 is the look outside all tags. It must be there before the first letter, since
        // Style() falls back on it.
        result.styles.emplace_back();
        while (!text.empty()) {
            // TakeTag shortens the text only when it succeeds. Otherwise the "<" is still there
            // and is taken as a letter below.
            if (markup && text[0] == '<' && TakeTag(text)) {
                continue;
            }
            const std::string_view before = text;
            const char32_t character = Utf8::Take(text);
            const std::string_view bytes = before.substr(0, before.size() - text.size());
            result.letters.push_back({character, bytes, Style()});
        }
        return std::move(result);
    }

  private:
    struct OpenTag {
        std::string_view name;
        std::string_view value;
        int style;
    };

    int Style() const { return open.empty() ? 0 : open.back().style; }

    void Open(std::string_view name, std::string_view value, const DrawCommand& style) {
        result.styles.push_back(style);
        open.push_back({name, value, static_cast<int>(result.styles.size()) - 1});
    }

    bool TakeTag(std::string_view& text) {
        constexpr size_t Longest = 32;  // more than any tag needs
        const size_t end = text.substr(0, Longest).find('>');
        // `end` is the place of the ">" counted from the "<", which is 4 in "</co>". From 4 on the
        // tag has at least three characters, so tag[2] below can be read.
        if (end == std::string_view::npos || end < 4) {
            return false;
        }
        const std::string_view tag = text.substr(1, end - 1);
        // A closing tag without an open partner is taken out of the text as well, though it
        // changes nothing.
        if (tag == "/co" || tag == "/sz" || tag == "/ed") {
            Close(tag.substr(1));
        } else {
            // Starts from a copy of the look around it, so that a size inside a colour keeps the
            // colour.
            DrawCommand style = result.styles[Style()];
            if (tag[2] != '=' || !Apply(tag.substr(0, 2), tag.substr(3), style)) {
                return false;
            }
            Open(tag.substr(0, 2), tag.substr(3), style);
        }
        text.remove_prefix(end + 1);
        return true;
    }

    // Closes the last tag of that name; those opened inside it go on.
    void Close(std::string_view name) {
        const auto last = std::find_if(open.rbegin(), open.rend(),
                                       [&](const OpenTag& tag) { return tag.name == name; });
        if (last == open.rend()) {
            return;
        }
        // base() of a reverse iterator points just behind the tag it found, so this holds what was
        // opened later. It is copied before the erase takes it away.
        const std::vector<OpenTag> inside(last.base(), open.end());
        open.erase(std::prev(last.base()), open.end());
        for (const OpenTag& tag : inside) {
            // In "<co=FF0000><sz=20>a</co>b" the size is applied anew to the look outside the
            // colour, so "b" has size 20 and no colour of its own.
            DrawCommand style = result.styles[Style()];
            Apply(tag.name, tag.value, style);
            Open(tag.name, tag.value, style);
        }
    }

    MarkedText result;
    std::vector<OpenTag> open;
};

}  // namespace

TextEdge TextEdge::Make(Kind kind) {
    // In the order of Kind, which serves as the index.
    constexpr std::array<Argb, 3> Colors{0, Black, 0x40000000};
    return {kind, Colors[static_cast<size_t>(kind)]};
}

MarkedText ReadMarkup(std::string_view text, bool markup) {
    return MarkupReader().Read(text, markup);
}

std::string WithoutMarkup(std::string_view text) {
    std::string plain;
    for (const MarkedLetter& letter : ReadMarkup(text, true).letters) {
        // Line feeds and each "<" that begins no tag are letters too, so they stay in the result.
        plain += letter.bytes;
    }
    return plain;
}

}  // namespace heron
