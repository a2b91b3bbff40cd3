#include "game/screens/online/web_account.h"

#include <vector>

#include "framework/core/program/framework_config.h"
#include "framework/core/text/url_encoder.h"
#include "framework/core/threads/dispatcher.h"
#include "framework/data/codec/base64_util.h"
#include "framework/input/online/device_id_service.h"
#include "framework/input/online/online_service.h"
#include "framework/input/online/online_texts.h"
#include "framework/render/store/web_request_client.h"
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

// A token for a page, already fit for its address. `what` is for the log.
std::string FetchToken(const char* form, const WebRequestClient::Fields& fields, const char* what) {
    const std::string token = WebRequestClient::PostForm(FormAddress(form), fields);
    if (!DeviceIdService::IsToken(token)) {
        throw RequestFailed(std::string("the server gives no token for the ") + what);
    }
    return token;
}

std::string FetchGameToken() {
    return FetchToken(
        "token", {{"p1", std::to_string(FrameworkConfig::gameNumber)}, {"p2", "game"}}, "game");
}

// Everybody may know the number, so the secret code goes along.
std::string FetchUserToken() {
    return FetchToken(
        "token",
        {{"p1", Service().GetUserNumber()}, {"p2", "user"}, {"p3", Service().GetUserCode()}},
        "player");
}

std::string AccountKey() {
    return Dispatcher::InvokeFunc(DeviceIdService::GetCode);
}

std::string Device() {
    return "&c=" + UrlEncoder::Encode(DeviceIdService::GetDeviceId());
}

}  // namespace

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
    const std::string account =
        FetchToken("token", {{"p1", AccountKey()}, {"p2", "account"}}, "account");
    const std::string game = FetchGameToken();
    return Service().GetWebBaseUrl() + "link?a=" + account + "&b=" + game + Device() +
           "&d=" + FetchUserToken();
}

std::string WebAccount::FetchNewPage() {
    const std::string game = FetchGameToken();
    return Service().GetWebBaseUrl() + "new?b=" + game + Device() + "&d=" + FetchUserToken();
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
    const std::string token = FetchToken(
        "link",
        {{"sv", "shop"}, {"mk", "link"}, {"ak", AccountKey()}, {"dv", device}, {"vr", version}},
        "account's page");
    return Service().GetWebBaseUrl() + "account?t=" + token + "&v=" + UrlEncoder::Encode(device) +
           "&r=" + version;
}

}  // namespace heron
