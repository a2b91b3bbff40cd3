#pragma once

#include <atomic>
#include <cstdint>
#include <exception>
#include <functional>
#include <memory>
#include <mutex>
#include <optional>
#include <string>
#include <string_view>
#include <type_traits>
#include <vector>

#include "framework/core/bytes/byte_reader.h"
#include "framework/core/bytes/bytes.h"
#include "framework/core/bytes/output_stream.h"
#include "framework/core/threads/job.h"
#include "framework/input/online/answer_replay.h"
#include "framework/input/online/app_table.h"
#include "framework/input/online/outbox.h"
#include "framework/input/online/periodic_upload.h"
#include "framework/input/online/service_address.h"
#include "framework/input/online/service_state.h"
#include "framework/input/online/startup_steps.h"

namespace heron {

// The client of the game's server: who the player is there, what was not sent yet, and the one road
// on which all calls go. A game derives from it and fills the hooks. There is none unless the
// settings name a server; then the program asks nobody anything, and plays whole. Its jobs use the
// hooks, so a class that derives from it calls Close in its destructor.
//
// Calls block, so they are made in jobs, and a job belongs to this object, not to the screen that
// wants its result: a screen that closes just drops it.
//
//     auto job = OnlineService::Instance()->StartJob([] { ... tables.SyncRecord(row) ... });
//     ... once a frame: if (job->IsDone()) { Show(job->Take()); }   // throws RequestFailed
class OnlineService {
  public:
    OnlineService();  // becomes the program's one client
    virtual ~OnlineService();
    OnlineService(const OnlineService&) = delete;
    OnlineService& operator=(const OnlineService&) = delete;
    static OnlineService* Instance() { return instance; }  // null while the online part is off

    // --- The run. For the main thread ---

    enum class Network { NotNeeded, AskedFor, Needed };
    struct Setup {
        std::string address;                   // of the server, as the settings have it
        int clientNumber = 0;                  // the game's version
        Network network = Network::NotNeeded;  // what a start does without one
    };

    // Takes up what WriteState gave in an earlier run. std::invalid_argument for an address that
    // may not be asked; what a reader throws for a damaged state. Then nothing has changed.
    void Initialize(const Setup& setup, const std::optional<Bytes>& savedState);

    void Start();     // logs in and brings everything up to date, in a job
    void Tick();      // once a frame: sends what waits
    void EndFrame();  // then saves, if somebody has asked for it
    void Resume();    // the program was away
    void Close();     // at quit: ends all jobs, saves; from now on every call fails

    // The job is kept until it has ended, whoever else forgets it.
    template <class Work>
    auto StartJob(Work work) {
        using Result = std::invoke_result_t<Work&>;
        auto job = std::make_shared<Job<Result>>(std::move(work));
        jobs.push_back(job);
        return job;
    }

    // --- Calls. For jobs; all throw RequestFailed ---

    // A call as ServiceAddress::Compose takes it. The player is logged in first if he is not yet.
    Bytes Get(std::string_view call);
    Bytes Post(std::string_view call, const Bytes& body);
    std::vector<Bytes> CallParts(std::string_view call, const std::optional<Bytes>& body = {});

    // The same without a login.
    std::vector<Bytes> Exchange(std::string_view call, const std::optional<Bytes>& body,
                                bool multipart);
    std::string ExchangeText(std::string_view call);

    // Another server, which hears nothing of the player. std::invalid_argument when it may not be
    // asked.
    static Bytes CallUrl(std::string_view server, std::string_view call,
                         const std::optional<Bytes>& body = {});

    // For developers; `replay` says what it is good for.
    void StartReplay(const std::vector<std::string>& extraPatterns = {});

    // Returns at once when he is logged in. When he cannot be, calls go on as the player of earlier
    // runs, unless the start needs the network.
    void Login();
    int64_t FetchServerTime();
    int RefreshRequiredVersion();

    // --- The player. From any thread ---

    bool IsLoggedIn() const { return loggedIn; }
    bool IsUnknownUser() const { return unknownUser; }  // the server has lost him
    std::string GetUserCode() const;                    // secret
    std::string GetUserNumber() const;                  // by which others find him; may be empty
    int32_t GetUserNumberInt() const;                   // -1 without one

    int GetClientNumber() const { return setup.clientNumber; }
    int GetRequiredVersion() const;  // of the game; its own when the server asks for none
    int GetLaunchCount() const;
    std::vector<std::string> GetNames() const;  // sent with the login
    std::vector<int> GetNumbers() const;        // the same as numbers
    bool HasServiceFlag() const;                // the player is a tester

    bool HasFlag(int bits) const;
    void SetFlag(int bits, bool on = true);
    void SetCallCode(std::string_view call, int a, int b, int c);  // digits; -1: the usual ones

    // Pages to open, and calls by their full address.
    std::string GetWebBaseUrl() const;
    std::string GetBaseUrl() const;
    std::string GetBundleIdentifier() const;  // as the server knows it
    std::string ComposeAddress(std::string_view call, const std::optional<Bytes>& body = {}) const;

