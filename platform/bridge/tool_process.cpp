#include "platform/bridge/tool_process.h"

#include <fcntl.h>
#include <poll.h>
#include <spawn.h>
#include <sys/wait.h>
#include <unistd.h>

#include <array>
#include <cerrno>
#include <csignal>
#include <cstring>

extern char** environ;

namespace heron {

ToolProcess::ToolProcess(std::vector<std::string> arguments) {
    std::array<int, 2> pipe{};
    if (pipe2(pipe.data(), O_CLOEXEC) != 0) {
        throw ToolStartError(std::strerror(errno));
    }
    std::vector<char*> words;
    for (std::string& argument : arguments) {
        words.push_back(argument.data());
    }
    words.push_back(nullptr);

    posix_spawn_file_actions_t actions;
    posix_spawn_file_actions_init(&actions);
    posix_spawn_file_actions_addopen(&actions, 0, "/dev/null", O_RDONLY, 0);
    posix_spawn_file_actions_adddup2(&actions, pipe[1], 1);
    pid_t started = -1;
    const int error = posix_spawn(&started, words[0], &actions, nullptr, words.data(), environ);
    posix_spawn_file_actions_destroy(&actions);
    close(pipe[1]);
    output = pipe[0];
    if (error != 0) {
        close(output);
        throw ToolStartError("The tool " + arguments[0] +
                             " does not start: " + std::strerror(error));
    }
    process = started;
}

ToolProcess::~ToolProcess() {
    End();
    close(output);
}

std::optional<std::string> ToolProcess::Read(int ms) {
    pollfd wait{output, POLLIN, 0};
    if (poll(&wait, 1, ms) <= 0) {
        return "";
    }
    std::array<char, 4096> bytes{};
    const ssize_t got = read(output, bytes.data(), bytes.size());
    return got > 0 ? std::optional(std::string(bytes.data(), static_cast<size_t>(got)))
                   : std::nullopt;
}

bool ToolProcess::Reap(int options) {
    if (process > 0 && waitpid(process, nullptr, options) != 0) {
        process = -1;
    }
    return process <= 0;
}

bool ToolProcess::HasExited() {
    const std::lock_guard lock(mutex);
    return Reap(WNOHANG);
}

void ToolProcess::End() {
    const std::lock_guard lock(mutex);
    if (!Reap(WNOHANG)) {
        kill(process, SIGKILL);
        Reap(0);
    }
}

}  // namespace heron
