#pragma once

#include <functional>
#include <memory>
#include <string>

#include "platform/uikit/activity_view_controller.h"

namespace heron {

// Hands what is shared to another program, through an address with that program's scheme. Its
// title, scheme, picture and action hold for all instances; a new one replaces them.
class SocialActivity : public uikit::Activity {
  public:
    SocialActivity(const std::string& title, const std::string& scheme,
                   std::shared_ptr<uikit::Image> image, std::function<void()> action);

    static bool isInstalled();

    std::string Title() const override;
    std::shared_ptr<uikit::Image> Image() const override;
    int Category() const override { return 1; }
    void Perform() override;
};

// The messenger's address for a text with a link, or for the picture on the pasteboard; empty when
// there is nothing to send.
std::string MakeMessengerAddress(const std::string& text, const std::string& url, bool hasImage);

}  // namespace heron
