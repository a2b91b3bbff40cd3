#pragma once

#include <cstdint>
#include <string>

namespace heron {

// A message box that holds up its caller until it is answered. While it waits, another thread may
// ask too: the newer box lies on top and is answered first, and each caller gets its own answer.
class Dialog {
  public:
    static Dialog& getInstance();

    void show(int32_t type, const std::string& title, const std::string& message);
    int32_t getResult() const { return result_; }  // of the call that returned last

  private:
    int32_t result_ = -1;
};

}  // namespace heron
