#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "framework/core/threads/job.h"
#include "platform/engine/coroutine.h"

namespace heron {

// What links this installation to an account on the web: its own id, and the key of the account.
// Both are secret enough to be neither logged nor shown. From any thread, if not said otherwise.
class DeviceIdService {
  public:
    static std::string GetDeviceId();  // made on first use
    static std::string GetCode();      // the account's key; empty without one
    static bool HasCode() { return !GetCode().empty(); }
    static void SetCode(const std::string& code);  // an empty one forgets it

    // Asks the server for the key and keeps it. For jobs; on the main thread std::logic_error.
    static bool FetchCode();

    // Asks for a page of this title and opens it. Main thread.
    static void StartPageFlow();

    // --- Forms of the game's server, on the main thread ---

    // Sends the values as a form: p1, p2 and so on. The job gives the server's key or token, and an
    // empty text when anything went wrong. Null while the online part is off.
    static std::shared_ptr<Job<std::string>> AskForToken(std::string_view form,
                                                         const std::vector<std::string>& values);

    // 1 to 64 letters, digits, `_` and `-`: else a text is no key, whoever sent it.
    static bool IsToken(std::string_view text);

  private:
    static engine::Coroutine OpenPage();
};

}  // namespace heron
