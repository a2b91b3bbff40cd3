#include "game/screens/online/web_account.h"

#include <vector>

#include "framework/core/program/framework_config.h"
#include "framework/core/text/url_encoder.h"
#include "framework/core/threads/dispatcher.h"
#include "framework/data/codec/base64_util.h"
#include "framework/input/online/device_id_service.h"
#include "framework/input/online/online_service.h"
#include "framework/input/online/online_texts.h"
#include "platform/bridge/platform_service.h"

namespace heron {

namespace {

const OnlineService& Service() {
    if (const OnlineService* const service = OnlineService::Instance()) {
        return *service;
    }
    throw RequestFailed("the online part is off");
}

std::string FormAddress(const char* form) {
    return Service().GetBaseUrl() + std::string(online_texts::FormFolder) + form;
}

std::string AccountKey() {
    return Dispatcher::InvokeFunc(DeviceIdService::GetCode);
}

std::string Device() {
    return "&c=" + UrlEncoder::Encode(DeviceIdService::GetDeviceId());
}

}  // namespace

std::string WebAccount::FetchToken(int step, std::string_view tag, const std::string& value) {
    WebRequestClient::Fields fields{{"p1", value}, {"p2", std::string(tag)}};
    if (tag == "user") {  // everybody may know the number, so the secret code goes along
        fields.emplace_back("p3", Service().GetUserCode());
    }
    std::string token = WebRequestClient::PostForm(FormAddress("token"), fields);
    if (!DeviceIdService::IsToken(token)) {
        throw StepFailed(step, "the server gives no token for the " + std::string(tag));
    }
    return token;
}

std::string WebAccount::FetchAccountToken(int step) {
    return FetchToken(step, "account", AccountKey());
}

std::string WebAccount::FetchGameToken(int step, std::string_view tag) {
    return FetchToken(step, tag, std::to_string(FrameworkConfig::gameNumber));
}

bool WebAccount::IsLinked() {
    return DeviceIdService::HasCode();
}

void WebAccount::Unlink() {
    DeviceIdService::SetCode("");
}

std::string WebAccount::FetchLinkPage() {
    if (!DeviceIdService::FetchCode()) {
        return FetchNewPage();
    }
    const std::string account = FetchAccountToken(1);
    const std::string game = FetchGameToken(2);
    return Service().GetWebBaseUrl() + "link?a=" + account + "&b=" + game + Device() +
           "&d=" + FetchToken(3, "user", Service().GetUserNumber());
}

std::string WebAccount::FetchNewPage() {
    const std::string game = FetchGameToken(11);
    return Service().GetWebBaseUrl() + "new?b=" + game + Device() +
           "&d=" + FetchToken(12, "user", Service().GetUserNumber());
}

std::string WebAccount::Sync(const Bytes& payload) {
    return WebRequestClient::PostForm(FormAddress("sync"), {{"sv", "shop"},
                                                            {"mk", "sync"},
                                                            {"ak", AccountKey()},
                                                            {"pl", Base64Util::Encode(payload)}});
}

std::string WebAccount::FetchOwnPage() {
    const std::string device = Dispatcher::InvokeFunc(PlatformService::GetOSVersionText);
    const std::string version = std::to_string(Service().GetClientNumber());
    const std::string token = WebRequestClient::PostForm(
        FormAddress("link"),
        {{"sv", "shop"}, {"mk", "link"}, {"ak", AccountKey()}, {"dv", device}, {"vr", version}});
    if (!DeviceIdService::IsToken(token)) {
        throw RequestFailed("the server gives no token for the account's page");
    }
    return Service().GetWebBaseUrl() + "account?t=" + token + "&v=" + UrlEncoder::Encode(device) +
           "&r=" + version;
}

}  // namespace heron
