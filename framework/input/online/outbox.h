#pragma once

#include <cstdint>
#include <functional>
#include <mutex>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "framework/core/bytes/bytes.h"

namespace heron {

class FieldStream;

// How often something has happened, until the server knows it.
struct UsageCounter {
    std::string name;
    int64_t amount = 0;

    std::string ToString() const;  // launch+1
};

// A request that can wait: for the network, for a login, for the next start.
struct DeferredRequest {
    static constexpr int NoLimit = -1;

    std::string address;  // whole
    std::optional<Bytes> body;
    int64_t queuedAt = 0;       // ServerClock
    int attempts = 0;           // so far
    int maxAgeDays = NoLimit;   // given up after so many whole days
    int maxAttempts = NoLimit;  // and after so many attempts

    bool MayTryAgain(int64_t now) const;
};

// What the server shall know some day. Everything stays here, and thus in the saved state, until it
// has arrived. From any thread.
class Outbox {
  public:
    enum List { Usage, Further };  // they go by different calls

    struct Content {
        std::vector<UsageCounter> counters[2];
        std::vector<DeferredRequest> requests;  // oldest first

        void Fields(FieldStream& fields);
    };
    Content GetContent() const;
    void SetContent(Content newContent);

    void AddCount(List list, std::string_view name, int64_t amount);
    void AddRequest(DeferredRequest request);
    int RequestCount() const;

    // For one sender at a time. `send` blocks and throws RequestFailed.

    // All counts of a list as one text.
    void SendCounters(List list, const std::function<void(const std::string& counts)>& send);

    // The requests one by one until one fails. That one goes behind the others, if it may try
    // again. False when the rest has to wait.
    bool SendRequests(const std::function<void(const DeferredRequest& request)>& send);

  private:
    std::optional<DeferredRequest> Begin();  // with the first one, which stays until it ends
    void End(bool triesAgain);

    mutable std::mutex mutex;
    Content content;
};

}  // namespace heron
