#pragma once

#include <mutex>
#include <optional>
#include <stdexcept>
#include <string>
#include <vector>

namespace heron {

// The system did not start a program: it is missing, say, or got too long an argument.
struct ToolStartError : std::runtime_error {
    using std::runtime_error::runtime_error;
};

// A program of the desktop's that was started with an argument list, never through a shell. Its
// output can be read from any one thread.
class ToolProcess {
  public:
    // The first argument is the program's path. Throws ToolStartError.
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
