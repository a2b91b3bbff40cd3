#include "framework/input/online/startup_steps.h"

#include <algorithm>
#include <utility>

namespace heron {

void StartupSteps::Add(Step step) {
    std::lock_guard lock(mutex);
    steps.push_back(std::move(step));
}

void StartupSteps::Clear() {
    std::lock_guard lock(mutex);
    steps.clear();
    current = 0;
    halves = {};
}

void StartupSteps::RunAll() {
    std::unique_lock lock(mutex);
    while (current < steps.size()) {
        const std::function<void()> work = steps[current].work;
        lock.unlock();
        if (work) {
            work();
        }
        lock.lock();
        ++current;
    }
}

int StartupSteps::GetProgress() const {
    std::lock_guard lock(mutex);
    if (std::ranges::none_of(steps, &Step::isExtra)) {
        return (halves[Login] + halves[Rest]) / 2;
    }
    int all = 0;
    int ready = 0;
    for (size_t i = 0; i < steps.size(); ++i) {
        const Step& step = steps[i];
        all += step.weight;
        if (i < current) {
            ready += step.weight;
        } else if (i == current && step.total > 0) {
            ready += step.done * step.weight / step.total;
        }
    }
    return all == 0 ? 0 : ready * 100 / all;
}

void StartupSteps::SetDone(std::string_view name, int done) {
    std::lock_guard lock(mutex);
    if (current < steps.size() && steps[current].name == name) {
        steps[current].done = std::clamp(done, 0, steps[current].total);
    }
}

void StartupSteps::Raise(Half half, int percent) {
    std::lock_guard lock(mutex);
    halves[half] = std::max(halves[half], std::min(percent, 100));
}

}  // namespace heron
