#pragma once

#include <string>

namespace heron {

// For the game's threads: what only the main thread can do. The caller waits for it, and gets its
// errors.
class MainThreadCalls {
  public:
    static bool AskOnMainThread(const std::string& question);  // yes or no
    static void ShareText(const std::string& text, const std::string& url);
};

}  // namespace heron
