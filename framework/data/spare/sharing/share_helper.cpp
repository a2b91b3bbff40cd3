#include "framework/data/spare/sharing/share_helper.h"

#include <filesystem>
#include <utility>

#include "framework/core/program/debug_log.h"
#include "framework/core/text/text_util.h"
#include "framework/data/text/text_service.h"
#include "framework/input/view_manager.h"
#include "framework/render/windows/window_manager.h"
#include "platform/bridge/platform_service.h"
#include "platform/engine/coroutine.h"

namespace heron {

namespace {

constexpr int LongestWait = 200;  // frames for the picture's file

std::string Localize(const std::string& text) {
    return text.empty() ? text : TextUtil::Replace(TextService::GetText(text), "\\n", "\n");
}

// The file may come a little later than the news of it.
engine::Coroutine WaitAndShare(std::string text, std::string url, std::string picture) {
    std::error_code ignored;
    for (int i = 0; i < LongestWait && !std::filesystem::exists(picture, ignored); ++i) {
        co_await engine::NextFrame();
    }
    const bool isThere = std::filesystem::exists(picture, ignored);
    PlatformService::ShareWithLine(text, url, isThere ? picture : "");
}

}  // namespace

void ShareHelper::ShareText(const std::string& text, const std::string& url) {
    PlatformService::ShareWithLine(Localize(text), url, "");
}

void ShareHelper::ShareWithCapture(const std::string& text, const std::string& url,
                                   std::function<void()> taken) {
    WindowManager* windows = WindowManager::Instance();
    if (!windows || windows->IsCapturing()) {
        return;
    }
    PlatformService::ClearCaptureDirectory();
    CaptureRequest request;
    request.formats = {std::to_string(PlatformService::GetScreenWidth()) + ":" +
                       std::to_string(ViewManager::GetCurrent().GetViewHeight()) + ",-share"};
    request.done = [text = Localize(text), url,
                    taken = std::move(taken)](const std::vector<std::string>& pictures) {
        if (taken) {
            taken();
        }
        if (!pictures.empty()) {
            DebugLog::Log("shares " + pictures.front(), "ShareHelper");
            engine::StartCoroutine(WaitAndShare(text, url, pictures.front()));
        }
    };
    windows->StartCapture(std::move(request));
}

}  // namespace heron
