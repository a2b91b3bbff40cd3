#pragma once

#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "platform/bridge/tool_process.h"

namespace heron {

// Without the device (`desktopMode`) a tool of the developer's shows the dialogs. The setting
// `editorTool` holds its path; without one every call answers none.
//
// It is started with the place of the game's window ("x y") and then the arguments, and writes its
// answer to its standard output: words between single spaces, %XX and + for what a word cannot
// hold, `null` for none.
class EditorToolBridge {
  public:
    using Words = std::vector<std::optional<std::string>>;

    // The first word is the command. Waits for the answer, but for the command `web`, whose output
    // the caller reads through GetProcess. `exited` runs on the main thread after the tool's end.
    // Any thread. Throws std::runtime_error when the tool does not start or says too much.
    static std::optional<Words> Run(const Words& arguments, std::function<void()> exited = nullptr);

    static std::shared_ptr<ToolProcess> GetProcess();  // the running tool; null when there is none
    static void SetProcess(std::shared_ptr<ToolProcess> process);

  private:
    static std::optional<Words> Execute(const Words& arguments, std::function<void()> exited);
};

}  // namespace heron
