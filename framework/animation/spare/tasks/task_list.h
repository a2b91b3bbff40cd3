#pragma once

#include <exception>
#include <functional>
#include <memory>
#include <mutex>
#include <string>
#include <vector>

namespace heron {

// One piece of work of a TaskList.
class WorkItem {
  public:
    using Work = std::function<void(const std::string& name)>;  // gets the item's own

    WorkItem(Work work, std::string name);

    // Fills `field` with what `load` answers, unless it is filled already. The field must outlive
    // the item.
    template <class T>
    static WorkItem Fill(std::shared_ptr<T>& field, std::function<std::shared_ptr<T>()> load) {
        WorkItem item(
            [&field, load = std::move(load)](const std::string&) {
                if (!field) {
                    field = load();
                }
            },
            {});
        item.target = &field;
        return item;
    }

    // Items are the same work when they have the same name, or no name and the same field.
    bool IsSameWork(const WorkItem& other) const;

  private:
    friend class TaskList;
    enum class State { New, Running, Finished, Failed };

    std::string name;
    const void* target = nullptr;
    Work work;
    State state = State::New;
    std::exception_ptr error;
};

// Runs work on one worker, item by item, while the caller waits. The list must not be changed
// meanwhile.
class TaskList {
  public:
    // Takes the place of an item that is the same work.
    void Add(WorkItem::Work work, std::string name);
    void AddOrReplace(WorkItem item);

    // Runs all items that are not finished yet. When all have ended, throws the error of the first
    // one that failed; the next call tries those again. Throws Interrupted when its worker was
    // stopped.
    void RunAll();

    int Progress() const;  // finished items, percent; from any thread

  private:
    void Run(WorkItem& item);

    mutable std::mutex mutex;  // for the states and errors of the items
    std::vector<WorkItem> items;
};

}  // namespace heron
