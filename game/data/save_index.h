#pragma once

#include <array>
#include <cstdint>
#include <functional>
#include <string>
#include <utility>

#include "framework/core/bytes/bytes.h"
#include "framework/data/codec/data_table.h"
#include "game/data/record_id.h"

namespace heron {

// Numbers that all games share, in their stored order.
enum class IndexWord : int32_t {
    DataVersion = 0,
    InstallBits = 1,
    Packages = 2,
    MusicVolume = 3,   // 0 to 5
    EffectVolume = 4,  // 0 to 5
    LaunchesToCheck = 5,
    LastSlot = 10,
    EverFinished = 11,
    VisitorFound = 12,
    StoneHeronFound = 13,
    FountainFound = 14,
    Orientation = 16,  // -1 = free
    MoneyInHundreds = 17,
    KeypadLayout = 18,
    SingingStageFound = 19,
    LegacyImported = 20,
};

// What all games share: settings, records, what was found, and what stands in the slots. It lives
// in a file of its own.
class SaveIndex {
  public:
    static constexpr int SlotCount = 2;  // each for a game with two saves, see SavedGames

    // A saved game as the list of games shows it.
    struct Slot {
        int32_t dateStamp = -1;  // -1 = empty
        std::string shopName;
        std::string money;
        // Not stored here, since they come from the save itself: which shop it is, and its number
        // among the saves of its place, 0 in those of earlier versions.
        int32_t shop = 0;
        int64_t written = 0;

        int Year() const { return dateStamp / 1000000 + 1; }
        int Month() const { return dateStamp / 10000 % 100 + 1; }
        int Minute() const { return dateStamp % 10000; }  // on the shop's clock

        bool operator==(const Slot&) const = default;
    };

    SaveIndex();

    int32_t& operator[](IndexWord word) { return table.ints[static_cast<size_t>(word)]; }
    int32_t operator[](IndexWord word) const { return table.ints[static_cast<size_t>(word)]; }

    Slot GetSlot(int slot, bool automatic) const;
    void SetSlot(int slot, bool automatic, const Slot& saved);

    // Why the game in a slot cannot be played, in a word for the player; null when nothing is known
    // against it. This is not stored: each start looks anew.
    const char* Trouble(int slot, bool automatic) const;
    void SetTrouble(int slot, bool automatic, const char* word);

    // By a game, or by something that may be one.
    bool IsTaken(int slot, bool automatic) const;
    bool IsTaken(int slot) const { return IsTaken(slot, false) || IsTaken(slot, true); }

    // Which of the two saves was written last.
    bool IsAutomaticNewer(int slot) const;
    // Only an earlier version, or whoever moves files by hand, leaves saves of two shops in one
    // place. Whichever goes on will have it for itself.
    bool HoldsTwoShops(int slot) const;

    // People that any game has met.
    bool IsCharacterFound(CharacterId character) const;
    void SetCharacterFound(CharacterId character);

    // The best final score and the most money ever, each with its shop. Only more replaces them.
    enum Best { Score, Money };
    int64_t BestValue(Best best) const;
    const std::string& BestShop(Best best) const;
    bool OfferBest(Best best, int64_t value, const std::string& shop);

    // The same two of all players, as StartFiles::FetchServerTimes gives them; 0 = none.
    int64_t ServerBest(Best best) const;
    void TakeServerBests(const std::pair<int64_t, int64_t>& scoreAndMoney);

    // The last 1024 letters of the log.
    void AppendLog(const std::string& text);
    const std::string& Log() const;

    // Bytes of things that finished games found; RecordKeeper reads and writes them.
    Bytes& Discoveries();
    Bytes& DiscoverySizes();

    // Hands the index to whoever stores it. It is to be called after a change that must last.
    void Write();
    std::function<void(const Bytes&)> store;

    // Adds what all games share on another machine: the better scores stay, and all that was found.
    // What finished games found is a matter of Discoveries.
    void Join(const SaveIndex& other);
    void TakeSettings(const SaveIndex& other);

    // Takes over a stored index, with what a later version may have added to it; on an error (see
    // DataTable::Load) this one stays as it was.
    Bytes ToBytes() const { return table.ToBytes(); }
    void Load(ByteView bytes);

  private:
    Bytes& Blob(size_t number);

    // What is known of a save besides the stored table.
    struct Known {
        const char* trouble = nullptr;
        int32_t shop = 0;
        int64_t written = 0;
    };
    Known& Of(int slot, bool automatic) {
        return known.at(static_cast<size_t>(slot)).at(automatic ? 1 : 0);
    }
    const Known& Of(int slot, bool automatic) const {
        return known.at(static_cast<size_t>(slot)).at(automatic ? 1 : 0);
    }

    DataTable table;
    std::array<std::array<Known, 2>, SlotCount> known;
};

}  // namespace heron
