#include "framework/input/online/service_address.h"

#include <algorithm>
#include <stdexcept>

#include "framework/core/bytes/hex.h"
#include "framework/core/bytes/md5.h"
#include "framework/core/program/framework_config.h"
#include "framework/core/text/string_util.h"
#include "framework/core/text/text_util.h"
#include "framework/core/text/url_encoder.h"
#include "framework/core/text/utf8.h"
#include "framework/data/codec/base64_util.h"
#include "framework/data/codec/keyed_xor.h"
#include "framework/data/text/text_service.h"
#include "framework/input/online/online_texts.h"
#include "platform/engine/web_request.h"

namespace heron {

namespace {

using namespace online_texts;

constexpr int UsualCallCode = 222;

bool HasScheme(std::string_view text) {
    return text.starts_with("http://") || text.starts_with("https://");
}

// A call in its pieces.
struct Call {
    std::string folder;  // of a full address, else empty
    std::string path;
    std::string name;   // for its code; with a query it is only the path's last piece
    std::string query;  // with & before each parameter

    explicit Call(std::string_view call) {
        if (HasScheme(call)) {
            const size_t file = call.substr(0, call.find('?')).rfind('/') + 1;
            folder = call.substr(0, file);
            call.remove_prefix(file);
        }
        const size_t end = call.find_first_of("?&");
        path = call.substr(0, end);
        name = end == call.npos ? path : path.substr(path.rfind('/') + 1);
        if (end != call.npos && end + 1 < call.size()) {
            query = "&" + std::string(call.substr(end + 1));
        }
    }

    void Add(std::string_view key, std::string_view value) {
        if (query.find(key) == query.npos) {
            query += ServiceAddress::Param(key, value);
        }
    }
};

// Where the call goes, without its query.
std::string PlaceOf(const ServiceCaller& caller, const Call& call) {
    if (!call.folder.empty()) {
        return call.folder + call.path;
    }
    if (call.path.find(AlternativeMark) != call.path.npos) {
        return caller.base + std::string(AlternativeFolder) + call.path;
    }
    std::string address = caller.base;
    if (!call.path.starts_with(DirectMark)) {
        const int device = FrameworkConfig::platformCode;
        address += device == 0 ? DesktopFolder : device == 1 ? AndroidFolder : ServiceFolder;
        address += std::to_string(FrameworkConfig::appId) + "/";
    }
    address += call.path;
    return caller.rewrite ? caller.rewrite(address) : address;
}

}  // namespace

std::string ServiceAddress::Normalize(std::string_view typed) {
    std::string address = TextUtil::Trim(typed);
    const size_t scheme = address.find("://");
    if (scheme == address.npos) {
        address = "https://" + address;
    } else {  // as calls by their full address have it
        address = StringUtil::ToLower(address.substr(0, scheme)) + address.substr(scheme);
    }
    if (!address.ends_with('/')) {
        address += '/';
    }
    const bool isSound = address.find_first_of("?#@") == address.npos &&
                         engine::MayFetch(address, FrameworkConfig::allowPlainHttp);
    if (!isSound) {
        throw std::invalid_argument("serviceBaseUrl is no address of a server that may be asked");
    }
    return address;
}

std::string ServiceAddress::Param(std::string_view name, std::string_view value) {
    if (value.empty()) {
        return "";
    }
    return (name.starts_with('&') ? "" : "&") + std::string(name) +
           (name.ends_with('=') ? "" : "=") +
           UrlEncoder::Encode(TextUtil::Replace(value, "\r", ""));
}

std::string ServiceAddress::Param(std::string_view name, int64_t value) {
    return Param(name, std::to_string(value));
}

std::string ServiceAddress::Compose(const ServiceCaller& caller, std::string_view call,
                                    const std::optional<Bytes>& body) {
    Call asked(call);
    if (asked.folder.empty() && caller.base.empty()) {
        return "";
    }
    const std::string place = PlaceOf(caller, asked);
    asked.Add(Title, std::to_string(FrameworkConfig::appId));
    asked.Add(Client, std::to_string(caller.clientNumber));
    if (place.starts_with(caller.base)) {
        asked.Add(User, caller.userCode);  // nobody else may know it
    }
    asked.Add(Bundle, caller.bundleId);
    while (asked.query.find("&&") != asked.query.npos) {
        asked.query = TextUtil::Replace(asked.query, "&&", "&");
    }

    Bytes query(asked.query.begin() + 1, asked.query.end());
    KeyedXor::ApplyWith(query, Hex::Decode(FrameworkConfig::queryKey));
    const std::string hidden = Base64Util::Encode(query);
    const auto code = caller.callCodes.find(asked.name);
    std::string shown(Hidden);
    shown += UrlEncoder::Encode(hidden);
    shown += std::string(HiddenDigest) + HexMd5(AsBytes(hidden));
    if (body) {
        shown += std::string(BodyDigest) + HexMd5(*body);
    }
    shown += std::string(Japanese) + (TextService::IsJapanese() ? "1" : "0");
    shown += std::string(CallCode) +
             std::to_string(code == caller.callCodes.end() ? UsualCallCode : code->second);
    shown += std::string(Bundle) + caller.bundleId;
    if (asked.query.find(Extra) != asked.query.npos) {
        shown += std::string(Extra) + "1";
    }
    const std::string address = place + "?" + shown.substr(1);
    return address.find(ReservedMark) == address.npos ? address : "";
}

std::string ServiceAddress::Open(std::string_view address) {
    const std::string_view mark = Hidden.substr(1);
    const size_t at = address.find(mark);
    if (at == address.npos) {
        return std::string(address);
    }
    const size_t from = at + mark.size();
    const size_t end = std::min(address.find('&', from), address.size());
    std::optional<Bytes> bytes =
        Base64Util::Decode(UrlEncoder::Decode(address.substr(from, end - from)));
    if (!bytes) {
        throw std::invalid_argument("no hidden query");
    }
    KeyedXor::ApplyWith(*bytes, Hex::Decode(FrameworkConfig::queryKey));
    return std::string(address.substr(0, at)) + Utf8::Decode(*bytes) +
           std::string(address.substr(end));
}

}  // namespace heron
