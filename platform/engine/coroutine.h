#pragma once

#include <coroutine>
#include <exception>
#include <memory>
#include <utility>

namespace engine {

struct NextFrame {};

// A piece of work that runs over several frames on the main thread, one step a frame, after the
// game's update. Write it as a function that returns Coroutine:
//
//     Coroutine Greet(std::string name) {
//         co_await NextFrame();                  // go on in the next frame
//         co_await StartCoroutine(Count(name));  // go on when the other one has ended
//     }
//
// Its first step comes with the first StepCoroutines after StartCoroutine. An error ends it:
// whoever waits for it gets the exception, else it is logged. Arguments outlive the call, so pass
// values.
class Coroutine {
  public:
    struct promise_type;

    bool IsDone() const;
    void Stop() const;  // it takes no further step; one that waits for it goes on

  private:
    struct State;
    struct Wait;
    friend struct CoroutineList;

    explicit Coroutine(std::shared_ptr<State> shared) : state(std::move(shared)) {}
    std::shared_ptr<State> state;
};

Coroutine StartCoroutine(Coroutine coroutine);

void StepCoroutines();  // the loop calls it
void StopCoroutines();  // ends all of them

struct Coroutine::State {
    explicit State(std::coroutine_handle<promise_type> made) : handle(made) {}
    ~State() { handle.destroy(); }
    State(const State&) = delete;
    State& operator=(const State&) = delete;

    std::coroutine_handle<promise_type> handle;
    std::shared_ptr<State> waitsFor;
    std::exception_ptr error;
    bool done = false;
};

struct Coroutine::Wait {
    std::shared_ptr<State> other;

    bool await_ready() const { return other->done; }
    void await_suspend(std::coroutine_handle<promise_type> waiting) const;
    void await_resume() const {
        if (other->error) {
            std::rethrow_exception(other->error);
        }
    }
};

struct Coroutine::promise_type {
    State* state = nullptr;  // owns this object

    Coroutine get_return_object() {
        auto made =
            std::make_shared<State>(std::coroutine_handle<promise_type>::from_promise(*this));
        state = made.get();
        return Coroutine(std::move(made));
    }
    std::suspend_always initial_suspend() const { return {}; }
    std::suspend_always final_suspend() const noexcept { return {}; }
    void return_void() const {}
    void unhandled_exception() const { state->error = std::current_exception(); }

    std::suspend_always await_transform(NextFrame) const { return {}; }
    Wait await_transform(const Coroutine& other) const { return Wait{other.state}; }
};

inline void Coroutine::Wait::await_suspend(std::coroutine_handle<promise_type> waiting) const {
    waiting.promise().state->waitsFor = other;
}

}  // namespace engine
