#include "platform/bridge/spare/pages/page_text.h"

#include <algorithm>
#include <array>
#include <charconv>

#include "framework/core/text/string_util.h"
#include "framework/core/text/utf8.h"

namespace uikit {

namespace {

using heron::StringUtil;

// Everything between such a tag and its end is no text.
constexpr std::array<std::string_view, 4> Unreadable{"script", "style", "title", "template"};

// Tags that stand inside a line; all others end it.
constexpr std::array<std::string_view, 17> Inline{"b",    "i",     "u",    "em",   "strong", "span",
                                                  "font", "small", "big",  "code", "label",  "abbr",
                                                  "sub",  "sup",   "mark", "img",  "wbr"};

template <size_t Count>
bool Has(const std::array<std::string_view, Count>& names, std::string_view name) {
    return std::find(names.begin(), names.end(), name) != names.end();
}

bool IsBlank(char c) {
    return c == ' ' || c == '\t' || c == '\r' || c == '\n' || c == '\f';
}

// What follows a < that is more than a sign in the text.
bool StartsTag(char c) {
    return (c >= 'a' && c <= 'z') || (c >= 'A' && c <= 'Z') || c == '/' || c == '!' || c == '?';
}

// The character of &name; or none. `entity` is what stands between & and ;
std::string DecodeEntity(std::string_view entity) {
    struct Named {
        std::string_view name;
        const char* text;
    };
    static constexpr std::array Known{
        Named{"amp", "&"},    Named{"lt", "<"},    Named{"gt", ">"},    Named{"quot", "\""},
        Named{"apos", "'"},   Named{"nbsp", " "},  Named{"copy", "©"},  Named{"yen", "¥"},
        Named{"hellip", "…"}, Named{"ndash", "–"}, Named{"mdash", "—"}, Named{"middot", "·"}};
    for (const Named& known : Known) {
        if (known.name == entity) {
            return known.text;
        }
    }
    if (!entity.starts_with('#')) {
        return "";
    }
    entity.remove_prefix(1);
    const bool isHex = entity.starts_with('x') || entity.starts_with('X');
    entity.remove_prefix(isHex ? 1 : 0);
    uint32_t code = 0;
    const char* end = entity.data() + entity.size();
    const auto [stop, error] = std::from_chars(entity.data(), end, code, isHex ? 16 : 10);
    const bool isSound = error == std::errc() && stop == end && code >= 0x20 && code < 0x110000 &&
                         (code < 0xd800 || code > 0xdfff);
    std::string text;
    if (isSound) {
        heron::Utf8::Append(text, code);
    }
    return text;
}

std::string DecodeEntities(std::string_view raw) {
    constexpr size_t LongestEntity = 10;
    std::string text;
    for (size_t i = 0; i < raw.size(); ++i) {
        const size_t end = raw[i] == '&' ? raw.substr(i, LongestEntity).find(';') : raw.npos;
        const std::string character =
            end == raw.npos ? "" : DecodeEntity(raw.substr(i + 1, end - 1));
        if (character.empty()) {
            text += raw[i];
        } else {
            text += character;
            i += end;
        }
    }
    return text;
}

// A tag's name in lower case, with its slash, and what follows it.
struct Tag {
    std::string name;
    std::string_view rest;

    explicit Tag(std::string_view inside) {
        size_t end = inside.starts_with('/') ? 1 : 0;
        while (end < inside.size() && !IsBlank(inside[end]) && inside[end] != '/') {
            ++end;
        }
        name = StringUtil::ToLower(inside.substr(0, end));
        rest = inside.substr(end);
    }

    std::string Attribute(std::string_view wanted) const {
        const std::string lower = StringUtil::ToLower(rest);
        for (size_t at = 0; (at = lower.find(wanted, at)) != lower.npos; ++at) {
            size_t value = at + wanted.size();
            if (at == 0 || !IsBlank(lower[at - 1]) || value >= rest.size() || rest[value] != '=') {
                continue;
            }
            ++value;
            const char quote = value < rest.size() ? rest[value] : '\0';
            if (quote == '"' || quote == '\'') {
                const size_t end = rest.find(quote, value + 1);
                return DecodeEntities(rest.substr(value + 1, end - value - 1));
            }
            const size_t end = rest.find_first_of(" \t\r\n", value);
            return DecodeEntities(rest.substr(value, end - value));
        }
        return "";
    }
};

class PageReader {
  public:
    explicit PageReader(const std::string& pageAddress) : address(pageAddress) {}

