/*
 * Keeps what belongs to all games together: settings, the list of save slots, best results, a log
 * and the finds. Nearly all of it lives in one DataTable at fixed places, which the small
 * functions at the top work out; shop, write count and trouble of a slot stand beside it. Most
 * setters change memory alone, so callers finish with Write, which hands the bytes to the `store`
 * hook. Load builds a complete new table from defaults and stored values before it replaces the
 * current one.
 */
#include "game/data/save_index.h"

#include <algorithm>

#include "framework/core/program/debug_log.h"
#include "framework/core/text/string_util.h"
#include "framework/core/text/text_util.h"
#include "game/data/game_version.h"
#include "game/data/shop_text.h"

namespace heron {

namespace {

constexpr int MostLogLetters = 1024;
constexpr size_t LogText = 10;

// These are places in the stored table, so their order has to stay.
enum BlobNumber : size_t { FoundBlob, SizesBlob, DiscoveriesBlob };

// There is room for two slots of each kind: words 6 and 7 for his own saves, 8 and 9 for automatic
// ones. A third slot would run into the next kind, as 6 + 2 is also 8 + 0. The texts below are
// packed the same way.
constexpr size_t SlotWord(int slot, bool automatic) {
    return static_cast<size_t>((automatic ? 8 : 6) + slot);
}
constexpr size_t NameText(int slot, bool automatic) {
    return static_cast<size_t>((automatic ? 6 : 2) + slot);
}
constexpr size_t MoneyText(int slot, bool automatic) {
    return static_cast<size_t>((automatic ? 8 : 4) + slot);
}

DataTable MakeTemplate() {
    DataTable table;
    table.ints.assign(21, 0);
    table.longs.assign(4, 0);
    table.texts.assign(11, "");
    table.blobs.assign(3, Bytes());
    const auto set = [&](IndexWord word, int32_t value) {
        table.ints[static_cast<size_t>(word)] = value;
    };
    set(IndexWord::DataVersion, GameVersion);
    set(IndexWord::MusicVolume, 3);
    set(IndexWord::EffectVolume, 3);
    set(IndexWord::LaunchesToCheck, 30);
    set(IndexWord::Orientation, -1);
    for (int slot = 0; slot < SaveIndex::SlotCount; slot++) {
        // -1 marks a free slot. The 0 from above would pass for a date and make the slot look
        // taken.
        table.ints[SlotWord(slot, false)] = -1;
        table.ints[SlotWord(slot, true)] = -1;
    }
    return table;
}

// A later version of the game may have more to store. It finds all of that again.
template <class T>
void AddLater(std::vector<T>& known, const std::vector<T>& stored) {
    // Copies just the tail: with 21 known and 24 stored values the last 3 are added, and the first
    // 21 stay as they are.
    if (stored.size() > known.size()) {
        known.insert(known.end(), stored.begin() + static_cast<ptrdiff_t>(known.size()),
                     stored.end());
    }
}

}  // namespace

SaveIndex::SaveIndex() : table(MakeTemplate()) {}

SaveIndex::Slot SaveIndex::GetSlot(int slot, bool automatic) const {
    const Known& more = Of(slot, automatic);
    return {table.ints.at(SlotWord(slot, automatic)), table.texts.at(NameText(slot, automatic)),
            table.texts.at(MoneyText(slot, automatic)), more.shop, more.written};
}

// The slot's trouble is not touched; it has to be cleared with SetTrouble and nullptr.
void SaveIndex::SetSlot(int slot, bool automatic, const Slot& saved) {
    table.ints.at(SlotWord(slot, automatic)) = saved.dateStamp;
    table.texts.at(NameText(slot, automatic)) = saved.shopName;
    table.texts.at(MoneyText(slot, automatic)) = saved.money;
    Of(slot, automatic).shop = saved.shop;
    Of(slot, automatic).written = saved.written;
}

const char* SaveIndex::Trouble(int slot, bool automatic) const {
    return Of(slot, automatic).trouble;
}

void SaveIndex::SetTrouble(int slot, bool automatic, const char* word) {
    // Just the pointer is kept, so the word must live on, as a literal does. nullptr means no
    // trouble.
    Of(slot, automatic).trouble = word;
}

bool SaveIndex::IsTaken(int slot, bool automatic) const {
    // A slot with trouble counts as taken even without a date, so it isn't offered as a free one.
    return GetSlot(slot, automatic).dateStamp != -1 || Trouble(slot, automatic) != nullptr;
}

// Earlier versions did not count. There his own save is newer when he has played on since the game
// saved by itself; one of another shop is older, since he has begun anew.
bool SaveIndex::IsAutomaticNewer(int slot) const {
    // With at most one of the two taken there is nothing to compare: the answer is whether that
    // one is automatic.
    if (!IsTaken(slot, true) || !IsTaken(slot, false)) {
        return IsTaken(slot, true);
    }
    const Slot own = GetSlot(slot, false);
    const Slot automatic = GetSlot(slot, true);
    // Different counts decide alone: 12 against 9 makes the automatic save newer, whatever the
    // dates say. With equal counts another shop or an equal date also speaks for the automatic
    // one.
    return own.written != automatic.written
               ? automatic.written > own.written
               : own.shop != automatic.shop || automatic.dateStamp >= own.dateStamp;
}

// Stricter than IsTaken: a save with trouble is left out of the comparison.
bool SaveIndex::HoldsTwoShops(int slot) const {
    const auto isWhole = [&](bool automatic) {
        return GetSlot(slot, automatic).dateStamp != -1 && Trouble(slot, automatic) == nullptr;
    };
    return isWhole(true) && isWhole(false) && Of(slot, true).shop != Of(slot, false).shop;
}

// Creates the blob on first use. The reference points into the table, so it must not be kept
// across Load, which replaces the table.
Bytes& SaveIndex::Blob(size_t number) {
    std::optional<Bytes>& blob = table.blobs.at(number);
    return blob ? *blob : blob.emplace();
}

bool SaveIndex::IsCharacterFound(CharacterId character) const {
    const std::optional<Bytes>& found = table.blobs[FoundBlob];
    // One byte for each character, where 1 means found. An id beyond the end is simply not found
    // yet.
    return found && character >= 0 && character < static_cast<int>(found->size()) &&
           (*found)[static_cast<size_t>(character)] == 1;
}

void SaveIndex::SetCharacterFound(CharacterId character) {
    Bytes& found = Blob(FoundBlob);
    const auto place = static_cast<size_t>(character);
    // Grows but never shrinks, and new bytes are 0. With 4 bytes, character 9 makes it 10, and 4
    // to 8 stay not found. The id must not be negative.
    found.resize(std::max(found.size(), place + 1));
    found[place] = 1;
}

int64_t SaveIndex::BestValue(Best best) const {
    // The values lie in pairs: the player's own best at best * 2, the server's right after it.
    return table.longs[best * 2];
}
const std::string& SaveIndex::BestShop(Best best) const {
    return table.texts[best];
}

bool SaveIndex::OfferBest(Best best, int64_t value, const std::string& shop) {
    // A tie keeps the earlier shop, and since the table starts with 0, a result of 0 or less never
    // enters.
    if (value <= BestValue(best)) {
        return false;
    }
    table.longs[best * 2] = value;
    table.texts[best] = shop;
    return true;
}

int64_t SaveIndex::ServerBest(Best best) const {
    return table.longs[best * 2 + 1];
}

void SaveIndex::TakeServerBests(const std::pair<int64_t, int64_t>& scoreAndMoney) {
    // The server's values replace the old ones even when they are lower, and are stored at once.
    table.longs[Score * 2 + 1] = scoreAndMoney.first;
    table.longs[Money * 2 + 1] = scoreAndMoney.second;
    Write();
}

void SaveIndex::AppendLog(const std::string& text) {
    std::string& log = table.texts[LogText];
    log += text;
    // The oldest letters go first: 1000 letters plus 50 new ones make a surplus of 26, which is
    // cut from the front.
    const int surplus = StringUtil::Length(log) - MostLogLetters;
    if (surplus > 0) {
        log = StringUtil::SubstringFrom(log, surplus);
    }
    DebugLog::Log(TextUtil::Trim(text));
}

const std::string& SaveIndex::Log() const {
    return table.texts[LogText];
}

Bytes& SaveIndex::Discoveries() {
    return Blob(DiscoveriesBlob);
}
Bytes& SaveIndex::DiscoverySizes() {
    return Blob(SizesBlob);
}

// Merges so that neither side loses a find: the higher word, either one's characters, the better
// result. Slots, settings, server results and the discovery blobs stay as they are here, and
// nothing is written yet.
void SaveIndex::Join(const SaveIndex& other) {
    for (const IndexWord find :
         {IndexWord::EverFinished, IndexWord::VisitorFound, IndexWord::StoneHeronFound,
          IndexWord::FountainFound, IndexWord::SingingStageFound}) {
        (*this)[find] = std::max((*this)[find], other[find]);
    }
    // The other index may have no such blob yet; it then counts as empty.
    const size_t people = other.table.blobs[FoundBlob].value_or(Bytes()).size();
    for (CharacterId character = 0; character.Index() < people; ++character) {
        if (other.IsCharacterFound(character)) {
            SetCharacterFound(character);
        }
    }
    for (const Best best : {Score, Money}) {
        OfferBest(best, other.BestValue(best), other.BestShop(best));
    }
}

// Unlike in Join, the other's values replace these outright.
void SaveIndex::TakeSettings(const SaveIndex& other) {
    for (const IndexWord setting :
         {IndexWord::MusicVolume, IndexWord::EffectVolume, IndexWord::LastSlot,
          IndexWord::Orientation, IndexWord::MoneyInHundreds}) {
        (*this)[setting] = other[setting];
    }
}

void SaveIndex::Write() {
    // Without a hook changes simply stay in memory.
    if (store) {
        store(ToBytes());
    }
}

void SaveIndex::Load(ByteView bytes) {
    DataTable loaded = MakeTemplate();
    loaded.Load(bytes);
    // The same bytes are read a second time into an empty table, without the defaults, to get at
    // entries beyond the places known here.
    DataTable stored;
    stored.Load(bytes);
    AddLater(loaded.ints, stored.ints);
    AddLater(loaded.longs, stored.longs);
    AddLater(loaded.texts, stored.texts);
    AddLater(loaded.blobs, stored.blobs);
    // Stored values may be out of range, so a volume of 9 becomes 5 and a negative one 0.
    // Orientation is left out, as its default of -1 would be lost.
    const auto limit = [&](IndexWord word, int32_t highest) {
        int32_t& value = loaded.ints[static_cast<size_t>(word)];
        value = std::clamp(value, 0, highest);
    };
    limit(IndexWord::MusicVolume, 5);
    limit(IndexWord::EffectVolume, 5);
    limit(IndexWord::LastSlot, SlotCount - 1);
    // Covers the shop names and money texts of bests and slots, and stops before the log.
    for (size_t text = 0; text < LogText; text++) {
        loaded.texts[text] = CleanName(loaded.texts[text]);
    }
    // Comes last, so the old table stays whole if reading throws.
    table = std::move(loaded);
}

}  // namespace heron
