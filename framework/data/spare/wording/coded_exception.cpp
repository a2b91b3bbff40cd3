#include "framework/data/spare/wording/coded_exception.h"

#include <algorithm>
#include <array>
#include <utility>

#include "framework/core/values/boxed_value.h"
#include "framework/data/text/text_service.h"

namespace heron {

namespace {

// These come from the way to the server, all others from the server itself.
constexpr std::array ConnectionCodes = {107, 180, 190, 200, 210, 220, 230};

std::string DescribeStatus(int status, const std::string& message) {
    const bool isConnection =
        std::find(ConnectionCodes.begin(), ConnectionCodes.end(), status) != ConnectionCodes.end();
    return TextService::GetText(isConnection ? "Connection error" : "Server error") + " (" +
           IntValue::ToString(status) + "): " + message;
}

}  // namespace

CodedException::CodedException(int itsCode, const std::string& message, std::string textForPlayer,
                               const std::exception* cause)
    : std::runtime_error(cause ? cause->what() : message),
      code(itsCode),
      displayText(std::move(textForPlayer)) {}

CodedException::CodedException(int itsCode, const std::string& message, const std::exception* cause)
    : CodedException(itsCode, message,
                     TextService::GetText(itsCode == 0 ? "Notice" : "Error") + ": " + message,
                     cause) {}

StatusCodeException::StatusCodeException(int status, const std::string& message,
                                         const std::exception* cause)
    : CodedException(status, message, DescribeStatus(status, message), cause) {}

}  // namespace heron
