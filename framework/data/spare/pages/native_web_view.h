#pragma once

#include <memory>

#include "framework/data/spare/pages/web_back_end.h"
#include "platform/engine/messages.h"

namespace heron {

// The device's own web view. The device has only one: the newest of these objects shows its page
// there, and the older ones then have none any more. Main thread only.
class NativeWebView : public WebBackEnd {
  public:
    // Opens the view, empty and over the whole screen. Null without the device, and when the common
    // pictures have none for the button that closes it.
    static std::unique_ptr<NativeWebView> Create(Events events);
    ~NativeWebView() override;

    bool Load(const std::string& url) override;
    void Place(const IntRect& pixels) override;
    void SetVisible(bool isShown) override;
    bool IsVisible() const override;

  private:
    explicit NativeWebView(Events events);

    static inline const NativeWebView* shown = nullptr;
    const engine::MessageHandle box;  // hears from the device that the player has closed the view
};

}  // namespace heron