    std::vector<PageRow> Read(std::string_view html) {
        while (!html.empty()) {
            const size_t open = html.find('<');
            AddText(html.substr(0, open));
            html.remove_prefix(std::min(open, html.size()));
            if (html.size() > 1 && !StartsTag(html[1])) {
                row.text += '<';
                html.remove_prefix(1);
            } else if (html.starts_with("<!--")) {
                Skip(html, html.find("-->"), 3);
            } else if (!html.empty()) {
                const Tag tag(html.substr(1, std::min(html.find('>'), html.size()) - 1));
                Skip(html, html.find('>'), 1);
                Handle(tag);
                if (Has(Unreadable, tag.name)) {
                    SkipElement(html, tag.name);
                }
            }
        }
        EndRow();
        return std::move(rows);
    }

  private:
    static void Skip(std::string_view& html, size_t to, size_t size) {
        html.remove_prefix(to == html.npos ? html.size() : to + size);
    }

    static void SkipElement(std::string_view& html, const std::string& name) {
        size_t at = 0;
        while ((at = html.find("</", at)) != html.npos &&
               StringUtil::ToLower(html.substr(at + 2, name.size())) != name) {
            at += 2;
        }
        html.remove_prefix(std::min(at, html.size()));
    }

    // A link has a row of its own, on which the end of its sentence stays.
    void EndSentence(std::string_view& raw) {
        constexpr std::string_view Ends = ".,;:!?)";
        if (isBehindLink && !rows.empty() && !rows.back().address.empty()) {
            const size_t size = std::min(raw.find_first_not_of(Ends), raw.size());
            rows.back().text += raw.substr(0, size);
            raw.remove_prefix(size);
        }
        isBehindLink = false;
    }

    void AddText(std::string_view raw) {
        EndSentence(raw);
        for (const char c : raw) {
            if (!IsBlank(c)) {
                row.text += c;
            } else if (!row.text.empty() && row.text.back() != ' ') {
                row.text += ' ';
            }
        }
    }

    void EndRow() {
        while (row.text.ends_with(' ')) {
            row.text.pop_back();
        }
        if (!row.text.empty() && row.text != "•") {
            row.text = DecodeEntities(row.text);
            rows.push_back(row);
        }
        row.text.clear();
    }

    void Handle(const Tag& tag) {
        if (Has(Inline,
                tag.name.starts_with('/') ? std::string_view(tag.name).substr(1) : tag.name)) {
            return;
        }
        EndRow();
        const bool isHeading = tag.name.size() == 2 && tag.name[0] == 'h' && tag.name[1] != 'r';
        if (isHeading || tag.name.starts_with("/h")) {
            row.isHeading = isHeading;
        } else if (tag.name == "li") {
            row.text = "• ";
        } else if (tag.name == "/a") {
            isBehindLink = !row.address.empty();
            row.address.clear();
        } else if (tag.name == "a") {
            const std::string link = tag.Attribute("href");
            const std::string target = StringUtil::ToLower(tag.Attribute("target"));
            row.address = link.empty() ? "" : ResolveLink(address, link);
            row.target = target == "_blank" ? LinkTarget::None
                         : target.empty() || target == "_self" || target == "_top"
                             ? LinkTarget::Main
                             : LinkTarget::Other;
        }
    }

    const std::string& address;
    std::vector<PageRow> rows;
    PageRow row;  // the one that is being read
    bool isBehindLink = false;
};

}  // namespace

std::string ResolveLink(const std::string& page, const std::string& link) {
    const size_t colon = link.find_first_of(":/?#");
    if (colon != link.npos && link[colon] == ':') {
        return link;
    }
    const size_t host = page.find("//");
    if (host == page.npos) {
        return link;
    }
    if (link.starts_with("//")) {
        return page.substr(0, host) + link;
    }
    const std::string plain = page.substr(0, page.find_first_of("?#"));
    const size_t path = std::min(plain.find('/', host + 2), plain.size());
    if (link.starts_with('/')) {
        return plain.substr(0, path) + link;
    }
    if (link.starts_with('?') || link.starts_with('#')) {
        return plain + link;
    }
    return path == plain.size() ? plain + "/" + link : plain.substr(0, plain.rfind('/') + 1) + link;
}

std::vector<PageRow> ReadPage(std::string_view html, const std::string& address) {
    return PageReader(address).Read(html);
}

}  // namespace uikit
