#include "tests/house/game_tables.h"

#include <algorithm>
#include <fstream>
#include <map>
#include <regex>

std::vector<std::string> Split(const std::string& text, char separator) {
    std::vector<std::string> parts(1);
    for (const char c : text) {
        if (c == separator) {
            parts.emplace_back();
        } else {
            parts.back() += c;
        }
    }
    return parts;
}

const GameTable& ReadGameTable(const std::string& name) {
    static std::map<std::string, GameTable> tables;
    GameTable& table = tables[name];
    if (table.columns.empty()) {
        std::ifstream file(SOURCE_DIR "/assets/tables/" + name + ".tsv");
        for (std::string line; std::getline(file, line);) {
            if (line.empty() || line[0] == '#') {
                continue;
            }
            if (table.columns.empty()) {
                table.columns = Split(line, '\t');
            } else {
                table.rows.push_back(Split(line, '\t'));
            }
        }
    }
    return table;
}

std::string Cell(const std::string& table, size_t row, const std::string& column) {
    const std::vector<std::string>& columns = ReadGameTable(table).columns;
    const auto found = std::find(columns.begin(), columns.end(), column);
    return ReadGameTable(table).rows.at(row).at(size_t(found - columns.begin()));
}

std::vector<int> Numbers(const std::string& cell) {
    static const std::regex number("-?[0-9]+");
    std::vector<int> numbers;
    for (std::sregex_iterator it(cell.begin(), cell.end(), number), end; it != end; ++it) {
        numbers.push_back(std::stoi(it->str()));
    }
    return numbers;
}

std::vector<ScriptStep> ScriptSteps(const std::string& columnEnding) {
    std::vector<ScriptStep> steps;
    for (const std::string name :
         {"events", "characters", "furniture", "items", "contests", "campaigns"}) {
        for (const std::string& column : ReadGameTable(name).columns) {
            if (!column.ends_with(columnEnding)) {
                continue;
            }
            for (size_t row = 0; row < ReadGameTable(name).rows.size(); ++row) {
                for (const std::string& step : Split(Cell(name, row, column), ';')) {
                    if (!step.empty()) {
                        steps.push_back(
                            {name + " " + std::to_string(row) + " " + column + " " + step, step});
                    }
                }
            }
        }
    }
    return steps;
}

std::vector<int> RowIds(const std::string& table) {
    std::vector<int> ids;
    for (size_t row = 0; row < ReadGameTable(table).rows.size(); ++row) {
        ids.push_back(table == "furniture" ? std::stoi(Cell(table, row, "Kind")) : int(row));
    }
    return ids;
}
