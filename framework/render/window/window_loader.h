#pragma once

#include <atomic>
#include <exception>
#include <memory>
#include <vector>

#include "framework/core/threads/worker_thread.h"
#include "framework/render/window/window.h"

namespace heron {

// Opens windows in the background, since they may have much to load: runs their open events on a
// thread of its own.
class WindowLoader {
  public:
    explicit WindowLoader(std::vector<std::shared_ptr<Window>> opened);  // starts at once
    ~WindowLoader();  // ends after the window that it is at

    bool IsDone() const { return job->done; }

    // Once it is done. Throws what a window threw.
    struct Result {
        std::shared_ptr<Window> window;
        bool agreed = false;
    };
    std::vector<Result> TakeResults();

    const int64_t start;  // ms

  private:
    struct Job {
        std::vector<Result> results;
        std::exception_ptr failure;
        std::atomic<bool> done = false;

        void Run();
    };

    const std::shared_ptr<Job> job = std::make_shared<Job>();
    WorkerThread thread;
};

}  // namespace heron
