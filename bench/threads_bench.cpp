#include "bench/bench.h"
#include "framework/core/threads/dispatcher.h"
#include "framework/core/threads/worker_thread.h"

namespace {

constexpr int Batch = 10'000;

// Nanoseconds of a call, taken while a worker makes `Batch` of them and the main thread serves it.
double TimeCalls(bool wait) {
    const double batch = bench::Time([wait] {
        heron::WorkerThread worker([wait] {
            for (int i = 0; i < Batch; i++) {
                heron::Dispatcher::Invoke([] {}, wait);
            }
        });
        worker.Start();
        worker.Join();
    });
    return batch / Batch;
}

const bench::Measurement threads("threads", [] {
    heron::Dispatcher::Attach();
    bench::Print("calls to the main thread, queued", 1e6 / TimeCalls(false), "thousand/s");
    bench::Print("calls to the main thread, waited for", 1e6 / TimeCalls(true), "thousand/s");
});

}  // namespace
