/*
 * Turns the words that people write in the fields of tables into numbers, in place. Names holds
 * the words by kind: fixed ones, those of goods and things, and those that effects may aim at. The
 * list of columns says which kind to look up for a field and in which form it is written. Effects
 * are read last, because their targets depend on flags that must be numbers by then. How
 * ingredients go together has a reader of its own. A field that cannot be read is noted as a
 * mistake, and the work goes on with the next one.
 */
#include "tools/packer/stories/columns.h"

#include <algorithm>
#include <stdexcept>

#include "framework/core/text/text_util.h"
#include "game/data/campaign_record.h"
#include "game/data/character_record.h"
#include "game/data/furniture_type.h"
#include "game/data/growth_record.h"
#include "game/data/item_record.h"
#include "game/data/small_records.h"

namespace heron {

namespace {

// A column in which names and words stand for numbers.
struct Column {
    enum Form {
        List,     // values and groups; what is a number already stays one
        Sum,      // flags, divided by commas
        Effects,  // `taste 4: Rice, Salmon; looks 2`: without names for all that take goods
    };

    const char* table;  // empty: all that have such a column
    const char* name;
    // The group of names in which the words are looked up. The same word may stand for something
    // else in another kind.
    const char* kind;
    const char* otherwise = "";  // what an empty field says
    Form form = List;
    // The kind of the names behind the colon. When a group has no names, all of this kind are
    // meant.
    const char* targets = "";  // of effects
};

// The order within one form does not matter, since each entry changes only its own column. A form
// of effects moves an entry to the second pass of ReadColumns, where the flags of all tables are
// already numbers.
constexpr Column Columns[] = {
    {"", "CheckTime", "time", "0"},
    {"", "UnlockSpeaker", "person", "-1"},
    {"", "WinSpeaker", "person", "-1"},
    {"", "StartSpeaker", "person", "-1"},
    {"", "RunSpeaker", "person", "-1"},
    {"", "EndSpeaker", "person", "-1"},
    {"characters", "Subclass", "sex"},
    {"characters", "Class", "age"},
    {"characters", "Build", "build", "0"},
    {"characters", "Clothes", "clothes"},
    {"characters", "Flags", "flag of people", "0", Column::Sum},
    {"items", "Kind", "kind of goods"},
    {"items", "Gives", "gift"},
    {"items", "Effects", "effect on food", "", Column::Effects, "main ingredient"},
    {"items", "ThingEffects", "effect on things", "", Column::Effects, "amusement"},
    {"items", "Flags", "flag of goods", "0", Column::Sum},
    {"contests", "Rewards", "reward"},
    {"contests", "ConsolationRewards", "reward"},
    {"contests", "NeedContainer", "container", "-1"},
    {"contests", "NeedIngredient", "ingredient", "-1"},
    {"contests", "Judges", "person"},
    {"contests", "Entrants", "person"},
    {"contests", "EntrantContainers", "container"},
    {"contests", "EntrantMenus", "ingredient"},
    {"contests", "Flags", "", "0"},
    {"campaigns", "MenuGroup", "kind of campaign"},
    {"campaigns", "Partner", "person", "-1"},
    {"campaigns", "Flags", "flag of campaigns", "0", Column::Sum},
    {"arrangements", "Container", "container"},
    {"arrangements", "Members", "ingredient", "-1"},
    {"growth", "VariantDefs", "container"},
    {"growth", "Flags", "flag of ingredients", "0", Column::Sum},
    {"containers", "Flags", "flag of containers", "0", Column::Sum},
    {"furniture", "Flags", "flag of things", "0", Column::Sum},
};

// Looks only at which characters occur, so an empty text counts as a number, too. That keeps an
// empty place in a list empty instead of making it an unknown name.
bool IsNumber(std::string_view text) {
    return text.find_first_not_of("-0123456789") == std::string_view::npos;
}

// A word may stand for several numbers, which are then divided by commas. If a gift has the kind 1
// and the id 4, its name becomes `1,4`, so one word fills two places of the list.
std::string ToNumbers(std::string_view kind, const std::string& word, const Names& names) {
    if (IsNumber(word)) {
        return word;
    }
    std::string text;
    for (const int32_t number : names.Find(kind, word)) {
        text += (text.empty() ? "" : ",") + std::to_string(number);
    }
    return text;
}

// Keeps what divides the values.
std::string ReadList(const Column& column, const std::string& text, const Names& names) {
    std::string numbers;
    // With money as -1 and points as -2, `money, 500; points, 20` becomes `-1,500;-2,20`. The test
    // is <= so that the empty piece behind a last divider is read as well; it adds nothing, and
    // start then lies past the end.
    for (size_t start = 0; start <= text.size();) {
        const size_t end = std::min(text.find_first_of(",;", start), text.size());
        numbers += ToNumbers(column.kind, TextUtil::Trim(text.substr(start, end - start)), names);
        if (end < text.size()) {
            numbers += text[end];
        }
        start = end + 1;
    }
    return numbers;
}

// Joins the flags bit by bit, so a flag that is named twice counts once: 4 and 8 give 12, and 4
// and 4 stay 4. Unlike in a list, each word goes straight to Names, without a test for numbers.
std::string ReadSum(const Column& column, const std::string& text, const Names& names) {
    int32_t sum = 0;
    for (const std::string& word : TextUtil::SplitFields(text, ",")) {
        sum |= names.Find(column.kind, word).at(0);
    }
    return std::to_string(sum);
}

// `value: names; value: names` and at the end perhaps a value alone.
struct Group {
    std::string value;
    std::vector<std::string> names;
};
// `2: Seaweed; -1: Mint` gives the value 2 with Seaweed and the value -1 with Mint. The value
// stays text; what it means is up to the caller.
std::vector<Group> ReadGroups(const std::string& text) {
    std::vector<Group> groups;
    for (const std::string& group : TextUtil::SplitFields(text, ";")) {
        // Without a colon this is the size of the text, so all of it becomes the value and the
        // names stay empty.
        const size_t colon = std::min(group.find(':'), group.size());
        groups.push_back({TextUtil::Trim(group.substr(0, colon)), {}});
        if (colon < group.size()) {
            groups.back().names = TextUtil::SplitFields(group.substr(colon + 1), ",");
        }
    }
    return groups;
}

// Gives a block to each record, in the order of their ids.
std::string ReadEffects(const Column& column, const std::string& text, const Names& names) {
    // The place of a block is the id of its target. If the targets are Rice with 0 and Salmon with
    // 2, `taste 4: Rice; looks 2` gives `3,4;4,2||4,2`: taste is 3 and looks is 4, and the empty
    // block keeps Salmon at its place.
    std::vector<std::string> blocks;
    for (const Group& group : ReadGroups(text)) {
        std::vector<std::string> effects;
        for (const std::string& effect : TextUtil::SplitFields(group.value, ",")) {
            // The amount stands behind the last blank, since names have blanks themselves: `young
            // men 3` is split into `young men` and 3, and becomes `10,3`.
            const size_t blank = std::min(effect.rfind(' '), effect.size());
            effects.push_back(ToNumbers(column.kind, effect.substr(0, blank), names) + "," +
                              TextUtil::Trim(effect.substr(blank)));
        }
        for (const std::string& name :
             group.names.empty() ? names.All(column.targets) : group.names) {
            const auto id = static_cast<size_t>(names.Find(column.targets, name).at(0));
            // Grows only as far as the highest id that is named, so targets behind it get no block
            // at all.
            blocks.resize(std::max(blocks.size(), id + 1));
            // Several groups may name the same target; their effects are added to its block
            // instead of replacing it.
            blocks[id] += (blocks[id].empty() ? "" : ";") + TextUtil::Join(effects, ";");
        }
    }
    return TextUtil::Join(blocks, "|");
}

// An empty field never reaches the readers. It gets the column's own word for nothing, such as -1
// for no person, or stays empty where the column gives none.
std::string ReadField(const Column& column, const std::string& text, const Names& names) {
    if (text.empty()) {
        return column.otherwise;
    }
    return column.form == Column::Sum       ? ReadSum(column, text, names)
           : column.form == Column::Effects ? ReadEffects(column, text, names)
                                            : ReadList(column, text, names);
}

// Gives the number of columns if there is no such column. ReadColumn relies on this to pass over
// tables that lack it.
size_t PlaceOf(const TextTable& table, const char* column) {
    return static_cast<size_t>(std::ranges::find(table.columns, column) - table.columns.begin());
}

// Reads one column of a table from top to bottom and writes the numbers over the words. The error
// ends only the field in which it happened, so a field adds at most one mistake, but later rows
// are still read.
void ReadColumn(const Column& column, TextTable& table, const Names& names, Mistakes& mistakes) {
    const size_t place = PlaceOf(table, column.name);
    for (size_t row = 0; row < table.rows.size() && place < table.columns.size(); row++) {
        std::string& field = table.rows[row][place];
        try {
            field = ReadField(column, field, names);
        } catch (const std::invalid_argument& error) {
            mistakes.Add(table.places[row], error.what());
            field = column.otherwise;  // others go on reading it
        }
    }
}

// How well ingredients go together: `2: Seaweed; -1: Mint`. Each pair stands with one of the two;
// whatever nobody mentions is 0.
void ReadPairs(TextTable& growth, const Names& names, Mistakes& mistakes) {
    // PairList has to exist in growth, for its place is used without a test.
    const size_t place = PlaceOf(growth, "PairList");
    const size_t count = growth.rows.size();
    // A square with a line and a column for each row of growth. The ids of ingredients serve as
    // places in it, so they have to be rows of this table.
    std::vector<std::vector<std::string>> pairs(count, std::vector<std::string>(count, "0"));
    for (size_t row = 0; row < count; row++) {
        for (const Group& group : ReadGroups(growth.rows[row][place])) {
            for (const std::string& name : group.names) {
                try {
                    const auto other = static_cast<size_t>(names.Find("ingredient", name).at(0));
                    // Sets both directions, so that it does not matter which of the two mentions
                    // the other. If both do, the later row decides for both.
                    pairs[row][other] = pairs[other][row] = group.value;
                } catch (const std::invalid_argument& error) {
                    mistakes.Add(growth.places[row], error.what());
                }
            }
        }
    }
    // Written only after all rows were read, as a later row can still change an earlier one. With
    // three rows, and Seaweed in row 2, `2: Seaweed` in row 0 makes that row `0,0,2` and row 2
    // `2,0,0`.
    for (size_t row = 0; row < count; row++) {
        growth.rows[row][place] = TextUtil::Join(pairs[row], ",");
    }
}

// On what goods can be used.
void AddTargets(const TextTable& growth, const TextTable& furniture, Names& names) {
    // Needs Flags as numbers already. Rows whose Row is not 0 and those only for rivals are left
    // out, so an effect without names passes them by, and one cannot aim at them by name through
    // this kind.
    for (size_t row = 0; row < growth.rows.size(); row++) {
        const bool isMain = growth.Number(row, "Row") == 0;
        if (isMain && (growth.Number(row, "Flags") & GrowthRecord::RivalsOnly) == 0) {
            names.Add("main ingredient", growth.Text(row, "Name"), {static_cast<int32_t>(row)});
        }
    }
    // Unlike an ingredient, a thing is entered with its Kind and not its row, so the blocks of
    // ThingEffects follow the Kind.
    for (size_t row = 0; row < furniture.rows.size(); row++) {
        if ((furniture.Number(row, "Flags") & FurnitureType::TakesItems) != 0) {
            names.Add("amusement", furniture.Text(row, "Name"), {furniture.Number(row, "Kind")});
        }
    }
}

// Flags take their numbers from the record types, so a bit that moves there moves here as well.
// The plain numbers, such as those of times, ages and effects, have no such tie and must be
// changed by hand together with what reads them.
void AddWords(Names& names) {
    const auto add = [&](const char* kind,
                         std::initializer_list<std::pair<const char*, int32_t>> words) {
        for (const auto& [word, number] : words) {
            names.Add(kind, word, {number});
        }
    };
    // One word and one bit, shared by all kinds of flags below.
    constexpr std::pair FromStart{"from start", DataRecordBase::FromStart};
    add("time", {{"each hour", 1},
                 {"each week", 2},
                 {"each month", 3},
                 {"each season", 4},
                 {"at closing", 5}});
    add("sex", {{"male", 0}, {"female", 1}});
    add("age", {{"child", 0}, {"young", 1}, {"adult", 2}, {"elderly", 3}});
    add("build", {{"small", CharacterRecord::Small}, {"stooped", CharacterRecord::Stooped}});
    add("flag of people", {FromStart,
                           {"first cook", CharacterRecord::FirstCook},
                           {"loves amusements", CharacterRecord::Premium},
                           {"guest", CharacterRecord::Guest},
                           {"special figure", CharacterRecord::SpecialFigure},
                           {"looks for work", CharacterRecord::Applicant},
                           {"better when late", CharacterRecord::LateGrade},
                           {"night visitor", CharacterRecord::NightVisitor},
                           {"nothing to save", CharacterRecord::NoState},
                           {"no amusements", CharacterRecord::NoAmusements},
                           {"stand-in", CharacterRecord::StandIn}});
    add("kind of goods", {{"goods", ItemRecord::Goods},
                          {"ingredient", ItemRecord::Ingredient},
                          {"thing", ItemRecord::Furniture},
                          {"help", ItemRecord::ScriptOnly}});
    add("effect on food", {{"taste", 3},
                           {"looks", 4},
                           {"smell", 5},
                           {"filling", 6},
                           {"boys", 8},
                           {"girls", 9},
                           {"young men", 10},
                           {"young women", 11},
                           {"men", 12},
                           {"women", 13},
                           {"old men", 14},
                           {"old women", 15}});
    add("effect on things", {{"fun", 0}, {"quality", 1}, {"fee", 2}});
    add("flag of goods", {FromStart,
                          {"news", ItemRecord::Announce},
                          {"lasting", ItemRecord::KeepsEffect},
                          {"restocked", ItemRecord::Restocked},
                          {"kept", ItemRecord::Kept},
                          {"fixed amount", ItemRecord::FixedAmount},
                          {"in the market", ItemRecord::InMarket},
                          {"rarer each time", ItemRecord::SlowerEachTime}});
    add("reward", {{"money", -1}, {"points", -2}});
    add("kind of campaign", {{"leaflets", 0}, {"invitation", 1}, {"staff", 2}, {"trip", 3}});
    add("flag of campaigns",
        {FromStart, {"early", CampaignRecord::Early}, {"fireworks", CampaignRecord::Fireworks}});
    add("flag of ingredients", {FromStart,
                                {"takes no goods", GrowthRecord::NoItems},
                                {"only rivals", GrowthRecord::RivalsOnly}});
    add("flag of containers", {FromStart,
                               {"eaten slowly", ContainerRecord::EatenSlowly},
                               {"large", ContainerRecord::Large}});
    add("flag of things", {FromStart,
                           {"for guests", FurnitureType::ForGuests},
                           {"floor below", FurnitureType::FloorLayer},
                           {"facility", FurnitureType::Facility},
                           {"laid by dragging", FurnitureType::Area},
                           {"in reports", FurnitureType::InReports},
                           {"must be reachable", FurnitureType::Reachable},
                           {"in the build menu", FurnitureType::Movable},
                           {"changes with the season", FurnitureType::Seasonal},
                           {"takes goods", FurnitureType::TakesItems}});
}

// What goods bring, and what a contest gives.
void AddGifts(Names& names) {
    // Here the kind of goods goes before the id, because the ids of ingredients and things are
    // separate and an id alone would not tell which is meant. These names must be in Names before
    // the call; any that come later are missing among the gifts.
    for (const std::string& name : names.All("ingredient")) {
        names.Add("gift", name, {ItemRecord::Ingredient, names.Find("ingredient", name).at(0)});
    }
    for (const std::string& name : names.All("thing")) {
        names.Add("gift", name, {ItemRecord::Furniture, names.Find("thing", name).at(0)});
    }
    // An item keeps its own numbers as a reward, next to the words for money and points.
    for (const std::string& name : names.All("item")) {
        names.Add("reward", name, names.Find("item", name));
    }
}

}  // namespace

// Expects Names to hold the ingredients, things, items and people that the tables mention. Words
// and gifts are added first, because the columns look them up.
void ReadColumns(Tables& tables, Names& names, Mistakes& mistakes) {
    AddWords(names);
    AddGifts(names);
    ReadPairs(tables.at("growth"), names, mistakes);
    // The first pass turns all but the effects into numbers, the flags of growth and furniture
    // among them. Only then can AddTargets test their bits, and only with its names can the second
    // pass read the effects.
    for (const bool areEffects : {false, true}) {
        if (areEffects) {
            AddTargets(tables.at("growth"), tables.at("furniture"), names);
        }
        for (const Column& column : Columns) {
            for (auto& [name, table] : tables) {
                if ((column.table[0] == '\0' || column.table == name) &&
                    (column.form == Column::Effects) == areEffects) {
                    ReadColumn(column, table, names, mistakes);
                }
            }
        }
    }
}

}  // namespace heron
