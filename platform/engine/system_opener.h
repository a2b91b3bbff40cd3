#pragma once

#include <functional>
#include <string>
#include <vector>

namespace engine {

// The only way from the game to other programs: hands an address to the desktop.
class SystemOpener {
  public:
    // Starts the desktop's opener for http and https; other addresses are only recorded. False when
    // the desktop has none. Throws std::invalid_argument on an address that is longer than 2048
    // bytes or holds a space, a control character or a byte beyond ASCII.
    static bool Open(const std::string& address);

    // Once a frame: looks whether an opener has given up, as it does without a browser.
    static void Step();
    static inline std::function<void()> gaveUp;  // told of it

    static inline bool openAddresses = true;  // off: every address is only recorded

    static std::vector<std::string> Opened();  // all addresses since the start
    static void ForgetOpened();
};

}  // namespace engine
