#include "framework/data/text/terms.h"

#include <algorithm>
#include <stdexcept>

#include "framework/core/text/string_util.h"
#include "framework/core/text/text_util.h"
#include "framework/core/values/boxed_value.h"
#include "framework/data/codec/data_format_exception.h"

namespace heron {

namespace {

// Takes what stands before the next comma, and the comma, off the line.
std::string_view TakeField(std::string_view& line) {
    const size_t comma = line.find(',');
    if (comma == std::string_view::npos) {
        throw std::invalid_argument("a field is missing");
    }
    const std::string_view field = line.substr(0, comma);
    line.remove_prefix(comma + 1);
    return field;
}

size_t ReadPlace(std::string_view text) {
    const int32_t place = IntValue::Parse(text);
    if (place < 0) {
        throw std::invalid_argument("a place is negative");
    }
    return static_cast<size_t>(place);
}

void ReadLine(std::string_view line, Terms& terms, Term*& last) {
    const std::string_view id = TakeField(line);
    const std::string_view category = TakeField(line);
    const std::string_view cells = TakeField(line);
    if (!id.empty()) {
        last = &terms[IntValue::Parse(id)];
        *last = {StringUtil::ToLower(category), {}, {}};
        for (const std::string& cell : TextUtil::SplitPlain(cells, "&")) {
            const size_t dash = std::min(cell.find('-'), cell.size() - 1);
            last->cells.push_back(
                {ReadPlace(cell.substr(0, dash)), ReadPlace(cell.substr(dash + 1))});
        }
    } else if (!last) {
        throw std::invalid_argument("the first text has no number");
    }
    last->sources.emplace_back(line);
}

}  // namespace

Terms ReadTerms(std::string_view text) {
    Terms terms;
    Term* last = nullptr;
    int number = 0;
    for (const std::string& line : TextUtil::SplitLines(text)) {
        number++;
        if (line.empty()) {
            continue;
        }
        try {
            ReadLine(line, terms, last);
        } catch (const std::logic_error& error) {
            throw DataFormatException("line " + IntValue::ToString(number) + ": " + error.what());
        }
    }
    return terms;
}

}  // namespace heron
