#pragma once

#include <array>
#include <functional>
#include <mutex>
#include <string>
#include <string_view>
#include <vector>

namespace heron {

// What a start does one after the other, and how far it is.
class StartupSteps {
  public:
    // `weight` is its share of the whole. While it runs, its work may tell how much of `total` is
    // done. A game's own step is told apart, for then shares count in place of halves.
    struct Step {
        std::string name;
        std::function<void()> work;
        int total = 1;
        int weight = 1;
        bool isExtra = false;
        int done = 0;
    };
    void Add(Step step);
    void Clear();

    // Runs the steps that have not run yet. An error ends the run; the next one tries that step
    // again.
    void RunAll();

    // From any thread.
    int GetProgress() const;                        // percent
    void SetDone(std::string_view name, int done);  // of that step, while it runs

    // The two halves of a start without extra steps, in percent; they never go back.
    enum Half { Login, Rest };
    void Raise(Half half, int percent);

  private:
    mutable std::mutex mutex;
    std::vector<Step> steps;
    size_t current = 0;
    std::array<int, 2> halves{};
};

}  // namespace heron