    std::shared_ptr<const AppTable> GetAppTable() const;
    int GetProgress() const;  // of the start, percent
    bool IsStarted() const { return isStarted; }

    // --- What can wait. From any thread ---

    // Counts go to the server once in a run.
    void AddCount(Outbox::List list, std::string_view name, int64_t amount, bool save);

    // Sent when the player is logged in, in this run or a later one.
    void QueueRequest(std::string_view call, const std::optional<Bytes>& body, int maxAttempts = 2,
                      int maxAgeDays = 1);
    int DeferredCount() const { return outbox.RequestCount(); }

    // For jobs: sends both at once. Counters throw RequestFailed.
    void FlushCounters();
    bool SendDeferred();  // false when some have to wait

    // --- Saving ---

    // Asks for a save at the end of the frame: of the online data, or of the game too.
    void RaiseRequestLevel(bool withGame);
    void SaveState();  // at once on the main thread; others ask for it

    // Empty before Initialize: then there is nothing to replace an older state with.
    Bytes GetStateBytes() const;

    // The player's own data, kept apart from the client's.
    Bytes GetUserBytes() const;
    void SetUserBytes(ByteView bytes);
    void ResetUserData(int what);
    std::function<void()> userDataChanging;  // told first
    void SetNotificationsOn(bool on);
    bool GetNotificationsOn() const { return notificationsOn; }

    // The next start begins with a new user. Reset does it now; in a job.
    static void RequestStateReset();
    void Reset();

    std::atomic<bool> active = true;  // of the windows: whether they are shown
    AnswerReplay replay;
    PeriodicUpload upload{*this};

  protected:
    // --- What the game does ---

    virtual void PreInitialize() {}          // a player begins: forget what belongs to another
    virtual void AddSteps(StartupSteps&) {}  // to the start, behind OnStart
    virtual void OnStart() {}                // in the start's job, logged in or not
    virtual void OnLogin() {}                // in the job that has logged in: load his data
    virtual void OnTick() {}                 // main thread, once a frame
    virtual void WriteState() {}             // keeps GetStateBytes and GetUserBytes
    virtual void Refresh() { SaveState(); }  // saves the game too

    // What a login asks, before it goes, and what came back.
    virtual void BeforeSend(std::string& /*call*/, std::optional<Bytes>& /*body*/) {}
    virtual void AfterSend(std::string_view /*call*/, const std::optional<Bytes>& /*body*/,
                           const Bytes& /*answer*/) {}

    // Leads calls to another place of the server: gives the address, without its query, that takes
    // the place of this one. From any thread.
    virtual std::string RewriteUrl(const std::string& address) const { return address; }

    // Further data behind the client's own. Restoring must take all or nothing.
    virtual void RestoreExtra(ByteReader&) {}
    virtual void WriteExtra(OutputStream&) const {}
    virtual void ReadUserData(ByteReader&) {}
    virtual void WriteUserData(OutputStream&) const {}
    virtual void OnResetUserData(int) {}

  private:
    void JoinLogin();
    void LogInNow();
    void LoadAfterLogin();
    void TellLogin(int done);  // halves of it
    void TakeLogin(const LoginAnswer& answer);
    ServiceCaller Caller() const;
    std::vector<Bytes> Ask(const std::string& address, const std::optional<Bytes>& body,
                           bool multipart);

    void Restore(const std::optional<Bytes>& savedState);
    void CountLaunch();
    void BuildSteps();
    void RunSteps();
    void LoginStep();
    void AppTableStep();
    void LoadAppTable();
    void TakeAppTable(AppTable table);

    bool SendWaiting(bool withCounters);
    void SendRequest(const DeferredRequest& request);
    std::string NewNoticeKey() const;
    void SendNoticeKey();
    void TendJobs();
    void EndJobs();

    static inline std::atomic<OnlineService*> instance = nullptr;

    Outbox outbox;
    StartupSteps steps;
    Setup setup;  // as Initialize got it

    // For copies in and out; no work runs while it is held.
    mutable std::mutex mutex;
    ServiceState state;
    ServiceCaller caller;  // without the code, which `state` has
    LoginAnswer session;
    bool isTester = false;
    std::shared_ptr<const AppTable> appTable = std::make_shared<AppTable>();
    std::exception_ptr loginError;

    std::atomic<bool> initialised = false;
    std::atomic<bool> closed = false;
    std::atomic<bool> loggedIn = false;
    std::atomic<bool> unknownUser = false;
    std::atomic<bool> loginRuns = false;
    std::atomic<bool> sendingRuns = false;
    std::atomic<bool> isStarted = false;  // the start has come to its end
    std::atomic<bool> notificationsOn = true;
    std::atomic<int> requestLevel = 0;  // 1 asks for SaveState, 2 for Refresh
    std::string lastNoticeKey;          // of the job that sends, while there is one

    // The main thread's own.
    std::vector<std::shared_ptr<AnyJob>> jobs;
    std::shared_ptr<Job<bool>> sending;
    bool countersWait = true;  // once in a run
    int64_t nextSending = 0;   // ms
};

}  // namespace heron
