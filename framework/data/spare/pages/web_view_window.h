#pragma once

#include <functional>
#include <memory>
#include <string>

#include "framework/core/maths/geometry_values.h"
#include "framework/data/spare/pages/web_back_end.h"
#include "framework/graphics/color.h"

namespace heron {

class Graphics;
class TouchInput;

// A web page over the game. It fills the first layer of the screen until it is placed. Main thread
// only.
class WebViewWindow {
  public:
    enum class Kind {
        Native,     // the device's web view; there is one, and the newest window has it
        Inactive,   // shows nothing
        Component,  // a web view from outside; see WebPageComponent
    };
    using TextHandler = std::function<void(const std::string& text)>;

    // `closed` runs when the player has closed a page of the device's; the window is closed then.
    // Create returns null when the page cannot be shown; a window made without it then just shows
    // nothing.
    explicit WebViewWindow(std::function<void()> closed, Kind itsKind = Kind::Native);
    static std::unique_ptr<WebViewWindow> Create(std::function<void()> closed, Kind kind);
    ~WebViewWindow();
    WebViewWindow(const WebViewWindow&) = delete;
    WebViewWindow& operator=(const WebViewWindow&) = delete;

    // --- Before Load ---

    bool startHidden = false;  // until the page has been loaded
    bool drawStatus = false;   // the same, with a picture of the wait or of the failure instead
    bool fullScreen;           // how the editor shows it, and the status

    // Only components and the editor tell of these. A message `open@ADDRESS` of the page opens the
    // address instead.
    TextHandler onLoaded, onError, onMessage;

    // --- The page ---

    // Pixels of the screen; units of the layer, if one is given; and counted from the origin of
    // `g`, if that is.
    void SetRect(IntRect rect, const TouchInput* layer = nullptr, const Graphics* g = nullptr);
    const IntRect& GetRect() const { return place; }  // pixels

    void Load(const std::string& url);
    const std::string& GetUrl() const { return url; }

    enum class State { New, Loading, Loaded, Failed };
    State GetState() const { return state; }

    void SetVisible(bool isShown);
    bool IsVisible() const;
    void Close();

    // Opens the address in the device's browser instead. Any thread; false when it was not opened.
    static bool OpenUrlInApp(const std::string& url);

  private:
    WebBackEnd::Events MakeEvents();
    void OnLoaded(const std::string& text);
    void OnError(const std::string& text);
    void OnMessage(const std::string& text) const;
    void OnClosed();

    Argb TakeKey();
    void ReleaseKey();
    static void PaintAll(Graphics& g);
    void Paint(Graphics& g, Argb key) const;

    const Kind kind;
    std::function<void()> closedCallback;
    std::shared_ptr<WebBackEnd> page;  // null: nothing is shown
    IntRect place;
    std::string url;
    State state = State::New;
};

}  // namespace heron
