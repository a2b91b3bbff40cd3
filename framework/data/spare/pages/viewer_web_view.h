#pragma once

#include <memory>
#include <string>

#include "framework/core/threads/worker_thread.h"
#include "framework/data/spare/pages/web_back_end.h"
#include "framework/graphics/color.h"
#include "platform/bridge/tool_process.h"

namespace heron {

// Without the device the editor's tool shows the page, in a window of its own. It lays that over
// the rectangle which the game paints in the key colour.
//
// The tool tells what happens on its standard output: texts that end with a NUL, whose first letter
// is 0 for an error, 1 for a loaded page and 2 for a message of the page.
class ViewerWebView : public WebBackEnd {
  public:
    // While a modal page is open, the windows rest.
    ViewerWebView(Events itsEvents, Argb itsKey, bool modal);
    ~ViewerWebView() override;  // ends the tool

    bool Load(const std::string& url) override;
    void Place(const IntRect&) override {}
    void SetVisible(bool isShown) override { isVisible = isShown; }
    bool IsVisible() const override { return isVisible; }

  private:
    std::shared_ptr<const Events> events;  // what the tool says later reaches nobody
    const Argb key;
    const bool isModal;
    bool isVisible = false;
    bool hasPaused = false;  // the windows
    std::shared_ptr<ToolProcess> tool;
    std::unique_ptr<WorkerThread> reader;
};

}  // namespace heron
