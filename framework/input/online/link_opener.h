#pragma once

#include <functional>
#include <string>

namespace heron {

// The way out of the game to pages in the player's browser. From any thread.
class LinkOpener {
  public:
    // Opens a page, in the player's language. A link to another title of the maker's leads to the
    // page that suits him. False when nothing was opened: only http and https addresses are, and
    // only where the desktop can. That it has no browser comes out later: see SystemOpener.
    static bool Open(const std::string& address);

    // Told before a page opens, on the main thread. The windows lie below.
    static inline std::function<void(const std::string& address)> opening;

    // Pages of the game's server; empty while the online part is off.
    static std::string HelpPage() { return Page("help"); }
    static std::string NewsPage() { return Page("news"); }
    static std::string LanguagePage();
    static std::string Page(const std::string& name);
};

}  // namespace heron
