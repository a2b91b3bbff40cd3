#include "framework/data/text/pack_lines.h"

#include <algorithm>
#include <optional>

#include "framework/core/text/text_util.h"

namespace heron {

namespace {

class PackLineReader {
  public:
    explicit PackLineReader(std::string_view file) : rest(file) {
        if (constexpr std::string_view ByteOrderMark = "\uFEFF"; rest.starts_with(ByteOrderMark)) {
            rest.remove_prefix(ByteOrderMark.size());
        }
        FindColumns();
    }

    std::vector<PackLine> ReadAll() {
        std::vector<PackLine> lines;
        while (!rest.empty()) {
            PackLine line{TakeField(true), {}};
            if (TakeSeparator()) {
                line.value = TakeField(hasRemarks);
                lines.push_back(std::move(line));
            }
            while (TakeSeparator()) {
                TakeField(true);
            }
            TakeLineEnd();
        }
        return lines;
    }

  private:
    // The line #app tells, since its value is a number: a separator behind that begins a remark.
    // Some spreadsheets leave out what is empty, also there. But only they write semicolons and
    // tabs, and put a text with such a letter in quotes, so there may be a remark behind any text.
    void FindColumns() {
        const size_t start = std::min(rest.find("#app"), rest.size());
        const std::string_view line = rest.substr(start, rest.find('\n', start) - start);
        const size_t end = line.find_first_of(",;\t");
        if (end != std::string_view::npos) {
            separator = line[end];
            hasRemarks =
                separator != ',' || line.find(separator, end + 1) != std::string_view::npos;
        }
    }

    bool IsEnd(size_t place) const {
        return place >= rest.size() || rest[place] == separator || rest[place] == '\n' ||
               rest.substr(place).starts_with("\r\n");
    }

    // Whoever writes by hand may leave out the quotes around a text with commas. So what has no
    // column behind it goes on to the end of the line.
    std::string TakeField(bool endsAtSeparator) {
        if (const std::optional<std::string> quoted = TakeQuoted()) {
            return *quoted;
        }
        size_t end = 0;
        while (!IsEnd(end) || (!endsAtSeparator && end < rest.size() && rest[end] == separator)) {
            end++;
        }
        const std::string_view field = rest.substr(0, end);
        rest.remove_prefix(end);
        const bool isQuoted = field.size() > 1 && field.starts_with('"') && field.ends_with('"');
        return isQuoted ? TextUtil::Replace(field.substr(1, field.size() - 2), "\"\"", "\"")
                        : std::string(field);
    }

    // Nothing when there are quotes in it that are not doubled, as people write them.
    std::optional<std::string> TakeQuoted() {
        if (!rest.starts_with('"')) {
            return std::nullopt;
        }
        std::string field;
        for (size_t i = 1; i < rest.size(); i++) {
            if (rest[i] == '\n') {
                field += "\\n";
            } else if (rest[i] != '"') {
                field += rest[i];
            } else if (rest.substr(i + 1).starts_with('"')) {
                field += rest[i++];
            } else if (IsEnd(i + 1)) {
                rest.remove_prefix(i + 1);
                return TextUtil::Replace(field, "\r\\n", "\\n");
            } else {
                break;
            }
        }
        return std::nullopt;
    }

    bool TakeSeparator() {
        const bool isThere = rest.starts_with(separator);
        rest.remove_prefix(isThere ? 1 : 0);
        return isThere;
    }

    void TakeLineEnd() { rest.remove_prefix(std::min(rest.find('\n'), rest.size() - 1) + 1); }

    std::string_view rest;
    char separator = ',';
    bool hasRemarks = false;
};

}  // namespace

std::vector<PackLine> ReadPackLines(std::string_view file) {
    return PackLineReader(file).ReadAll();
}

}  // namespace heron
