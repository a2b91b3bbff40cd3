#pragma once

#include <array>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "framework/input/view_hooks.h"

namespace heron {

class Graphics;
class UiNode;
class WindowStack;

enum class WindowState {
    New,      // on the stack, not opened yet
    Ready,    // drawn since its last update
    Running,  // is being updated in this frame
    Updated,  // waits to be drawn
    Closing,  // leaves the stack as soon as it agrees
};

// News for all windows, from the top one down until one takes it.
struct SystemEvent {
    enum Type { Pause = 0, Resized = 1, LinkOpened = 2, Quit = 3, Resume = 4 };
    Type type = Pause;
    std::string text;  // the address of the link
};

// A screen of the game. Windows lie on one stack; all are drawn, the top one is also updated and
// gets the keys. A window closes itself, within its own update, and whoever opened it reads the
// answer afterwards.
class Window : public TouchOwner, public std::enable_shared_from_this<Window> {
  public:
    explicit Window(int number) : id(number) {}
    ~Window() override;
    Window(const Window&) = delete;
    Window& operator=(const Window&) = delete;

    const int id;

    // --- What happens to it. The events that answer are asked again until they answer true ---

    virtual bool Init() { return true; }    // it was opened
    virtual bool Update() { return true; }  // once a frame; false: once more in this frame
    virtual void Draw(Graphics&) const {}
    virtual bool Resume() { return true; }  // the program goes on after a pause
    virtual void Pause() {}
    virtual bool Leave() { return true; }  // it is to close

    virtual bool HandleSystemEvent(const SystemEvent&) { return false; }  // true: taken
    virtual bool HandleBack() { return false; }                           // likewise

    // False: it is not drawn while another one lies over it.
    virtual bool DrawsWhenCovered() const { return true; }
    // It fills the screen, so that FrameworkConfig::drawFromBackdrop can spare what lies below it.
    virtual bool IsBackdrop() const { return false; }

    // What it is and does now, for the log.
    virtual std::string ToString() const { return "window " + std::to_string(id); }

    // The menu of which this one is a part; null for all others.
    virtual std::shared_ptr<Window> ParentMenu() const { return nullptr; }

    // Values that touch areas change, such as a list's cursor. The high half of the key names it.
    virtual int GetParam(int) const { return 0; }
    virtual void SetParam(int, int) {}

    // --- What it can do ---

    void Open(const std::shared_ptr<Window>& child);  // over this one
    void Close();

    // Of the soft keys, while it is on top. Has no effect before it is opened.
    using Labels = std::array<std::string, 4>;
    void SetLabels(const std::string& first, const std::string& second,
                   const std::string& third = "", const std::string& fourth = "");
    const Labels& GetLabels() const { return labels; }

    // Frames and updates a second while it is on top; -1 leaves the usual rate, or an update for
    // each frame. With `catchUp` it makes up for short delays.
    void SetRates(int newDrawRate, int newUpdateRate, bool catchesUp);

    WindowState GetState() const { return state; }
    bool IsClosing() const override { return state == WindowState::Closing; }
    bool IsActive() const { return manager && !IsClosing(); }
    bool IsShown() const { return state != WindowState::New && !IsClosing(); }
    int GetFramesOnTop() const { return framesOnTop; }

    // --- Elements that stay from frame to frame; see UiNode ---

    std::vector<std::shared_ptr<UiNode>> nodes;
    void UpdateNodes();
    void DrawNodes(Graphics& g) const;
    void DrawNodesOfLayers(Graphics& g, int lowest, int highest) const;

  private:
    friend class WindowStack;
    friend class WindowManager;

    WindowState state = WindowState::New;
    WindowStack* manager = nullptr;  // while it is on the stack
    Labels labels;
    int drawRate = -1;
    int updateRate = -1;
    bool catchUp = false;
    int framesOnTop = 0;
    std::optional<bool> isOnline;  // what the online service did when it was shown first
};

}  // namespace heron
