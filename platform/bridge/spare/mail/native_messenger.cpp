#include "platform/bridge/native_bridge.h"
#include "platform/bridge/on_main.h"
#include "platform/bridge/platform_service.h"
#include "platform/ios/plugin_api.h"

namespace heron {

void NativeBridge::shareWithLine(const std::string& text, const std::string& url,
                                 const std::string& imagePath) {
    ::shareWithLine(text.c_str(), url.c_str(), imagePath.c_str());
}

void PlatformService::ShareWithLine(const std::string& text, const std::string& url,
                                    const std::string& imagePath) {
    OnMain([&] { NativeBridge::shareWithLine(text, url, imagePath); });
}

}  // namespace heron
