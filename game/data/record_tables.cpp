/*
 * Builds all tables of the game from lines of text and answers lookups by number. Load reads one
 * table after the other through a Loader, whose report gathers the faults. Then it fills in what
 * follows from several rows together, checks links and contents, and throws one TableException for
 * everything in the report, so a caller gets complete tables or none. Link checks and Furniture()
 * both rely on HasRow to judge an id, while FindScript splits a script's number into a kind and a
 * row.
 */
#include "game/data/record_tables.h"

#include <algorithm>

#include "framework/core/text/text_util.h"
#include "game/data/campaign_record.h"
#include "game/data/character_record.h"
#include "game/data/contest_record.h"
#include "game/data/dish_values.h"
#include "game/data/furniture_type.h"
#include "game/data/growth_record.h"
#include "game/data/item_record.h"
#include "game/data/row_reader.h"
#include "game/data/small_records.h"
#include "game/data/table_checks.h"

namespace heron {

namespace {

// Reads the tables one after the other.
class Loader {
  public:
    explicit Loader(const RecordTables::Source& tableSource) : source(tableSource) {}

    template <class Record>
    RecordList<Record> ReadRecords(TableId table, size_t fewest, size_t most) {
        RecordList<Record> records;
        for (const std::string& line : ReadLines(table)) {
            // Blank lines give no record and use up no number, so there are no gaps in the ids
            // given here.
            if (line.empty()) {
                continue;
            }
            Record& record = records.emplace_back();
            const auto number = static_cast<int32_t>(records.size()) - 1;
            // Set before ParseRow, which may put another id in its place: furniture has numbers of
            // its own, with gaps between them.
            record.id = RecordId<Record>::Of(number);
            RowReader row(report, table, number, line);
            record.ParseRow(row);
        }
        // Both bounds are allowed themselves, so 1 and 1 ask for exactly one row. A wrong count is
        // only reported here, and the reading goes on to find further faults.
        if (records.size() < fewest || records.size() > most) {
            report.AddFault(
                table, static_cast<int>(records.size()), "all",
                "needs " + std::to_string(fewest) + " to " + std::to_string(most) + " rows");
        }
        return records;
    }

    // In tables of texts an empty line counts too: what names them counts lines.
    template <class Use>
    void ReadTexts(TableId table, Use use) {
        int number = 0;
        for (const std::string& line : ReadLines(table)) {
            RowReader row(report, table, number++, line);
            use(line, row);
        }
    }

    TableReport report;

  private:
    std::vector<std::string> ReadLines(TableId table) { return source(TableName(table)); }

