#pragma once

#include <cstdint>
#include <functional>
#include <optional>
#include <type_traits>
#include <utility>

namespace heron {

// The way to the main thread, on which the game's state, its windows and the engine live. Other
// threads queue calls; the main thread serves them several times a frame, first come, first served.
// On the main thread itself a call runs at once.
class Dispatcher {
  public:
    // Makes the calling thread the main one and opens the queue. Before that every thread counts as
    // the main thread, so that tools and tests need no loop.
    static void Attach();
    static bool IsMainThread();

    // Any thread. With `wait` it returns when the work has run, and throws what the work threw.
    // Without, errors are only logged. A waiting thread that is stopped or interrupted withdraws
    // its call and throws Interrupted; work that has begun is waited for. So no destructor may
    // wait.
    static void Invoke(std::function<void()> work, bool wait);

    // The same for work with a result; always waits.
    template <class Work>
    static auto InvokeFunc(Work work) {
        std::optional<std::decay_t<std::invoke_result_t<Work&>>> result;
        Invoke([&] { result.emplace(work()); }, true);
        return std::move(*result);
    }

    // What follows is for the main thread alone.

    // Runs the queued calls, also those that they queue; returns how many succeeded.
    static int RunQueued();

    // True when no call is queued and no worker can go on before the clock has moved. A loop with a
    // manual clock moves it only then, so that workers take the same number of frames on every
    // machine.
    static bool IsSettled();

    // Runs calls as they come for `ms` of real time; with a manual clock only until all is settled.
    static int Serve(int64_t ms);

    // Inside the frame's update the work runs now (true), otherwise in the next RunDeferred.
    static bool RunNowOrDefer(std::function<void()> work);
    static int RunDeferred();
    static inline bool inUpdate = false;  // kept by the frame loop

    // Waits until the condition holds (true), or for more than `timeoutMs` when that is above 0
    // (false); looks again every `sleepMs`. The main thread serves its queue and lets the player's
    // input through. Other threads may call it too, they only sleep.
    static bool WaitUntil(const std::function<bool()>& condition, int64_t sleepMs,
                          int64_t timeoutMs);
    static bool IsInNestedWait();

    // The same without input and without an end.
    static void ServeUntil(const std::function<bool()>& condition);

    // Lets the player's input through for `ms`, every 50 ms. An error in a round is only logged.
    static void PumpFor(int64_t ms);
    static inline std::function<void()> inputPump;  // hands one round of input to the view

    // At quit, after the last round. Calls that wait, or come later and want to, throw Interrupted;
    // the others are dropped.
    static void Close();
};

}  // namespace heron
