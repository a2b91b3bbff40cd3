#pragma once

#include <string>
#include <vector>

// The tables of assets/tables as their authors wrote them, for tests that look for slips in them.

struct GameTable {
    std::vector<std::string> columns;
    std::vector<std::vector<std::string>> rows;  // without comments
};

// One command or condition of a script, with the place where it stands.
struct ScriptStep {
    std::string place;
    std::string text;
};

// Cuts at every separator; an empty text is one empty piece.
std::vector<std::string> Split(const std::string& text, char separator);

// A table by its name without ending; empty when there is no such file. Read once.
const GameTable& ReadGameTable(const std::string& name);

std::string Cell(const std::string& table, size_t row, const std::string& column);

// Every number in a cell, whatever divides them.
std::vector<int> Numbers(const std::string& cell);

// The steps in all columns of all tables whose name ends in `columnEnding`: Commands, Conditions.
std::vector<ScriptStep> ScriptSteps(const std::string& columnEnding);

// The ids that rows of a table have. Furniture names its own, elsewhere it is the row's number.
std::vector<int> RowIds(const std::string& table);
