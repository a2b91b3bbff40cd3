#pragma once

#include <array>
#include <cstdint>
#include <functional>
#include <map>
#include <string>
#include <string_view>
#include <vector>

#include "framework/core/bytes/bytes.h"

namespace heron {

class FieldStream;
class OnlineService;

// A letter of the harbour post. The game knows who writes; what he writes comes from the server.
struct Letter {
    std::string_view key;     // at the server
    std::string_view sender;  // of the ticket: what stands before and behind its number

    std::string source{};  // whom the server has it from; empty while there is none for this player
    int64_t time = 0;      // ms
    std::string text{"New"};
    std::string longText{};  // its pages, a line each
    bool isTaken = false;
    bool isHandedOut = false;  // what it brings

    // What the server hears of it: when it was taken, called back and handed out, in seconds since
    // 1970 or -1, and which of these came last.
    enum Stage : int32_t { Unknown = -1, Taken, CalledBack, HandedOut };
    std::array<int32_t, 3> stageTimes{-1, -1, -1};
    int32_t stage = Unknown;
    bool isReported = true;

    void SetStage(Stage next, int64_t at);  // ms
    std::string Report() const;
    void Fields(FieldStream& fields);
};

// What the server tells of a letter.
struct LetterContent {
    std::string source;
    int64_t time = 0;  // ms
    std::string text, longText;

    using List = std::map<std::string, LetterContent, std::less<>>;  // by the letters' keys
    static List Parse(const std::string& answer);                    // throws RequestFailed
};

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
    std::vector<int> Shown() const;  // those that are there for this player

    // Once a letter is taken.
    void HandOut(int number);
    // What the ticket is for.
    bool MayScreenTurn() const { return Get(Ticket).isHandedOut; }

    // --- Requests ---

    void Refresh();
    void Take(int number);  // when it fails nothing has changed

    // --- From run to run ---

    Bytes Save() const;
    void Load(ByteView bytes);  // all or nothing

  private:
    std::string Ask(std::string_view mode);
    void Tell(const std::vector<Letter>& news);
    void TellChanges();
    static void SetOwned(Letter& letter, bool isOwned);

    OnlineService& service;
    std::vector<Letter> letters;
    int taken = 0;  // how often a letter was; an answer from before tells nothing about it
};

}  // namespace heron
