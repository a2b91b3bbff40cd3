#pragma once

#include <cstdint>
#include <map>
#include <string>
#include <string_view>
#include <vector>

namespace heron {

// A letter of the harbour post. The game knows who writes; what he writes comes from the server.
struct Letter {
    enum Flag : uint8_t {
        Passing = 1,  // gone once the player has it; the server can send it again
        InShop = 2,   // what it brings is handed out where a game runs
        Unasked = 4,  // the server is not asked what it holds
        Kept = 8,     // the one flag that saved data bring back
    };

    Letter(uint8_t itsFlags, std::string_view code, std::string_view itsSender);

    bool Has(Flag flag) const { return (flags & flag) != 0; }

    uint8_t flags;
    std::string key;          // at the server: the code behind the game's own prefix
    std::string_view sender;  // of one with a parcel: what stands before and behind its number

    // The code tells what it brings: view.yes is one of `view`, points.5 are five. A fourth piece
    // makes it a part of a series, as in note.hugo.review.2.
    std::string group, item;
    int itemCount = 0;
    bool isMarked = false;  // by a piece m-...
    std::string series;
    int part = -1;

    // As the server tells it.
    std::string source;  // whom it has it from; empty while there is none for this player
    int64_t time = 0;    // ms
    std::string text{"New"};
    std::string longText{};  // its pages, a line each
    bool isOver = false;     // it is no longer open to everybody

    bool isTaken = false;
    bool isHandedOut = false;  // what it brings
    bool isDelivered = false;  // a passing one lies there for the player
    bool isUsed = false;       // he has it, and the server does not know yet

    // Taken, and what it brings still waits for him.
    bool IsWaiting() const { return isTaken && !isHandedOut && !isDelivered; }
};

// What the server tells of a letter.
struct LetterContent {
    std::string source;
    int64_t time = 0;  // ms
    std::string text, longText;
    bool isOver = false;

    using List = std::map<std::string, LetterContent, std::less<>>;  // by the letters' keys
    static List Parse(const std::string& answer);                    // throws RequestFailed

    // Foreign words: shown as they stand, without control characters.
    static std::string CleanText(std::string text);
};

// What the server has for the player without being asked about it.
struct LetterGoods {
    std::map<std::string, std::string, std::less<>> letters;  // passing ones: their sources by key
    std::vector<std::string> commands;                        // see LetterRequest

    static LetterGoods Parse(const std::string& answer);
};

}  // namespace heron
