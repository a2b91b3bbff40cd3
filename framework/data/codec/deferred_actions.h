#pragma once

#include <deque>
#include <functional>
#include <utility>
#include <vector>

namespace heron {

// Work put off until all data are read: references between records can be followed only then. Lists
// can be stacked, so that what is loaded inside something else has a list of its own.
class DeferredActions {
  public:
    using Action = std::function<void()>;

    void Add(Action action) { lists.back().push_back(std::move(action)); }

    // Runs the current list in order, with what its actions add. Each is taken off the list first:
    // one that throws ends the run, and the next run goes on behind it.
    void Run();
    void Clear() { lists.back().clear(); }

    void Push() { lists.emplace_back(); }  // starts a new list
    void Pop();  // runs it and goes back to the one before, if there is one

  private:
    std::vector<std::deque<Action>> lists{1};
};

}  // namespace heron
