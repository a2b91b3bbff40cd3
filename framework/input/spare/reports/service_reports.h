#pragma once

#include <cstdint>
#include <optional>
#include <stdexcept>
#include <string>
#include <string_view>
#include <vector>

#include "framework/core/bytes/bytes.h"
#include "framework/data/codec/field_stream.h"

namespace heron {

class OnlineService;

// One line of a report to the game's server.
struct ReportEntry {
    std::string text1;
    std::string text2;
    int32_t value1 = 0;
    int32_t value2 = 0;
    std::string text3 = "-";
    int64_t time = -1;  // ServerClock
    bool enabled = false;

    void Fields(FieldStream& fields);
    std::string ToString() const;
    std::string FormatTime(bool dateOnly) const;  // empty without a time
};

// The server does not want this event.
class ReportRejected : public std::runtime_error {
    using std::runtime_error::runtime_error;
};

// Tells the game's server what has happened. What cannot be told at once is queued and told later,
// maybe in another run. Nothing is told before the first login.
class ServiceReports {
  public:
    explicit ServiceReports(OnlineService& itsService) : service(itsService) {}

    enum class Kind { Install = 1, Event = 2, Status = 3, Query = 5 };
    static constexpr int Failed = -1;

    // In a job it asks at once, on the main thread or with `queueOnly` it only queues. 1 when the
    // server took it, or when it was to be queued and is; 0 when it has to wait.
    int SendEventReport(ReportEntry entry, bool queueOnly);  // throws ReportRejected
    int SendStatusReport(std::vector<ReportEntry> entries, bool queueOnly);
    int SendStatusReport(int32_t value1, int32_t value2);

    // For jobs.
    int SendInstallReport();
    std::optional<std::string> Query(std::string_view first, std::string_view second,
                                     std::string_view third, bool flag);

    // The enabled entries as one report: the server's answer, 0 when queued, or Failed.
    int SendReports(Kind kind, const std::vector<ReportEntry>& entries, bool queueOnly);

    std::vector<std::string> serverMessages;  // texts that came as answers

  private:
    int Send(Kind kind, const std::vector<ReportEntry>& entries, bool queueOnly);
    std::string Record(Kind kind, const ReportEntry& entry) const;
    int ReadAnswer(const std::vector<Bytes>& parts, int before);

    OnlineService& service;
};

}  // namespace heron
