#pragma once

#include <functional>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "game/data/record_id.h"
#include "game/data/script.h"

namespace heron {

enum class TableId;
struct ArrangementRecord;
struct EventRecord;
struct PatternRecord;

// A conversation: who speaks (-1 = whoever the event is about), what, and which one follows.
struct Conversation {
    CharacterId speaker = -1;
    int32_t next = -1;
    std::vector<std::string> lines;
};

// A picture with a text below it.
struct PicturePage {
    int32_t picture = 0;
    std::string text;
};

// All records of the game's tables. An index is the record's id. The kinds of records have headers
// of their own, small ones a common one, for those who look into them.
struct RecordTables {
    RecordTables();
    RecordTables(const RecordTables&);
    RecordTables(RecordTables&&) noexcept;
    RecordTables& operator=(const RecordTables&);
    RecordTables& operator=(RecordTables&&) noexcept;
    ~RecordTables();

    std::vector<EventRecord> events;
    RecordList<CharacterRecord> characters;
    std::vector<std::optional<FurnitureType>> furniture;  // numbers without a type are empty
    RecordList<ItemRecord> items;
    RecordList<ContestRecord> contests;
    std::vector<PatternRecord> patterns;
    RecordList<ContainerRecord> containers;
    std::vector<ArrangementRecord> arrangements;
    RecordList<GrowthRecord> growth;
    RecordList<CampaignRecord> campaigns;

    std::vector<Conversation> conversations;
    std::vector<std::string> messages;
    std::vector<std::vector<PicturePage>> pages;
    std::vector<std::string> words;

    // The visitor who comes to the stone heron at night.
    CharacterId nightVisitor = -1;

    // Gives the lines of a table, "events" for example, without remarks.
    using Source = std::function<std::vector<std::string>(std::string_view name)>;

    // TableException when a table holds mistakes; it lists all of them.
    static RecordTables Load(const Source& source);

    bool HasRow(TableId table, int32_t id) const;

    // A type that must exist; else std::out_of_range.
    FurnitureType& Furniture(int32_t type);
    const FurnitureType& Furniture(int32_t type) const;

    // The script with this number (see ScriptCode); null when no record has it.
    const Script* FindScript(int32_t code) const;
};

}  // namespace heron
