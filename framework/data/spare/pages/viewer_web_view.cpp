#include "framework/data/spare/pages/viewer_web_view.h"

#include <utility>

#include "framework/core/program/debug_log.h"
#include "framework/core/threads/dispatcher.h"
#include "framework/render/windows/window_manager.h"
#include "platform/bridge/editor_tool_bridge.h"
#include "platform/bridge/fixed_texts.h"

namespace heron {

namespace {

using Events = WebBackEnd::Events;

constexpr size_t LongestMessage = 1 << 20;  // bytes
constexpr int64_t Look = 10;                // ms between two looks at the output

std::string KeyText(Argb key) {
    const engine::Color8 color = ToColor8(key);
    return std::to_string(color.r) + "," + std::to_string(color.g) + "," + std::to_string(color.b);
}

void Tell(const Events& events, const std::string& message) {
    const std::string text = message.substr(1);
    switch (message[0]) {
        case '0':
            return events.failed(text);
        case '1':
            return events.loaded(text);
        case '2':
            return events.message(text);
        default:
            return;
    }
}

void ReadMessages(ToolProcess& tool, const std::weak_ptr<const Events>& events) {
    std::string waiting;
    while (const auto more = tool.Read(0)) {
        waiting += *more;
        for (size_t end; (end = waiting.find('\0')) != waiting.npos; waiting.erase(0, end + 1)) {
            if (end == 0) {
                continue;
            }
            const auto tell = [events, message = waiting.substr(0, end)] {
                if (const auto live = events.lock()) {
                    Tell(*live, message);
                }
            };
            Dispatcher::Invoke(tell, false);
        }
        if (waiting.size() > LongestMessage) {
            DebugLog::WriteNative("the page's viewer says too much");
            return;
        }
        WorkerThread::SleepMs(more->empty() ? Look : 0);
    }
}

}  // namespace

ViewerWebView::ViewerWebView(Events itsEvents, Argb itsKey, bool modal)
    : events(std::make_shared<Events>(std::move(itsEvents))), key(itsKey), isModal(modal) {}

ViewerWebView::~ViewerWebView() {
    events = nullptr;  // the wait for the reader serves what it has still to tell
    if (tool) {
        tool->End();
    }
    if (hasPaused && WindowManager::Instance()) {
        WindowManager::Instance()->SetPaused(false);
    }
}

bool ViewerWebView::Load(const std::string& url) {
    std::function<void()> exited;
    if (isModal) {
        exited = [weak = std::weak_ptr(events)] {
            if (const auto live = weak.lock()) {
                live->closed();
            }
        };
    }
    EditorToolBridge::SetProcess(nullptr);
    EditorToolBridge::Run(
        {std::string(fixed_texts::WebCommand), isModal ? "1" : "0", KeyText(key), url},
        std::move(exited));
    tool = EditorToolBridge::GetProcess();
    if (!tool) {
        const std::shared_ptr<const Events> live = events;
        live->failed("there is no viewer");
        return true;
    }
    WindowManager* windows = WindowManager::Instance();
    if (isModal && windows && !windows->IsPaused()) {
        windows->SetPaused(true);
        hasPaused = true;
    }
    reader = std::make_unique<WorkerThread>(
        [shown = tool, weak = std::weak_ptr(events)] { ReadMessages(*shown, weak); });
    reader->Start();
    return true;
}

}  // namespace heron
