#pragma once

#include <cstdint>
#include <functional>
#include <string>
#include <vector>

#include "game/screens/online/letter.h"

namespace heron {

class FieldStream;

// What waits to be done for the player: something with a letter, or a command of the server.
struct LetterRequest {
    enum Kind : uint8_t { HandOut, CallBack };

    static constexpr int NoLetter = -1;
    int letter = NoLetter;  // its number

    // `7<TAB>The ferry is late.` is a word from the post, with its number. `view.yes,Greta` names a
    // thing and who sends it.
    std::string command{};
    Kind kind = HandOut;
    bool isAnnounced = false;  // the player hears of it
    bool isRunning = false;    // somebody is at it; not stored

    // What it is about, as the letter or the command says.
    struct Subject {
        std::string target, code, group, item;
        int itemCount = 0;
        int number = 0;
        std::string words;
    };
    Subject GetSubject(const std::vector<Letter>& letters) const;

    bool IsCommand() const { return !command.empty(); }
    bool IsFor(int wantedLetter, Kind wantedKind) const {
        return letter != NoLetter && letter == wantedLetter && kind == wantedKind;
    }
    bool IsSameAs(const LetterRequest& other) const;
    bool NeedsShop(const std::vector<Letter>& letters) const;  // waits until a game runs

    void Fields(FieldStream& fields);
};

// They wait here until somebody has done them. For the main thread.
class LetterQueue {
  public:
    explicit LetterQueue(const std::vector<Letter>& itsLetters) : letters(itsLetters) {}

    bool Add(LetterRequest request, bool isForced = false);  // false: it waits already
    bool Remove(int letter, LetterRequest::Kind kind);       // false: there is none
    bool Remove(const LetterRequest& request);
    const LetterRequest* Find(int letter, LetterRequest::Kind kind) const;
    const std::vector<LetterRequest>& All() const { return requests; }
    std::vector<LetterRequest> Pending(bool needsShop) const;
    void Drop(bool needsShop);

    // Offers each to `handle`, the oldest first. True: it is in work, or done and removed; then the
    // first ones are offered again, for things may have changed for them.
    using Handler = std::function<bool(const LetterRequest& request)>;
    void Process(bool isInShop, const Handler& handle);

  private:
    const std::vector<Letter>& letters;
    std::vector<LetterRequest> requests;
    bool isProcessing = false;
    bool beginsAnew = false;
};

}  // namespace heron
