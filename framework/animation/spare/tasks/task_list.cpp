#include "framework/animation/spare/tasks/task_list.h"

#include <algorithm>
#include <utility>

#include "framework/core/threads/dispatcher.h"
#include "framework/core/threads/worker_thread.h"

namespace heron {

WorkItem::WorkItem(Work itemWork, std::string itemName)
    : name(std::move(itemName)), work(std::move(itemWork)) {}

bool WorkItem::IsSameWork(const WorkItem& other) const {
    return name == other.name && (!name.empty() || target == other.target);
}

void TaskList::Add(WorkItem::Work work, std::string name) {
    AddOrReplace(WorkItem(std::move(work), std::move(name)));
}

void TaskList::AddOrReplace(WorkItem item) {
    const auto same = std::ranges::find_if(
        items, [&item](const WorkItem& other) { return other.IsSameWork(item); });
    if (same == items.end()) {
        items.push_back(std::move(item));
    } else {
        *same = std::move(item);
    }
}

void TaskList::RunAll() {
    WorkerThread worker([this] {
        for (WorkItem& item : items) {
            Run(item);
        }
    });
    worker.Start();
    Dispatcher::WaitUntil([&worker] { return !worker.IsRunning(); }, 10, 0);

    std::lock_guard lock(mutex);
    for (const WorkItem& item : items) {
        if (item.state == WorkItem::State::Failed) {
            std::rethrow_exception(item.error);
        }
        if (item.state != WorkItem::State::Finished) {
            throw Interrupted();
        }
    }
}

void TaskList::Run(WorkItem& item) {
    const auto enter = [&](WorkItem::State state, std::exception_ptr error) {
        std::lock_guard lock(mutex);
        item.state = state;
        item.error = std::move(error);
    };
    if (item.state == WorkItem::State::Finished) {
        return;
    }
    enter(WorkItem::State::Running, nullptr);
    try {
        if (item.work) {
            item.work(item.name);
        }
        enter(WorkItem::State::Finished, nullptr);
    } catch (const std::exception&) {
        enter(WorkItem::State::Failed, std::current_exception());
    }
}

int TaskList::Progress() const {
    std::lock_guard lock(mutex);
    const auto finished = std::ranges::count(items, WorkItem::State::Finished, &WorkItem::state);
    return items.empty() ? 0 : static_cast<int>(finished * 100 / std::ssize(items));
}

}  // namespace heron
