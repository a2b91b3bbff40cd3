#pragma once

#include <atomic>
#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace heron {

// The messages that reached the device while the game was away, kept until somebody removes them,
// and the way to send some: to this device at a later time, or to another player. For the main
// thread.
class NotificationInbox {
  public:
    NotificationInbox();  // becomes the program's one inbox
    virtual ~NotificationInbox();
    NotificationInbox(const NotificationInbox&) = delete;
    NotificationInbox& operator=(const NotificationInbox&) = delete;
    static NotificationInbox* Instance() { return instance; }  // null without one

    int Count() const { return static_cast<int>(texts.size()); }
    std::optional<std::string> Get(int index) const;  // the oldest first
    void RemoveAt(const std::vector<int>& positions);
    void Clear();

    // Takes what the device has received.
    void PullReceived();

    // Reminders are set while the game is away only.
    void OnPause();
    static void OnResume();

    // Reminds the player after `delay` ms. A tag tells the game what it was about.
    static void Schedule(int64_t delay, const std::string& title, std::string_view text);
    static void ScheduleKind(int kind, int64_t delay, const std::string& title,
                             std::string_view text);
    static void ScheduleTagged(int tag, int64_t delay, const std::string& title,
                               std::string_view text);

    // Sends a message through the game's server, in a job. `subject` tells the server whom it is
    // for.
    static void Push(const std::string& subject, std::string_view title, std::string_view text,
                     int priority = 100);
    static void PushTagged(int tag, const std::string& subject, std::string_view title,
                           std::string_view text);

    std::atomic<bool> isEnabled = true;  // off: nothing is sent to other players

    // Whether the device lets the game remind the player, in its own numbers; 0 without a say.
    int GetPermission() const { return permission; }
    void SetPermission(int newPermission);

  protected:
    virtual void RescheduleAll() {}
    virtual void OnInboxChanged() {}

  private:
    void Save() const;

    static inline std::atomic<NotificationInbox*> instance = nullptr;
    std::vector<std::string> texts;
    int permission;
};

}  // namespace heron
