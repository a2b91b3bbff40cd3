/*
 * Reads the table of animations, joining neighbouring rows into entries, and makes from the
 * entries a header with an enumeration for each set.
 */
#include "tools/packer/art_list.h"

#include <cctype>
#include <map>
#include <set>
#include <stdexcept>

#include "tools/packer/text_table.h"

namespace heron {

std::vector<ArtEntry> ReadArtList(const std::filesystem::path& file) {
    const TextTable table = TextTable::Read(file);
    std::vector<ArtEntry> list;
    std::set<std::pair<std::string, std::string>> names;
    std::set<std::pair<std::string, int>> numbers;
    for (size_t row = 0; row < table.rows.size(); row++) {
        const std::string& set = table.Text(row, "Set");
        const std::string& name = table.Text(row, "Name");
        const int number = table.Number(row, "Number");
        // A row with the set and name of the row before it continues that entry, so the rows of
        // one animation must stand together. When they come back later, the names already hold
        // them and the list is refused. The number is taken from the first row.
        if (list.empty() || list.back().set != set || list.back().name != name) {
            if (!names.emplace(set, name).second || !numbers.emplace(set, number).second) {
                throw std::invalid_argument(table.name + " lists " + set + " " + name + " or " +
                                            std::to_string(number) + " twice");
            }
            list.push_back({set, number, name, {}, 0});
        }
        const Box box{table.Number(row, "X"), table.Number(row, "Y"), table.Number(row, "Width"),
                      table.Number(row, "Height")};
        ArtEntry& entry = list.back();
        // Rows add up: one with 3 frames and a next one with 2 give five frames, the last two with
        // the second box.
        entry.frames.insert(entry.frames.end(), table.Number(row, "Frames"), box);
        entry.layers = std::max(entry.layers, table.Number(row, "Layers"));
    }
    return list;
}

std::string MakeArtHeader(const std::vector<ArtEntry>& list) {
    // The map sorts the sets by name, while the entries within each keep the order of the list.
    std::map<std::string, std::string> sets;
    for (const ArtEntry& entry : list) {
        sets[entry.set] += "    " + entry.name + " = " + std::to_string(entry.number) + ",\n";
    }
    std::string text =
        "#pragma once\n\n"
        "// Made by the build from assets/pictures/index.tsv: the animations of each set, by their "
        "numbers.\n\n"
        "namespace heron {\n\n";
    for (const auto& [set, names] : sets) {
        std::string type = set + "Art";
        // The set "pages" becomes PagesArt. The cast is needed because toupper is undefined for
        // negative characters.
        type[0] = static_cast<char>(std::toupper(static_cast<unsigned char>(type[0])));
        text += "enum class " + type + " : int {\n" + names + "};\n\n";
    }
    return text + "}  // namespace heron\n";
}

}  // namespace heron
