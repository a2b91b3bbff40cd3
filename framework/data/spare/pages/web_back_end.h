#pragma once

#include <functional>
#include <string>

#include "framework/core/maths/geometry_values.h"

namespace heron {

// The way in which a WebViewWindow shows its page. Each kind of window has its own.
class WebBackEnd {
  public:
    // What the page tells its window, on the main thread.
    struct Events {
        std::function<void(const std::string&text)> loaded, failed, message;
        std::function<void()> closed;  // by the player; may destroy the back-end
    };

    virtual ~WebBackEnd() = default;  // takes the page off the screen

    // True when one of the events will tell how the loading ends; false when nobody will.
    virtual bool Load(const std::string& url) = 0;
    virtual void Place(const IntRect& pixels) = 0;
    virtual void SetVisible(bool isShown) = 0;
    virtual bool IsVisible() const = 0;
};

}  // namespace heron
