#pragma once

#include <signal.h>
#include <sys/wait.h>
#include <unistd.h>

#include <chrono>
#include <functional>
#include <stdexcept>
#include <thread>

// Does the work over and over in a process of its own, and kills that once the first round is done
// and `percent` of the time it took have gone by again: so a slow machine, too, is caught at work.
inline void KillAtWork(const std::function<void()>& work, int percent) {
    using Time = std::chrono::steady_clock;
    const Time::time_point start = Time::now();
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
    std::this_thread::sleep_for((Time::now() - start) * percent / 100);
    kill(worker, SIGKILL);
    waitpid(worker, nullptr, 0);
}
