#pragma once

#include <cstdint>
#include <functional>
#include <map>
#include <optional>
#include <string>
#include <string_view>

#include "framework/core/bytes/bytes.h"

namespace heron {

// Who asks the game's server, and where it is.
struct ServiceCaller {
    std::string base;  // the server's address; ends in a slash
    int clientNumber = 0;
    std::string userCode;  // the user's key to his own data: never log or show it
    std::string bundleId;
    std::map<std::string, int, std::less<>> callCodes;  // by the name of a call

    // Leads a call to another place of the server: gets its address, without the query, and gives
    // the new one. Empty: none is led anywhere.
    std::function<std::string(const std::string& address)> rewrite{};
};

// Writes the addresses of calls. A call is written like `records&m=r`, or with its full address.
// What it asks travels as one hidden parameter with digests behind it, so that the server finds
// damage.
class ServiceAddress {
  public:
    // The address in the settings, made whole: with scheme and final slash. std::invalid_argument
    // when it is none, or none that may be asked.
    static std::string Normalize(std::string_view typed);

    // One parameter; nothing for an empty value.
    static std::string Param(std::string_view name, std::string_view value);
    static std::string Param(std::string_view name, int64_t value);

    // Empty when the call cannot be asked for.
    static std::string Compose(const ServiceCaller& caller, std::string_view call,
                               const std::optional<Bytes>& body = {});

    // The address of a call with its query in the open, for those who receive or note calls.
    // std::invalid_argument for one that was not made here.
    static std::string Open(std::string_view address);
};

}  // namespace heron
