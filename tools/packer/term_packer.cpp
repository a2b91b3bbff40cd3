#include "tools/packer/term_packer.h"

#include <algorithm>
#include <array>
#include <map>
#include <set>

#include "framework/core/bytes/whole_file.h"

namespace heron {

namespace {

constexpr std::array TextTables = {"conversations", "messages",     "words",  "pages",
                                   "characters",    "furniture",    "items",  "contests",
                                   "containers",    "arrangements", "growth", "campaigns"};
constexpr const char* Program = "builtin";  // the category of texts that the program itself shows

// Texts divided by commas, or with a picture's number before them. They come translated one by one:
// a translator's comma would change the table.
bool HoldsTexts(const std::string& column) {
    return column == "EntrantDishes" || column == "Pages";
}

bool IsText(const std::string& column) {
    static const std::set<std::string> texts = {"Name",    "Title",    "Description",
                                                "Profile", "MainWord", "SideWord"};
    return texts.contains(column) || column.ends_with("Text") || column.ends_with("Lines") ||
           column == "ShortName" || HoldsTexts(column);
}

const std::string& ColumnOf(const TextTable& table, size_t column) {
    return table.columns[std::min(column, table.columns.size() - 1)];
}

}  // namespace

void ForEachText(const Tables& tables, const UseText& use) {
    for (const std::string name : TextTables) {
        const TextTable& table = tables.at(name);
        for (size_t row = 0; row < table.rows.size(); row++) {
            for (size_t column = 0; column < table.rows[row].size(); column++) {
                const std::string& text = table.rows[row][column];
                if (!text.empty() && IsText(ColumnOf(table, column))) {
                    use(name, row, column, text);
                }
            }
        }
    }
}

namespace {

struct Term {
    std::string category;
    std::string text;
    std::string cells;  // where it stands: row-column, joined by &
};

// All texts in the order in which they are found, each once for its category.
std::vector<Term> CollectTerms(const Tables& tables) {
    std::vector<Term> terms;
    std::map<std::pair<std::string, std::string>, size_t> known;
    std::set<std::string> inTables;
    const auto add = [&](const std::string& category, size_t row, size_t column,
                         const std::string& text) {
        const std::string cell = std::to_string(row) + "-" + std::to_string(column);
        const auto [place, isNew] = known.emplace(std::pair(category, text), terms.size());
        if (isNew) {
            terms.push_back({category, text, cell});
        } else {
            terms[place->second].cells += "&" + cell;
        }
    };
    ForEachText(tables,
                [&](const std::string& name, size_t row, size_t column, const std::string& text) {
                    if (!HoldsTexts(ColumnOf(tables.at(name), column))) {
                        add(name, row, column, text);
                        inTables.insert(text);
                    }
                });
    // The table of Japanese texts holds everything that is shown; the rest of it is the program's.
    const TextTable& shown = tables.at("ja/main");
    for (size_t row = 0; row < shown.rows.size(); row++) {
        if (!inTables.contains(shown.rows[row][0])) {
            add(Program, 0, 0, shown.rows[row][0]);
        }
    }
    return terms;
}

// The recorded terms, then those that are new; the place in the list is the number.
std::pair<std::vector<Term>, int> NumberTerms(const Tables& tables) {
    std::vector<Term> found = CollectTerms(tables);
    std::vector<Term> numbered;
    std::map<std::pair<std::string, std::string>, size_t> places;
    for (const std::vector<std::string>& row : tables.at("terms").rows) {
        places.emplace(std::pair(row[0], row[1]), numbered.size());
        numbered.push_back({row[0], row[1], {}});
    }
    int added = 0;
    for (Term& term : found) {
        const auto place = places.find(std::pair(term.category, term.text));
        if (place != places.end()) {
            numbered[place->second].cells = term.cells;
        } else {
            numbered.push_back(std::move(term));
            added++;
        }
    }
    return {std::move(numbered), added};
}

Bytes ToBytes(const std::string& text) {
    const ByteView bytes = AsBytes(text);
    return {bytes.begin(), bytes.end()};
}

}  // namespace

std::vector<std::pair<std::string, Bytes>> PackTerms(const Tables& tables) {
    const std::vector<Term> terms = NumberTerms(tables).first;
    std::string places;
    for (size_t id = 0; id < terms.size(); id++) {
        const Term& term = terms[id];
        if (term.cells.empty()) {
            continue;  // no longer in the game; its number stays free
        }
        places +=
            std::to_string(id) + "," + term.category + "," + term.cells + "," + term.text + "\n";
    }
    std::string separators;
    for (const std::string name : TextTables) {
        separators += name + ",10,9\n";  // line feed and tab
    }
    return {{"terms.csv", ToBytes(places)}, {"separators.csv", ToBytes(separators)}};
}

int RecordTerms(const Tables& tables, const std::filesystem::path& file) {
    const auto [terms, added] = NumberTerms(tables);
    Bytes bytes = WholeFile::Read(file).value();
    for (size_t i = terms.size() - static_cast<size_t>(added); i < terms.size(); i++) {
        const std::string line = terms[i].category + "\t" + terms[i].text + "\n";
        const ByteView view = AsBytes(line);
        bytes.insert(bytes.end(), view.begin(), view.end());
    }
    WholeFile::Write(file, bytes);
    return added;
}

}  // namespace heron
