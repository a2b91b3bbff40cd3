#include "game/screens/online/letter.h"

#include <algorithm>
#include <stdexcept>

#include "framework/core/program/framework_config.h"
#include "framework/core/text/text_util.h"
#include "framework/core/text/utf8.h"
#include "framework/core/values/boxed_value.h"
#include "framework/input/online/online_texts.h"
#include "framework/input/online/web_request_client.h"
#include "game/data/shop_text.h"

namespace heron {

namespace {

using namespace online_texts;

constexpr size_t MostListed = 10000;
constexpr size_t LongestText = 4000;  // bytes

std::vector<std::string> Lines(const std::string& answer) {
    std::vector<std::string> lines = TextUtil::SplitPlain(answer, LineSeparator);
    lines.resize(std::min(lines.size(), MostListed));
    std::erase(lines, "");
    return lines;
}

}  // namespace

Letter::Letter(uint8_t itsFlags, std::string_view code, std::string_view itsSender)
    : flags(itsFlags), sender(itsSender) {
    const std::string prefix = std::string(RecordTable) + std::string(KeySeparator) +
                               std::to_string(FrameworkConfig::gameNumber) +
                               std::string(KeySeparator);
    key = code.starts_with(prefix) ? std::string(code) : prefix + std::string(code);

    std::vector<std::string> pieces = TextUtil::SplitPlain(code, KeySeparator);
    pieces.resize(std::max<size_t>(pieces.size(), 1));
    const auto mark = std::ranges::find_if(pieces, [](const std::string& piece) {
        return piece.starts_with(MarkedPiece) || piece.starts_with(UnmarkedPiece);
    });
    isMarked = mark != pieces.end() && mark->starts_with(MarkedPiece);
    group = pieces[0];
    if (mark - pieces.begin() >= 2) {
        item = pieces[1];
        itemCount = item == YesPiece ? 1 : IntValue::ParseOr(item, 0);
    }
    if (pieces.size() >= 4) {
        series = TextUtil::Join({pieces[0], pieces[1], pieces[2]}, KeySeparator);
        part = IntValue::ParseOr(pieces[3], -1);
    }
}

// Lines of key, source, time, text, state and long text. In the last one \n stands for a new page.
LetterContent::List LetterContent::Parse(const std::string& answer) {
    List all;
    for (const std::string& line : Lines(answer)) {
        std::vector<std::string> fields = TextUtil::SplitPlain(line, FieldSeparator);
        fields.resize(std::max<size_t>(fields.size(), 6));
        try {
            all[fields[0]] = {fields[1], LongValue::Parse(fields[2]), CleanText(fields[3]),
                              CleanText(TextUtil::Replace(fields[5], "\\n", "\n")),
                              fields[4] != OpenState};
        } catch (const std::logic_error&) {
            throw RequestFailed("a letter without a date");
        }
    }
    return all;
}

std::string LetterContent::CleanText(std::string text) {
    text.resize(std::min(text.size(), LongestText));
    text = Utf8::Decode(AsBytes(text));
    std::erase_if(text, [](char c) { return static_cast<uint8_t>(c) < ' ' && c != '\n'; });
    return text.empty() ? text : text + NameMark;
}

LetterGoods LetterGoods::Parse(const std::string& answer) {
    LetterGoods goods;
    for (const std::string& line : Lines(answer)) {
        const size_t comma = std::min(line.find(','), line.size());
        const std::string name = line.substr(0, comma);
        const std::string value = line.substr(std::min(comma + 1, line.size()), LongestText);
        if (name == CommandPiece) {
            goods.commands.push_back(value);
        } else {
            goods.letters[name] = value;
        }
    }
    return goods;
}

}  // namespace heron
