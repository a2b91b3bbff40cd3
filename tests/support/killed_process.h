#pragma once

#include <signal.h>
#include <sys/wait.h>
#include <unistd.h>

#include <functional>
#include <stdexcept>

// Does the work over and over in a process of its own, which is killed `microseconds` after it was
// done for the first time: so a slow machine, too, is caught at work and not while it starts.
inline void KillAtWork(const std::function<void()>& work, int microseconds) {
    int begun[2];  // closes in the other process once the work has been done
    if (pipe(begun) != 0) {
        throw std::runtime_error("there is no pipe");
    }
    const pid_t worker = fork();
    if (worker == 0) {
        work();
        close(begun[1]);
        while (true) {
            work();
        }
    }
    close(begun[1]);
    char none = 0;
    const bool isAtWork = worker > 0 && read(begun[0], &none, 1) == 0;
    close(begun[0]);
    if (!isAtWork) {
        throw std::runtime_error("there is no second process");
    }
    usleep(static_cast<useconds_t>(microseconds));
    kill(worker, SIGKILL);
    waitpid(worker, nullptr, 0);
}
