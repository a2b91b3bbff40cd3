#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <string>

namespace heron {

class NativeDialogRequest;

// The flag of the button that changes nothing, for each type of message box.
constexpr int32_t SafeAnswer(int32_t type) {
    return type == 3 || type == 5 ? 8 : type == 4 ? 2 : 1;
}

// What the way to the device needs to know of the game above it. The owners fill it at start,
// before other threads run; until then the answers here hold.
struct PlatformHooks {
    std::function<void()> resetPendingInput = [] {};
    std::function<float()> displayScale = [] { return 100.0f; };  // percent
    std::function<std::string()> dataPath = [] { return "."; };

    // Shows a message box of the game's and answers its flags: 1 OK, 2 CANCEL, 4 YES, 8 NO.
    std::function<int32_t(int32_t type, const std::string& title, const std::string& message)>
        messageBox =
            [](int32_t type, const std::string&, const std::string&) { return SafeAnswer(type); };

    // The request whose dialog is open; null when there is none.
    std::function<std::shared_ptr<NativeDialogRequest>()> activeDialog = [] { return nullptr; };

    static PlatformHooks& Get();
};

}  // namespace heron
