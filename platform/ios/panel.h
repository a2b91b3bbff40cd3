#pragma once

#include <array>
#include <cstdint>
#include <memory>
#include <optional>
#include <string>
#include <string_view>

#include "platform/uikit/alert_view.h"

// The plugin's classes keep the phone's way of naming: lower-case operations, fields with an
// underscore behind them.

namespace heron {

// Asks for one line of text, such as a shop's name. Whatever cannot be accepted is refused with a
// message, and the question comes again with the text as it was typed.
class Panel {
  public:
    static Panel& getInstance();

    void show(const std::string& title, const std::string& text, int32_t mode, int32_t maxLength,
              bool japanese);
    bool buttonPressed() const { return buttonPressed_; }
    const std::optional<std::string>& getResult() const { return result_; }

    static int32_t getStringLength(std::string_view text);  // a wide character counts 2
    static int32_t getStringWidth(std::string_view text);   // points
    static std::string removeEmoji(std::string_view text);

  private:
    enum class Refusal { None, TooLong, Forbidden, Empty };

    void clickedButtonAtIndex(int index);
    void accept(const std::string& text);
    void refuse(Refusal why, const std::string& text);
    Refusal check(const std::string& text) const;
    std::string refusalText(Refusal why) const;
    std::string say(const std::string& english, const std::string& inJapanese) const;

    std::string lbl1_;
    std::string message_;
    int32_t mode_ = 0;       // 0: digits only
    int32_t maxLength_ = 0;  // narrow characters
    int32_t maxWidth_ = 0;   // points, for texts that are not Japanese
    const std::array<std::string, 6> prohibition_{"/", "|", "<", ">", "¥", ","};
    bool japanese_ = false;
    bool buttonPressed_ = false;
    std::optional<std::string> result_;
    std::string defaultText_;   // as it stood in the field at first
    std::string originalText_;  // as the caller gave it
    std::weak_ptr<uikit::AlertView> alert_;
};

}  // namespace heron