    // Only a reference, so the source has to live as long as the loader.
    const RecordTables::Source& source;
};

// Turns rows into a list whose index is the type's id. Ids 0 and 3 give four slots, of which 1 and
// 2 are empty.
std::vector<std::optional<FurnitureType>> IndexById(std::vector<FurnitureType> types,
                                                    TableReport& report) {
    std::vector<std::optional<FurnitureType>> indexed;
    for (size_t row = 0; row < types.size(); row++) {
        // As a size_t a negative id would be huge, and so would the list; it goes to slot 0
        // instead.
        const auto id = static_cast<size_t>(std::max<int32_t>(types[row].id, 0));
        // Rows may come in any order: a lower id than before must not shrink the list.
        indexed.resize(std::max(indexed.size(), id + 1));
        // The later of two equal ids takes the slot, but the fault makes Load throw before anybody
        // gets to see that.
        if (indexed[id]) {
            report.AddFault(TableId::Furniture, static_cast<int>(row), "Kind", "exists already");
        }
        indexed[id] = std::move(types[row]);
    }
    return indexed;
}

Conversation ParseConversation(RowReader& row, const std::string& line) {
    Conversation conversation;
    row.Id("Speaker", conversation.speaker);
    row.Id("Next", conversation.next, TableId::Conversations);
    const std::vector<std::string> fields = TextUtil::SplitPlain(line, "\t");
    // Fields 0 and 1 are the speaker and the next conversation; all after them are spoken lines.
    for (size_t i = 2; i < fields.size(); i++) {
        row.Expect(!fields[i].empty(), "Lines", "has an empty line");
        // Added even when empty, so that one empty field does not set off the fault below as well.
        conversation.lines.push_back(fields[i]);
    }
    row.Expect(!conversation.lines.empty(), "Lines", "says nothing");
    return conversation;
}

std::vector<PicturePage> ParsePages(RowReader& row, const std::string& line) {
    std::vector<PicturePage> pages;
    for (const std::string& page : TextUtil::SplitPlain(line, "\t")) {
        constexpr std::string_view Pictures = "0125678";  // 3 and 4 belong to news of the shop
        // The length is tested first because the other two tests look at characters 0 and 1.
        // `5^Rain` gives picture 5 with the text `Rain`, while `5^` is too short, as a page needs
        // some text. A bad page is reported and left out.
        const bool good =
            page.size() > 2 && Pictures.find(page[0]) != Pictures.npos && page[1] == '^';
        row.Expect(good, "Pages", "needs a picture 0 to 2 or 5 to 8, ^ and a text");
        if (good) {
            pages.push_back({page[0] - '0', page.substr(2)});
        }
    }
    return pages;
}

}  // namespace

// These are defined here because the header only declares some of the record types, and a vector
// needs the full type to copy or destroy its elements.
RecordTables::RecordTables() = default;
RecordTables::RecordTables(const RecordTables&) = default;
RecordTables::RecordTables(RecordTables&&) noexcept = default;
RecordTables& RecordTables::operator=(const RecordTables&) = default;
RecordTables& RecordTables::operator=(RecordTables&&) noexcept = default;
RecordTables::~RecordTables() = default;

RecordTables RecordTables::Load(const Source& source) {
    constexpr size_t Many = 999;
    Loader loader(source);
    RecordTables tables;
    tables.events =
        loader.ReadRecords<EventRecord>(TableId::Events, EventRecord::Fewest, EventRecord::Most);
    tables.characters = loader.ReadRecords<CharacterRecord>(TableId::Characters, 52, 256);
    tables.furniture =
        IndexById(loader.ReadRecords<FurnitureType>(TableId::Furniture, 1, 100), loader.report);
    tables.items = loader.ReadRecords<ItemRecord>(TableId::Items, 1, 127);
    tables.contests = loader.ReadRecords<ContestRecord>(TableId::Contests, 1, 127);
    tables.patterns = loader.ReadRecords<PatternRecord>(TableId::Patterns, 1, 1);
    tables.containers =
        loader.ReadRecords<ContainerRecord>(TableId::Containers, ContainerCount, ContainerCount);
    tables.arrangements = loader.ReadRecords<ArrangementRecord>(TableId::Arrangements, 1, Many);
    tables.growth = loader.ReadRecords<GrowthRecord>(TableId::Growth, 1, Many);
    tables.campaigns = loader.ReadRecords<CampaignRecord>(TableId::Campaigns, 1, Many);

    loader.ReadTexts(TableId::Conversations, [&](const std::string& line, RowReader& row) {
        tables.conversations.push_back(ParseConversation(row, line));
    });
    loader.ReadTexts(TableId::Messages,
                     [&](const std::string& line, RowReader&) { tables.messages.push_back(line); });
    loader.ReadTexts(TableId::Pages, [&](const std::string& line, RowReader& row) {
        tables.pages.push_back(ParsePages(row, line));
    });
    loader.ReadTexts(TableId::Words,
                     [&](const std::string& line, RowReader&) { tables.words.push_back(line); });

    for (const CharacterRecord& character : tables.characters) {
        if (character.HasFlag(CharacterRecord::Applicant) &&
            character.HasFlag(CharacterRecord::NightVisitor)) {
            // Should several characters have both flags, the last one counts; without any, the id
            // stays -1.
            tables.nightVisitor = character.id;
        }
        for (CharacterRecord& known : tables.characters) {
            if (character.HasFlag(CharacterRecord::StandIn) && character.title == known.title) {
                known.standIns.push_back(character.id);
            }
        }
    }
    // Has to wait for the last table, because a row can name one that is read after it.
    loader.report.CheckLinks([&](TableId table, int id) { return tables.HasRow(table, id); });
    CheckTables(tables, loader.report);
    if (!loader.report.Faults().empty()) {
        throw TableException(loader.report.Faults());
    }
    return tables;
}

// Takes any number, negative ones included. Without a default in the switch, compilers can warn
// when a new TableId has no case; the return at the end is for values outside the enum.
bool RecordTables::HasRow(TableId table, int32_t id) const {
    const auto holds = [id](const auto& list) {
        return id >= 0 && id < static_cast<int64_t>(list.size());
    };
    switch (table) {
        case TableId::Events:
            return holds(events);
        case TableId::Characters:
            return holds(characters);
        case TableId::Furniture:
            // A number inside the list can still be without a type. The size must be tested first,
            // or the index could lie outside the list.
            return holds(furniture) && furniture[static_cast<size_t>(id)].has_value();
        case TableId::Items:
            return holds(items);
        case TableId::Contests:
            return holds(contests);
        case TableId::Patterns:
            return holds(patterns);
        case TableId::Containers:
            return holds(containers);
        case TableId::Arrangements:
            return holds(arrangements);
        case TableId::Growth:
            return holds(growth);
        case TableId::Campaigns:
            return holds(campaigns);
        case TableId::Conversations:
            return holds(conversations);
        case TableId::Messages:
            return holds(messages);
        case TableId::Pages:
            return holds(pages);
        case TableId::Words:
            return holds(words);
    }
    return false;
}

FurnitureType& RecordTables::Furniture(int32_t type) {
    if (!HasRow(TableId::Furniture, type)) {
        throw std::out_of_range("there is no furniture " + std::to_string(type));
    }
    return *furniture[type];
}

const FurnitureType& RecordTables::Furniture(int32_t type) const {
    // Casting const away is allowed here since the other overload changes nothing, and the caller
    // gets a const reference again.
    return const_cast<RecordTables*>(this)->Furniture(type);
}

const Script* RecordTables::FindScript(int32_t code) const {
    // A negative row would turn into a huge number here and fail the size test in `take`.
    const auto row = static_cast<size_t>(ScriptRowOf(code));
    // `script` is a pointer to a member, which lets one lambda serve all kinds of records. A
    // record without commands still gives a pointer, to an empty script; null means that there is
    // no such row. The pointer leads into the tables and is good only as long as their rows stay
    // in place.
    const auto take = [row](const auto& records, auto script) -> const Script* {
        return row < records.size() ? &(records.at(row).*script) : nullptr;
    };
    // A negative code does not reach ScriptKindOf; it gets -1 as its kind.
    switch (code < 0 ? ScriptKind(-1) : ScriptKindOf(code)) {
        case ScriptKind::Event:
            return take(events, &EventRecord::commands);
        case ScriptKind::CharacterUnlock:
            return take(characters, &CharacterRecord::unlockCommands);
        case ScriptKind::CharacterHire:
            return take(characters, &CharacterRecord::hireCommands);
        case ScriptKind::CharacterLeave:
            return take(characters, &CharacterRecord::leaveCommands);
        case ScriptKind::ItemUnlock:
            return take(items, &ItemRecord::unlockCommands);
        case ScriptKind::ItemBuy:
            return take(items, &ItemRecord::buyCommands);
        case ScriptKind::ItemUse:
            return take(items, &ItemRecord::useCommands);
        case ScriptKind::ContestUnlock:
            return take(contests, &ContestRecord::unlockCommands);
        case ScriptKind::ContestWin:
            return take(contests, &ContestRecord::winCommands);
        case ScriptKind::CampaignOffer:
            return take(campaigns, &CampaignRecord::offerCommands);
        case ScriptKind::CampaignRun:
            return take(campaigns, &CampaignRecord::runCommands);
        case ScriptKind::CampaignEnd:
            return take(campaigns, &CampaignRecord::endCommands);
    }
    return nullptr;
}

}  // namespace heron
