#pragma once

namespace heron {

// The outcome of a request that always succeeds, after a short wait.
struct RequestStatus {
    int state = 0;  // 1 when it has ended
    int code = 2;   // 1 for success
    int limit = 0;

    void Run();  // waits 200 ms; a stopped worker gets Interrupted
};

}  // namespace heron
