#include "framework/render/window/window_loader.h"

#include <utility>

#include "platform/engine/clock.h"

namespace heron {

WindowLoader::WindowLoader(std::vector<std::shared_ptr<Window>> opened)
    : start(engine::Clock::Now()), thread([shared = job] { shared->Run(); }) {
    for (std::shared_ptr<Window>& window : opened) {
        job->results.push_back({std::move(window)});
    }
    thread.Start();
}

WindowLoader::~WindowLoader() {
    thread.Stop();
    thread.Join();
}

void WindowLoader::Job::Run() {
    try {
        for (Result& result : results) {
            if (WorkerThread::IsStopped()) {
                break;
            }
            result.agreed = result.window->Init();
        }
    } catch (const std::exception&) {
        failure = std::current_exception();
    } catch (const Interrupted&) {
        // Told to stop while it waited: the windows are going away too.
    }
    done = true;
}

std::vector<WindowLoader::Result> WindowLoader::TakeResults() {
    if (job->failure) {
        std::rethrow_exception(std::exchange(job->failure, nullptr));
    }
    return std::move(job->results);
}

}  // namespace heron
