#pragma once

#include <atomic>
#include <map>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "framework/core/bytes/bytes.h"
#include "game/screens/online/content_record.h"
#include "game/screens/online/letter.h"
#include "game/screens/online/letter_queue.h"
#include "game/screens/online/stage_record.h"

namespace heron {

class OnlineService;

// The player's letters. He takes one from the server and has what it brings from then on, in later
// runs too, until the server no longer counts it as his.
//
// What it knows belongs to the main thread. Requests run in jobs and throw RequestFailed. What they
// have changed at the server is noted here before they return, whether anybody still waits or not.
class LetterBox {
  public:
    explicit LetterBox(OnlineService& itsService);

    // --- What is known ---

    static constexpr int Ticket = 0;  // brings something; the others only words
    const Letter& Get(int number) const { return letters.at(static_cast<size_t>(number)); }
    // Those that are there for this player. Of a series it is the first that he has not taken, or
    // the last.
    std::vector<int> Shown() const;

    bool HasNewContent();  // something that he has never opened
    void MarkRead(int number);
    bool hasSeenPage = false;  // of a letter that he has left where it was

    // --- What waits for the player. Once a frame ---

    // Works off what can be done. Some of it only where a game runs.
    void Process(bool isInShop);
    // A passing letter is his, but the server could not be told.
    bool HasPendingChanges(bool isInShop) const;

    // Once a letter is taken, or delivered.
    void HandOut(int number);
    // What the ticket is for.
    bool MayScreenTurn() const { return Get(Ticket).isHandedOut; }

    // A word from the post itself. He reads it once.
    std::optional<std::string> GetWord() const;
    void TakeWord();

    // --- Requests ---

    // Which are his, and with `withTexts` what all of them hold.
    void Refresh(bool withTexts);
    void Take(int number);  // when it fails nothing has changed
    void TellChanges();     // of what he has done meanwhile

    // --- From run to run ---

    Bytes Save() const;
    void Load(ByteView bytes);  // all or nothing

    // The part that belongs to his games.
    Bytes SaveShared() const;
    void LoadShared(ByteView bytes);
    void ResetShared();  // it is handed out anew
    void Forget();       // another player begins

    // In a job: asks first. Then the server hears of nothing that happened until now.
    void ConfirmClearStages(const std::string& question);

  private:
    Letter& At(int number) { return letters.at(static_cast<size_t>(number)); }
    std::vector<int> Rows(const std::vector<int>& there) const;
    bool CanRun(int number, LetterRequest::Kind kind, bool isInShop) const;
    bool Begin(const LetterRequest& request);
    void FinishCallBack(const LetterRequest& request);
    void UseUp(Letter& letter);

    void Stamp(const std::string& key, const std::string& source, StageRecord::Stage stage,
               int64_t at, bool isKnown = false);
    bool WasHandedOut(const std::string& key) const;
    void TellSoon();
    void Tell(const std::vector<StageRecord>& news);

    std::string Ask(std::string_view mode, const std::vector<std::string>& keys);
    LetterContent::List AskForTexts(const std::vector<std::string>& keys);
    void TakeContent(Letter& letter, const LetterContent::List& known, bool areAll);
    void TakeOwned(Letter& letter, bool isOwned);
    void TakeDelivered(Letter& letter, const LetterGoods& goods);
    void TakeCommands(const LetterGoods& goods);

    void LoadOlder(ByteView bytes);

    OnlineService& service;
    std::vector<Letter> letters;
    LetterQueue queue{letters};
    std::vector<StageRecord> stages;
    ContentLists contents;
    std::atomic<bool> isTelling = false;
    int taken = 0;  // how often a letter was; an answer from before tells nothing about it
};

}  // namespace heron
