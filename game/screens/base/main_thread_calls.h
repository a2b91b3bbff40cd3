#pragma once

#include <string>

namespace heron {

// For the game's threads: what only the main thread can do. The caller waits for it, and gets its
// errors.
class MainThreadCalls {
  public:
    static bool AskOnMainThread(const std::string& question);  // yes or no
    static void ShareText(const std::string& text, const std::string& url);
    // What the windows do at the end of each frame, now. Its errors only go into the log.
    static void RunFrameEnd();
};

}  // namespace heron
