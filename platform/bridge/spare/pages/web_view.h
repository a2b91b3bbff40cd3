#pragma once

#include <memory>
#include <string>

#include "platform/bridge/spare/pages/page_view.h"
#include "platform/uikit/button.h"

namespace heron {

// What becomes of a step to another page.
enum class PagePolicy { OpenOutside, Allow, LoadHere };

// The store's and all secure pages open outside the game; plain ones stay in the view, also those
// that ask for a window of their own.
PagePolicy DecidePolicy(const std::string& address, bool isLink, uikit::LinkTarget target);

// The game's web page, with a button that closes it.
class WebView : public uikit::PageView {
  public:
    static std::shared_ptr<WebView>& current();  // null when there is none

    void initWithFrame(uikit::Rect place, std::shared_ptr<uikit::Image> buttonImage);
    void loadUrl(const std::string& url) { Load(url); }
    void setViewRect(int x, int y, int width, int height);  // pixels
    bool visible() const { return !hidden; }
    void setVisible(bool shown) { hidden = !shown; }

    // Takes the view off the screen. The game hears of it through its object "WebBox".
    void dispose();

    std::shared_ptr<uikit::Button> closeButton;

  private:
    void buttonDidTap();
    bool decidePolicyForNavigationAction(const uikit::Navigation& step);
    bool DecidePolicy(const uikit::Navigation& step) override {
        return decidePolicyForNavigationAction(step);
    }
};

}  // namespace heron
