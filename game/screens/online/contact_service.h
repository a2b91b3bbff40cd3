#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "framework/core/bytes/bytes.h"
#include "framework/data/codec/data_table.h"

namespace heron {

class Accounts;
class FieldStream;
class OnlineService;

// Another player, as the game's server knows him.
struct ContactEntry {
    enum State { Pending = 1, Accepted = 3 };  // he has asked; both are friends

    std::string name;  // ends in the mark of typed names, so that nobody translates it
    std::string id;    // 1001@shop
    int32_t state = Pending;
    int32_t points = 0;  // minutes that he has played
    int32_t extra = 0;   // nobody knows what for

    // std::invalid_argument or std::out_of_range when the line makes no sense.
    static ContactEntry Parse(std::string_view line);
    void Fields(FieldStream& fields);
};

// The player's friends in other shops. He gets points for the time that they play, and a gift for
// each new one.
//
// What it knows belongs to the main thread. Requests run in jobs and throw RequestFailed. What they
// have changed at the server is noted here before they return, whether anybody still waits or not.
class ContactService {
  public:
    explicit ContactService(OnlineService& itsService) : service(itsService) {}

    static constexpr int ContactLimit = 5;

    // --- What is known ---

    bool IsRegistered() const { return !Name().empty(); }
    const std::string& Name() const { return record.texts[0]; }
    int32_t Minutes() const { return record.ints[MinutesPlayed]; }
    int32_t PointsReceived() const { return record.ints[TotalPoints]; }
    const std::vector<ContactEntry>& Contacts() const { return contacts; }
    const std::vector<ContactEntry>& Pending() const { return pending; }
    bool IsFull() const { return contacts.size() >= ContactLimit; }

    // 1 to 12 letters, blanks at its ends apart.
    static bool IsValidName(std::string_view typed);

    bool IsExplained() const { return (record.ints[Flags] & Explained) != 0; }
    void SetExplained();

    // --- Requests ---

    void Register(const std::string& name);  // a new name replaces the old one
    void Refresh();                          // the friends, and what they have earned
    std::optional<ContactEntry> FindByCode(const std::string& code);
    std::optional<ContactEntry> FetchOwnEntry();  // as others see him; none without a name
    // std::logic_error without a name: a friend would not know who he is.
    void SendRequest(const std::string& id);
    void Accept(const std::string& id);
    void Remove(const std::string& id);

    // --- What friends bring ---

    enum class Offer { None, Reward, Gift };

    // Once in each frame of play: counts the minutes, and tells what the player may have now.
    Offer Tick();
    int32_t AmountOf(Offer offer) const;  // points
    void Decline(Offer offer);            // until the next start
    void Take(Offer offer, Accounts& accounts);
    const std::vector<ContactEntry>& Givers() const { return received; }  // of the gift

    // --- From run to run ---

    Bytes Save() const;
    void Load(ByteView bytes);  // all or nothing
    void ClearDeclined();       // he is asked again
    void Forget();              // another player begins

  private:
    // What was counted of a friend already. Friends who have left stay on the list: whoever comes
    // back does not bring everything once more.
    struct ClaimedEntry {
        static constexpr int32_t Gone = -1;

        std::string id;
        int32_t points = 0;
        int32_t state = ContactEntry::Accepted;

        void Fields(FieldStream& fields);
    };

    enum Int { Flags, MinutesPlayed, PointsAtStart, RewardPoints, TotalPoints, Spare, IntCount };
    static constexpr int32_t Explained = 1;
    static DataTable EmptyRecord() {
        return {.ints = std::vector<int32_t>(IntCount), .texts = {""}, .blobs = {{}, {}}};
    }

    std::string Ask(std::string_view mode, const std::string& parameters = {});
    void AskAbout(std::string_view mode, const std::string& id, bool withLimit);
    void ReportMinutes();
    void TakeList(const std::vector<ContactEntry>& listed);
    int32_t CountNews(const ContactEntry& contact);

    OnlineService& service;
    DataTable record = EmptyRecord();
    std::vector<ClaimedEntry> claimed;
    std::vector<ContactEntry> contacts, pending;
    std::vector<ContactEntry> received;  // new friends whose gift still waits

    bool isRewardDeclined = false;
    bool isGiftDeclined = false;
    static constexpr int32_t NeverReported = -1;
    int32_t reportedMinutes = NeverReported;
    int64_t lastSecond = -1;  // ms
    int seconds = 0;          // of the next minute
};

}  // namespace heron
