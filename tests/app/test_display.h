#pragma once

#include <sys/types.h>

#include <string>

// A display of the test's own, which nobody sees.
class TestDisplay {
  public:
    TestDisplay();  // throws std::runtime_error without Xvfb, which ./check installs
    ~TestDisplay() { End(); }
    TestDisplay(const TestDisplay&) = delete;
    TestDisplay& operator=(const TestDisplay&) = delete;

    void CloseWindows() const;    // as by the button in their frame
    void DestroyWindows() const;  // their owners live on
    void TakeFocus() const;       // as another program's window does
    void MissAWindow() const;     // as a desktop that still starts: the first is not shown at once
    void ResizeWindows(unsigned width, unsigned height) const;
    void MoveWindows(int x, int y) const;
    void SetFrames(long left, long right, long top, long bottom) const;
    void PressButton(unsigned button, bool isDown) const;  // of the mouse; 3 is the right one
    void PressKey(const char* name) const;                 // as X calls it
    void End();

    std::string name;  // for DISPLAY

  private:
    template <class Work>
    void ForWindows(Work work) const;

    pid_t server = -1;
};
