#include "framework/input/spare/reports/service_reports.h"

#include <algorithm>

#include "framework/core/program/debug_log.h"
#include "framework/core/program/framework_config.h"
#include "framework/core/text/culture.h"
#include "framework/core/text/text_util.h"
#include "framework/core/text/utf8.h"
#include "framework/core/threads/dispatcher.h"
#include "framework/core/threads/worker_thread.h"
#include "framework/core/time/calendar.h"
#include "framework/core/time/date_value.h"
#include "framework/core/time/server_clock.h"
#include "framework/input/online/online_service.h"
#include "framework/input/online/online_texts.h"
#include "framework/input/online/web_request_client.h"

namespace heron {

namespace {

using namespace online_texts;

constexpr int Attempts = 3;
constexpr int64_t Pause = 100;  // ms between them
constexpr int QueuedAttempts = 15;
constexpr std::string_view RecordEnd = "^";

// What a player typed must not end a field or a record.
std::string Clean(std::string text) {
    std::ranges::replace_if(
        text, [](char c) { return c == '\t' || c == '\n' || c == '^'; }, ' ');
    return text;
}

// With a person who left the language to the system, his culture may count.
std::string AppKey(const OnlineService& service) {
    const bool tells = FrameworkConfig::cultureSuffix && FrameworkConfig::languageSetting == -1;
    const bool isJapanese = tells && Culture::Current().language == JapaneseTag;
    return service.GetBundleIdentifier() + (isJapanese ? "-" + std::string(JapaneseTag) : "");
}

// A report is never worth an error: nobody but the game itself wants to send it.
template <class Work>
int TryToSend(int otherwise, Work work) {
    try {
        return work();
    } catch (const ReportRejected&) {
        throw;
    } catch (const std::exception& error) {
        DebugLog::Log(error.what(), "ServiceReports");
        return otherwise;
    }
}

}  // namespace

void ReportEntry::Fields(FieldStream& fields) {
    fields.Text(text1);
    fields.Text(text2);
    fields.Text(text3);
    fields.Int64(time);
    fields.Bool(enabled);
    fields.Int32(value1, value2);
}

std::string ReportEntry::ToString() const {
    return text1 + " " + std::to_string(time) + " " + text2;
}

std::string ReportEntry::FormatTime(bool dateOnly) const {
    if (time <= 0) {
        return "";
    }
    const DateValue at(Calendar(time, TimeZone::GetDefault()));
    return dateOnly ? at.ToDayText() : at.ToText();
}

std::string ServiceReports::Record(Kind kind, const ReportEntry& entry) const {
    return TextUtil::Join(
        {std::to_string(static_cast<int>(kind)), Clean(entry.text2), Clean(entry.text1),
         AppKey(service), std::to_string(entry.value1), std::to_string(entry.value2),
         std::to_string(entry.time), Clean(entry.text3)},
        FieldSeparator);
}

int ServiceReports::SendReports(Kind kind, const std::vector<ReportEntry>& entries,
                                bool queueOnly) {
    std::vector<std::string> records;
    for (const ReportEntry& entry : entries) {
        if (entry.enabled) {
            records.push_back(Record(kind, entry) +
                              std::string(kind == Kind::Event ? RecordEnd : ""));
        }
    }
    if (service.GetUserCode().empty() || records.empty() || kind == Kind::Query) {
        return Failed;
    }
    const std::string text = TextUtil::Join(records, LineSeparator);
    const Bytes body(text.begin(), text.end());
    int result = Failed;
    if (queueOnly) {
        service.QueueRequest(std::string(ReportCall) + ServiceAddress::Param(ReportQueued, FlagSet),
                             body, QueuedAttempts, DeferredRequest::NoLimit);
        result = 0;
    } else {
        if (kind == Kind::Status) {
            service.SendDeferred();
        }
        for (int attempt = 0; attempt < Attempts; ++attempt) {
            try {
                result = ReadAnswer(service.CallParts(ReportCall, body), attempt == 0 ? 0 : Failed);
                break;
            } catch (const RequestFailed& error) {
                DebugLog::Log(error.what(), "ServiceReports");
                WorkerThread::SleepMs(Pause);
            }
        }
    }
    if (kind != Kind::Install && PeriodicUpload::GetPeriodicSyncFlag()) {
        PeriodicUpload::MarkCheckFailedAndSave();
    }
    return result;
}

int ServiceReports::ReadAnswer(const std::vector<Bytes>& parts, int before) {
    int result = before;
    if (parts.empty()) {
        throw RequestFailed("a report without an answer");
    }
    for (const Bytes& part : parts) {
        if (part.size() > 4) {
            serverMessages.push_back(Utf8::Decode(part));
            result = 1;
        } else if (part.size() == 4) {
            ByteReader in{ByteView(part)};
            result = BinarySerializer::ReadInt32(in);
        } else if (!part.empty()) {
            throw RequestFailed("the answer to a report is cut short");
        }
    }
    return result;
}

int ServiceReports::Send(Kind kind, const std::vector<ReportEntry>& entries, bool queueOnly) {
    const bool asksNow = !queueOnly && !Dispatcher::IsMainThread();
    const int answer = asksNow ? SendReports(kind, entries, false) : 0;
    if (answer == 1) {
        return 1;
    }
    if (kind == Kind::Event && (answer == 2 || answer == 3)) {
        throw ReportRejected("the server does not want this event");
    }
    const bool isQueued = SendReports(kind, entries, true) == 0;
    if (isQueued) {
        service.SaveState();
    }
    return isQueued && queueOnly ? 1 : 0;
}

int ServiceReports::SendEventReport(ReportEntry entry, bool queueOnly) {
    entry.time = ServerClock::Now();
    entry.enabled = true;
    return TryToSend(0, [&] { return Send(Kind::Event, {std::move(entry)}, queueOnly); });
}

int ServiceReports::SendStatusReport(std::vector<ReportEntry> entries, bool queueOnly) {
    return TryToSend(0, [&] { return Send(Kind::Status, entries, queueOnly); });
}

int ServiceReports::SendStatusReport(int32_t value1, int32_t value2) {
    return SendStatusReport({{"", "", value1, value2, "status", ServerClock::Now(), true}}, false);
}

int ServiceReports::SendInstallReport() {
    return TryToSend(Failed, [&] {
        return SendReports(Kind::Install, {{"install", "first", 0, 0, "-", -1, true}}, false);
    });
}

std::optional<std::string> ServiceReports::Query(std::string_view first, std::string_view second,
                                                 std::string_view third, bool flag) {
    const ReportEntry entry{std::string(first), std::string(second), 0, 0,
                            std::string(third), ServerClock::Now()};
    const std::string text = Record(Kind::Query, entry) + std::string(RecordEnd) +
                             std::string(flag ? FlagSet : FlagClear);
    try {
        const std::vector<Bytes> parts =
            service.CallParts(ReportCall, Bytes(text.begin(), text.end()));
        if (!parts.empty() && parts[0].size() > 4) {
            return Utf8::Decode(parts[0]);
        }
    } catch (const RequestFailed& error) {
        DebugLog::Log(error.what(), "ServiceReports");
    }
    return std::nullopt;
}

}  // namespace heron
