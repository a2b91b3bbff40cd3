#include "platform/bridge/editor_tool_bridge.h"

#include <algorithm>
#include <mutex>
#include <stdexcept>

#include "framework/core/program/framework_config.h"
#include "framework/core/text/text_util.h"
#include "framework/core/text/url_encoder.h"
#include "framework/core/threads/dispatcher.h"
#include "framework/core/threads/worker_thread.h"
#include "platform/bridge/fixed_texts.h"
#include "platform/engine/application.h"
#include "platform/uikit/run_loop.h"

namespace heron {

namespace {

constexpr size_t LongestAnswer = 1 << 20;  // bytes
constexpr int64_t Turn = 500;              // ms
constexpr int Look = 5;                    // ms between two looks at the tool
constexpr int TitleBar = 80;               // pixels that the tool stays below the window's top

struct State {
    std::mutex mutex;
    std::shared_ptr<ToolProcess> process;
    std::unique_ptr<WorkerThread> watcher;  // of a tool that nobody waits for
};

State& Shared() {
    static State state;
    return state;
}

std::optional<std::string> ReadWord(std::string word) {
    const size_t first = std::min(word.find_first_not_of('"'), word.size());
    word = word.substr(first, word.find_last_not_of('"') + 1 - first);
    if (word == fixed_texts::Null) {
        return std::nullopt;
    }
    std::replace(word.begin(), word.end(), '+', ' ');
    return UrlEncoder::Decode(word);
}

std::string ReadAnswer(ToolProcess& tool) {
    struct Forget {  // on every way out: a tool that still runs ends with its last owner
        ~Forget() { EditorToolBridge::SetProcess(nullptr); }
    };
    const Forget forget;
    std::string answer;
    bool isWhole = false;
    const auto readOn = [&] {
        const std::optional<std::string> more = tool.Read(Look);
        answer += more.value_or("");
        isWhole = !more;
        return isWhole || answer.size() > LongestAnswer;
    };
    while (!isWhole && answer.size() <= LongestAnswer) {
        uikit::RunLoop::RunFor(Turn, readOn);
        if (engine::Application::IsQuitRequested()) {
            return std::string(fixed_texts::Null);
        }
    }
    if (!isWhole) {
        throw std::runtime_error("the tool's answer is too long");
    }
    return answer;
}

void Watch(const std::shared_ptr<ToolProcess>& tool, std::function<void()> exited) {
    auto watcher = std::make_unique<WorkerThread>([tool, exited = std::move(exited)] {
        while (!tool->HasExited()) {
            WorkerThread::SleepMs(Look);
        }
        Dispatcher::Invoke(exited, false);
    });
    watcher->Start();
    Shared().watcher = std::move(watcher);
}

}  // namespace

std::shared_ptr<ToolProcess> EditorToolBridge::GetProcess() {
    const std::lock_guard lock(Shared().mutex);
    return Shared().process;
}

void EditorToolBridge::SetProcess(std::shared_ptr<ToolProcess> process) {
    const std::lock_guard lock(Shared().mutex);
    Shared().process.swap(process);
}

std::optional<EditorToolBridge::Words> EditorToolBridge::Run(const Words& arguments,
                                                             std::function<void()> exited) {
    if (!FrameworkConfig::desktopMode || FrameworkConfig::editorTool.empty()) {
        return std::nullopt;
    }
    return Dispatcher::InvokeFunc([&] { return Execute(arguments, std::move(exited)); });
}

std::optional<EditorToolBridge::Words> EditorToolBridge::Execute(const Words& arguments,
                                                                 std::function<void()> exited) {
    const auto [x, y] = engine::Application::WindowPlace();
    std::vector<std::string> list{FrameworkConfig::editorTool,
                                  std::to_string(x) + " " + std::to_string(y + TitleBar)};
    for (const std::optional<std::string>& argument : arguments) {
        if (argument) {
            list.push_back(*argument);
        }
    }
    const auto tool = std::make_shared<ToolProcess>(std::move(list));
    SetProcess(tool);
    if (arguments.at(0) == fixed_texts::WebCommand) {
        if (exited) {
            Watch(tool, std::move(exited));
        }
        return std::nullopt;
    }

    const std::string answer = ReadAnswer(*tool);
    if (exited) {
        exited();
    }
    if (answer == fixed_texts::Null) {
        return std::nullopt;
    }
    Words words;
    for (const std::string& word : TextUtil::SplitPlain(answer, " ")) {
        words.push_back(ReadWord(word));
    }
    return words;
}

}  // namespace heron
