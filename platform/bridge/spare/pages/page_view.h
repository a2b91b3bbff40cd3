#pragma once

#include <memory>
#include <string>
#include <vector>

#include "platform/bridge/spare/pages/page_text.h"
#include "platform/uikit/scroll_view.h"

namespace heron {
class WorkerThread;
}

namespace uikit {

// Somebody wants the view to go to a page.
struct Navigation {
    std::string address;
    bool isLink = false;  // a tapped one
    LinkTarget target = LinkTarget::Main;
};

// Shows a web page as plain text, with its address above. Each link is a row of its own that can be
// tapped. Scripts, pictures and forms do nothing.
class PageView : public ScrollView {
  public:
    PageView();
    ~PageView() override;

    // Fetches the page in the background. `about:blank` is an empty page. DecidePolicy is asked
    // first, and again wherever the server sends on to.
    void Load(const std::string& address);
    const std::string& Address() const { return address; }
    bool IsLoading() const { return loader != nullptr; }

    void TapLink(const std::string& link, LinkTarget target);

    // Whether this view goes there.
    virtual bool DecidePolicy(const Navigation&) { return true; }

    float ContentHeight() const override;
    Level GetLevel() const override { return Level::Page; }

  protected:
    void DrawContent(Painter& painter) const override;
    void Tap(Point at) override;

  private:
    // One written line and the row that it belongs to.
    struct Line {
        std::string_view text;
        const PageRow* row;
        float top;
    };

    void Show(std::vector<PageRow> shown);
    void GoTo(const std::string& wanted);
    void Fetch();
    const std::vector<Line>& Lines() const;

    std::string address;
    std::vector<PageRow> rows;
    mutable std::vector<Line> lines;  // of the rows, for the width below
    mutable float linesWidth = -1;
    std::unique_ptr<heron::WorkerThread> loader;
    int loads = 0;  // tells the awaited page from one that comes too late
    int redirects = 0;
};

}  // namespace uikit
