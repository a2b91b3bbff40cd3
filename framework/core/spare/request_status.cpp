#include "framework/core/spare/request_status.h"

#include <limits>

#include "framework/core/threads/worker_thread.h"

namespace heron {

void RequestStatus::Run() {
    *this = {.state = 0, .code = 2, .limit = std::numeric_limits<int>::max()};
    WorkerThread::SleepMs(200);
    state = 1;
    code = 1;
}

}  // namespace heron
