#pragma once

#include <optional>
#include <string>
#include <vector>

#include "framework/input/touch_input.h"
#include "framework/render/windows/window.h"

namespace heron {

// The framework's own windows, which look alike in every game. They can be answered by touch, with
// the keys and with the soft keys.
class SystemWindow : public Window {
  public:
    using Window::Window;

    bool Init() override;
    bool Update() override;
    void Draw(Graphics& g) const final;
    bool Leave() override;

  protected:
    static constexpr int Button = 2;  // the kind of touch area that sets a parameter and selects

    // On the canvas, which starts at (0, 0).
    virtual void DrawContent(Graphics& g, int width, int height) const = 0;

    // A touch area that does what its number says and selects; only while this window is on top.
    void AddButton(int number, IntRect rect,
                   std::shared_ptr<TouchAreaOptions> options = nullptr) const;

    // Whether touches of other things reach their layer while this window is on top.
    virtual bool LetsOthersReact() const { return false; }

    // The soft key with this label was pressed, or one of the keys.
    static bool IsSoftKeyPressed(const std::string& label, uint32_t keys);

    int phase = 0;  // of what blinks, 0 to 23

  private:
    bool OnTouch(const TouchEvent& event);

    std::shared_ptr<TouchInput> layer;  // the one that shows the windows
};

// Tells once in a run that the game can be played by touch.
class NoticeWindow : public SystemWindow {
  public:
    NoticeWindow() : SystemWindow(200) {}
    static void Show();  // only the first call does

    bool Init() override;
    bool Update() override;

  protected:
    void DrawContent(Graphics& g, int width, int height) const override;
};

// Lets the player choose one of a few things.
class ChoiceWindow : public SystemWindow {
  public:
    // `marked` is the present choice.
    ChoiceWindow(std::vector<std::string> itsOptions, int itsMarked);

    std::optional<int> Result() const { return result; }  // none when it was cancelled

    bool Init() override;
    bool Update() override;
    int GetParam(int key) const override;
    void SetParam(int key, int value) override;

  protected:
    void DrawContent(Graphics& g, int width, int height) const override;

  private:
    void DrawOption(Graphics& g, int option, int x, int y) const;

    const std::vector<std::string> options;
    const int marked;
    int cursor;
    std::optional<int> result;
};

// Asks for patience, until the game closes it.
class MessageWindow : public SystemWindow {
  public:
    MessageWindow() : SystemWindow(202) {}

  protected:
    bool LetsOthersReact() const override { return true; }
    void DrawContent(Graphics& g, int width, int height) const override;
};

}  // namespace heron
