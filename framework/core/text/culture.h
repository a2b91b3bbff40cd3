#pragma once

#include <string>
#include <string_view>

namespace heron {

// A language (lower case) and a region (upper case, may be empty): en-US, ja.
struct Culture {
    std::string language;
    std::string region;

    // Takes the two parts of a name like "en-US".
    static Culture Parse(std::string_view name);
    std::string Name() const;
    bool operator==(const Culture&) const = default;

    // The player's culture. Made from the device's preferred language on first use, unless Choose
    // came before; both may be called from any thread.
    static Culture Current();

    // Makes the current culture anew from the player's stored choice; an empty one leaves it to the
    // device.
    static void Choose(std::string_view preference);
};

}  // namespace heron
