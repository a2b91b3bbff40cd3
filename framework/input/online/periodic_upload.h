#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <optional>

#include "framework/core/bytes/bytes.h"
#include "framework/core/threads/job.h"

namespace heron {

class OnlineService;

// Sends the game's data to its server every three to seven days, if the game gives any. What failed
// is tried again after a while: longer each time. For the main thread, if not said otherwise.
class PeriodicUpload {
  public:
    explicit PeriodicUpload(OnlineService& itsService) : service(itsService) {}

    // Gives the data, in a job. When it gives none, or fails, it is asked again soon.
    using Provider = std::function<std::optional<Bytes>()>;
    void ScheduleUpload(Provider newProvider);  // the time between is chosen once for good
    void SetUpload(Provider newProvider, int64_t delayMs);

    void StartCheckIfDue();  // once a frame

    // The player may forbid it. Any thread.
    static bool GetPeriodicSyncFlag();
    static void SetPeriodicSyncFlag(bool on);

    // Makes an upload due; when the last one was, in ms. Any thread.
    static void MarkCheckFailedAndSave();
    static int64_t GetLastCheckTime();

    // For jobs: sends the data now. Throws RequestFailed.
    void UploadData(const Bytes& data);

    // With a mark in front when it got shorter.
    static Bytes CompressIfSmaller(const Bytes& data);

  private:
    struct Outcome {
        int errors;    // one after the other
        int64_t rest;  // ms until the next check
    };
    Outcome RunCheck(const Provider& give, int errors);
    bool IsDue() const;

    OnlineService& service;
    Provider provider;
    int64_t uploadDelayMs = 0;
    std::shared_ptr<Job<Outcome>> check;
    int64_t nextCheck = 0;     // ms
    int backgroundErrors = 0;  // one after the other
};

}  // namespace heron
