#pragma once

#include <exception>
#include <stdexcept>
#include <string>

namespace heron {

// An error with a number, and with a text for the player beside the one for the log. An error that
// was caused by another one tells what that says.
class CodedException : public std::runtime_error {
  public:
    CodedException(int itsCode, const std::string& message, std::string textForPlayer,
                   const std::exception* cause = nullptr);

    // The text for the player is the message, with a word in front of it that says what it is.
    CodedException(int itsCode, const std::string& message, const std::exception* cause = nullptr);

    int GetCode() const { return code; }
    const std::string& GetDisplayText() const { return displayText; }

  private:
    int code;
    std::string displayText;
};

// An answer with a status number that means failure. The player reads the number too.
class StatusCodeException : public CodedException {
  public:
    StatusCodeException(int status, const std::string& message,
                        const std::exception* cause = nullptr);
};

}  // namespace heron
