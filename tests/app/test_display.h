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

    void DestroyWindows() const;  // their owners live on
    void End();

    std::string name;  // for DISPLAY

  private:
    pid_t server = -1;
};
