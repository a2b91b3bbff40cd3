#pragma once

#include <mutex>
#include <optional>
#include <string>
#include <vector>

namespace heron {

// A program of the desktop's that was started with an argument list, never through a shell. Its
// output can be read from any one thread.
class ToolProcess {
  public:
    // The first argument is the program's path. Throws std::runtime_error when it cannot start.
    explicit ToolProcess(std::vector<std::string> arguments);
    ~ToolProcess();  // ends the program if it still runs
    ToolProcess(const ToolProcess&) = delete;
    ToolProcess& operator=(const ToolProcess&) = delete;

    // What it has written since the last call, after waiting up to `ms` for something; none once it
    // has closed its output.
    std::optional<std::string> Read(int ms);

    bool HasExited();  // from any thread
    void End();        // likewise; a program that still runs is killed

  private:
    bool Reap(int options);

    std::mutex mutex;  // guards the number, which the system soon gives to another program
    int process = -1;  // -1 once it has exited
    int output = -1;
};

}  // namespace heron
