#include "framework/data/text/term_references.h"

#include <algorithm>
#include <stdexcept>
#include <string_view>
#include <utility>

#include "framework/core/text/string_util.h"
#include "framework/core/text/text_util.h"
#include "framework/core/values/boxed_value.h"
#include "framework/data/codec/data_format_exception.h"

namespace heron {

namespace {

constexpr size_t LongestText = 4000;  // bytes; a few lines of text could otherwise fill the memory
constexpr size_t LargestPack = 1 << 24;  // bytes of memory, many times what all texts need
constexpr std::string_view Call = "term(";

bool IsReference(std::string_view text) {
    return text.size() > 1 && text[0] == '@' &&
           text.find_first_not_of("0123456789", 1) == std::string_view::npos;
}

std::string CutOut(const TermTexts& texts, std::string_view arguments) {
    const std::vector<std::string> fields = TextUtil::SplitFields(arguments, ",");
    const std::string& text = texts.at(IntValue::Parse(fields.at(0))).at(0);
    const int length = StringUtil::Length(text);
    const int wanted = IntValue::Parse(fields.at(1));
    const int start = fields[1].starts_with('-') ? length + wanted : wanted - 1;
    if (fields.size() < 3) {
        return StringUtil::SubstringFrom(text, start);
    }
    const int count = IntValue::Parse(fields[2]);
    return StringUtil::Substring(text, start,
                                 fields[2].starts_with('-') ? length - start + count : count);
}

// Takes the piece up to `end` off the expression.
std::string_view TakePiece(std::string_view& expression, size_t start, char end) {
    const size_t close = expression.find(end, start);
    if (close == std::string_view::npos) {
        throw std::invalid_argument("a piece has no end");
    }
    const std::string_view piece = expression.substr(start, close - start);
    expression.remove_prefix(close + 1);
    return piece;
}

std::string Evaluate(const TermTexts& texts, std::string_view expression) {
    constexpr std::string_view WideBlank = "\u3000";
    std::string result;
    while (!expression.empty()) {
        if (expression[0] == '=' || expression[0] == ' ') {
            expression.remove_prefix(1);
        } else if (expression.starts_with(WideBlank)) {
            expression.remove_prefix(WideBlank.size());
        } else if (expression[0] == '\'') {
            result += TakePiece(expression, 1, '\'');
        } else if (StringUtil::ToLower(expression.substr(0, Call.size())) == Call) {
            result += CutOut(texts, TakePiece(expression, Call.size(), ')'));
        } else {
            throw std::invalid_argument("neither a text nor a term");
        }
        if (result.size() > LongestText) {
            throw std::out_of_range("too long");
        }
    }
    return result;
}

}  // namespace

void ResolveReferences(TermTexts& texts) {
    size_t size = 0;
    for (auto& [id, own] : texts) {
        std::vector<std::string> resolved;
        const auto add = [&](const std::string& text) {
            resolved.push_back(text.starts_with('=') ? Evaluate(texts, text) : text);
            size += sizeof(text) + resolved.back().size();
            if (size > LargestPack) {  // a long text may stand for many others
                throw DataFormatException("This language file is too long.");
            }
        };
        try {
            for (const std::string& text : own) {
                if (!IsReference(text)) {
                    add(text);
                } else if (const auto other = texts.find(IntValue::Parse(text.substr(1)));
                           other != texts.end()) {
                    std::ranges::for_each(other->second, add);
                }
            }
        } catch (const std::logic_error&) {
            throw DataFormatException("This language file has a mistake in text " +
                                      IntValue::ToString(id));
        }
        own = std::move(resolved);
    }
    std::erase_if(texts, [](const auto& term) { return term.second.empty(); });
}

}  // namespace heron
