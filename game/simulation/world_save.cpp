#include <algorithm>
#include <array>
#include <span>
#include <type_traits>

#include "framework/core/bytes/byte_reader.h"
#include "framework/core/bytes/byte_writer.h"
#include "framework/data/codec/data_format_exception.h"
#include "game/data/notices.h"
#include "game/data/record_keeper.h"
#include "game/data/shop_text.h"
#include "game/simulation/final_score.h"
#include "game/simulation/review.h"
#include "game/simulation/world.h"

namespace heron {

namespace {

// Texts of their own, which games once had.
constexpr int TextsSection = 9;

// Whatever names dishes is written before the dishes and read after them. People are read before
// the map, which names them.
constexpr std::array WriteOrder = {6,  2,  1,  3,  0,  16, 4,  5,  7,  10, 8,  11, 12, 14, 17,
                                   18, 15, 25, 26, 20, 24, 21, 22, 13, 23, 19, 27, 28, 9};
constexpr std::array ReadOrder = {9,  28, 27, 6,  2,  7,  5,  1,  3,  0,  16, 4,  8,  11, 12,
                                  25, 26, 14, 17, 18, 15, 20, 24, 21, 22, 13, 23, 10, 19};

void Run(const std::vector<SavedSection>& sections, int number, FieldStream& fields) {
    for (const SavedSection& section : sections) {
        if (section.number == number) {
            section.fields(fields);
        }
    }
}

// Nobody has ever counted so far. Who does stops there, so that the game can go on counting.
constexpr int32_t MostEvents = 1000000000;
constexpr int64_t MostMoney = 1000000000000000;

template <class Number>
std::vector<Number> Stopped(std::vector<Number> counters, std::type_identity_t<Number> most) {
    for (Number& count : counters) {
        count = std::clamp(count, -most, most);
    }
    return counters;
}

template <class Number>
std::vector<Number> Checked(const std::vector<Number>& counters,
                            std::type_identity_t<Number> most) {
    if (Stopped(counters, most) != counters) {
        throw DataFormatException("a counter beyond every measure");
    }
    return counters;
}

// What it keeps there is not written.
void ShareIndex(const SaveIndex& index, World& other) {
    other.index = index;
    other.index.store = nullptr;
}

void OldTexts(FieldStream& fields) {
    std::vector<std::string> texts;
    fields.List(texts, [&](std::string& text) { fields.Text(text); });
}

}  // namespace

std::vector<SavedSection> World::Sections() {
    std::vector<SavedSection> all{{TextsSection, OldTexts}};
    const auto collect = [&](auto&... parts) {
        const auto add = [&](std::vector<SavedSection> sections) {
            std::ranges::move(sections, std::back_inserter(all));
        };
        (add(parts.Sections()), ...);
    };
    collect(notices, accounts, *keeper, dishes, map, people, employees, arrivals, testKitchen,
            scripts);
    return all;
}

DataTable World::Pack(SaveForm form) {
    DataTable saved = MakeSaveTemplate();
    saved.ints = words.Saved();
    saved.children[0].ints = Stopped(events.counts, MostEvents);
    std::ranges::copy(Stopped(accounts.longs, MostMoney), saved.longs.begin());
    saved.longs[FormLong] = static_cast<int64_t>(form);
    saved.texts[0] = words.shopName;
    dishes.BeginSave();
    const std::vector<SavedSection> sections = Sections();
    for (const int number : WriteOrder) {
        ByteWriter bytes;
        FieldStream fields(bytes, saved.longs[FormLong]);
        Run(sections, number, fields);
        saved.blobs.at(number) = std::move(bytes).ToArray();
    }
    return saved;
}

void World::Unpack(const DataTable& saved) {
    Check(saved);
    Fill(saved);
}

// Damage may show at the last byte, so another World tries it.
void World::Check(const DataTable& saved) const {
    const auto trial = std::make_unique<World>(shipped, startMap);
    ShareIndex(index, *trial);
    trial->Fill(saved);
}

std::unique_ptr<World> World::Copy() {
    auto copy = std::make_unique<World>(std::make_shared<RecordTables>(records), startMap);
    ShareIndex(index, *copy);
    copy->Fill(Pack());
    return copy;
}

void World::Fill(const DataTable& saved) {
    Clear();
    dishes.Reset();
    map.Begin(startMap, false);
    words.values = saved.ints;
    words.shopName = CleanName(saved.texts.at(0));
    words.Check(records.characters.size(), records.contests.size());
    events.counts = Checked(saved.children.at(0).ints, MostEvents);
    const auto counts = std::span(events.counts).subspan(records.events.size());
    if (std::ranges::any_of(counts, [](int32_t count) { return count != 0; })) {
        throw LaterVersionException("something has happened that this version does not know");
    }
    const auto behindAccounts = saved.longs.begin() + FormLong;
    accounts.longs = Checked(std::vector(saved.longs.begin(), behindAccounts), MostMoney);
    const std::vector<SavedSection> sections = Sections();
    for (const int number : ReadOrder) {
        ByteReader bytes(saved.blobs.at(number).value_or(Bytes()));
        FieldStream fields(bytes, saved.longs.at(FormLong));
        Run(sections, number, fields);
        fields.ExpectEnd();
    }
    dishes.FinishLoad();
    people.FinishLoad();
    keeper->ApplyLearnedMarks();
    RememberInterrupted();
    hasGame = true;
}

// Both end with an event of their own, so it shows whether the player has seen them to the end.
void World::RememberInterrupted() {
    int32_t& reviewsSeen = events.counts[GameEvent::ReviewPlace];
    if (reviewsSeen < events.counts[GameEvent::ReviewHeld]) {
        reviewsSeen = events.counts[GameEvent::ReviewHeld] - 1;  // only the last is held again
        interrupted.push_back(MenuMode::Review);
    }
    if (words[StateWord::Finished] != 0 && !events.EventSeen(GameEvent::LessonsKept)) {
        interrupted.push_back(MenuMode::FinalScore);
    }
}

}  // namespace heron
