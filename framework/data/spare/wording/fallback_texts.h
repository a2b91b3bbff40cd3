#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

namespace heron {

// Words for texts that a language does not know, such as those of a server or of a table that came
// later than its pack. What the language knows comes first, and English needs none.
class FallbackTexts {
  public:
    struct Row {
        std::string text, shown;
    };
    // A line's end may be written as \n.
    explicit FallbackTexts(std::vector<Row> itsRows);

    // As those of TextService.
    std::string Lookup(const std::string& text) const;
    std::string GetText(const std::string& text, std::string_view values) const;
    std::string GetTextInt(const std::string& text, int64_t value) const;

  private:
    std::vector<Row> rows;
};

}  // namespace heron
