#include "game/screens/main_thread_calls.h"

#include "framework/core/threads/dispatcher.h"
#include "framework/input/message_dialog.h"
#include "platform/bridge/native_bridge.h"

namespace heron {

bool MainThreadCalls::AskOnMainThread(const std::string& question) {
    return Dispatcher::InvokeFunc([&] {
        MessageDialog dialog(MessageDialog::YesNo, "");
        dialog.SetMessage(question);
        return dialog.Show() == MessageDialog::Yes;
    });
}

void MainThreadCalls::ShareText(const std::string& text, const std::string& url) {
    Dispatcher::Invoke([&] { NativeBridge::shareText(text, url); }, true);
}

}  // namespace heron
