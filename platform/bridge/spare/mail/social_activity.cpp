#include "platform/bridge/spare/mail/social_activity.h"

#include "framework/core/bytes/bytes.h"
#include "framework/core/bytes/stream_exception.h"
#include "framework/core/bytes/whole_file.h"
#include "framework/core/text/url_encoder.h"
#include "platform/ios/c_text.h"
#include "platform/ios/open_outside.h"
#include "platform/ios/plugin_api.h"
#include "platform/uikit/application.h"
#include "platform/uikit/storage.h"

namespace heron {

namespace {

struct Settings {
    std::string title;
    std::string scheme;
    std::shared_ptr<uikit::Image> image;
    std::function<void()> action;
};

Settings& Shared() {
    static Settings settings;
    return settings;
}

std::shared_ptr<uikit::Image> ReadImage(const std::string& path) {
    try {
        const std::optional<Bytes> png = path.empty() ? std::nullopt : WholeFile::Read(path);
        return png ? uikit::Image::Decode(*png) : nullptr;
    } catch (const StreamException& error) {
        uikit::Application::Log(error.what());
        return nullptr;
    }
}

void Present(uikit::SharedItems items, std::vector<std::shared_ptr<uikit::Activity>> activities) {
    const auto sheet = std::make_shared<uikit::ActivityViewController>();
    sheet->items = std::move(items);
    sheet->activities = std::move(activities);
    sheet->Present();
}

}  // namespace

SocialActivity::SocialActivity(const std::string& title, const std::string& scheme,
                               std::shared_ptr<uikit::Image> image, std::function<void()> action) {
    Shared() = {title, scheme, std::move(image), std::move(action)};
}

bool SocialActivity::isInstalled() {
    return uikit::Application::CanOpenURL(Shared().scheme);
}

std::string SocialActivity::Title() const {
    return Shared().title;
}

std::shared_ptr<uikit::Image> SocialActivity::Image() const {
    return isInstalled() ? Shared().image : nullptr;
}

void SocialActivity::Perform() {
    const std::function<void()> action = Shared().action;
    action();
    DidFinish(true);
}

std::string MakeMessengerAddress(const std::string& text, const std::string& url, bool hasImage) {
    if (hasImage) {
        return "line://msg/image/" + UrlEncoder::Encode(uikit::Pasteboard::Name());
    }
    if (text.empty()) {
        return "";
    }
    return "line://msg/text/" + UrlEncoder::Encode(url.empty() ? text : text + " - " + url);
}

}  // namespace heron

void shareWithLine(const char* text, const char* url, const char* imagePath) {
    using heron::SocialActivity;
    const std::string words = heron::FromC(text), link = heron::FromC(url);
    const std::string path = heron::FromC(imagePath);
    const std::shared_ptr<uikit::Image> image = heron::ReadImage(path);

    const auto send = [=] {
        if (!path.empty() && !image) {
            return;
        }
        if (image) {
            uikit::Pasteboard::SetImage(image);
        }
        const std::string address = heron::MakeMessengerAddress(words, link, image != nullptr);
        if (!address.empty()) {
            heron::OpenOutside(address);
        }
    };
    const auto messenger = std::make_shared<SocialActivity>("LINE", "line://", nullptr, send);
    std::vector<std::shared_ptr<uikit::Activity>> activities;
    if (SocialActivity::isInstalled()) {
        activities.push_back(messenger);
    }
    heron::Present({{words, link}, image}, std::move(activities));
}
