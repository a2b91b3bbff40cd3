#include "framework/data/spare/wording/fallback_texts.h"

#include <algorithm>
#include <utility>

#include "framework/core/text/text_util.h"
#include "framework/data/text/text_service.h"

namespace heron {

namespace {

std::string WithLines(std::string_view text) {
    return TextUtil::Replace(text, "\\n", "\n");
}

}  // namespace

FallbackTexts::FallbackTexts(std::vector<Row> itsRows) : rows(std::move(itsRows)) {
    for (auto& [text, shown] : rows) {
        text = WithLines(text);
        shown = WithLines(shown);
    }
}

std::string FallbackTexts::Lookup(const std::string& text) const {
    const std::string known = TextService::Lookup(text);
    const std::string wanted = WithLines(text);
    if (known != wanted || TextService::IsSecondLanguageShown()) {
        return known;
    }
    const auto row = std::ranges::find(rows, wanted, &Row::text);
    return row == rows.end() ? known : row->shown;
}

std::string FallbackTexts::GetText(const std::string& text, std::string_view values) const {
    return TextService::GetText(Lookup(text), values);
}

std::string FallbackTexts::GetTextInt(const std::string& text, int64_t value) const {
    return TextService::GetTextInt(Lookup(text), value);
}

}  // namespace heron
