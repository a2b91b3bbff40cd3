#include "framework/data/codec/source_table.h"

#include <fstream>
#include <sstream>
#include <stdexcept>

#include "framework/core/text_util.h"

namespace heron {

namespace {

// `0,$1,6` becomes `0,-2147483647,6`.
std::string NumberParameters(std::string_view script) {
    std::string numbered;
    for (size_t i = 0; i < script.size(); i++) {
        if (script[i] == '$' && i + 1 < script.size() && script[i + 1] >= '0' &&
            script[i + 1] <= '9') {
            numbered += std::to_string(SourceTable::FirstParameter + (script[++i] - '0'));
        } else {
            numbered += script[i];
        }
    }
    return numbered;
}

}  // namespace

SourceTable SourceTable::Parse(std::string_view text) {
    SourceTable table;
    for (const std::string& line : TextUtil::SplitLines(text)) {
        if (line.empty() || line[0] == '#') {
            continue;
        }
        if (table.columns.empty()) {
            table.columns = TextUtil::SplitPlain(line, "\t");
            continue;
        }
        std::vector<std::string> fields = TextUtil::SplitPlain(line, "\t");
        for (size_t i = 0; i < fields.size() && i < table.columns.size(); i++) {
            if (table.columns[i].ends_with("Commands")) {
                fields[i] = NumberParameters(fields[i]);
            }
        }
        table.records.push_back(TextUtil::Join(fields, "\t"));
    }
    return table;
}

SourceTable SourceTable::ReadFile(const std::string& path) {
    std::ifstream file(path, std::ios::binary);
    if (!file) {
        throw std::runtime_error("cannot read " + path);
    }
    std::ostringstream text;
    text << file.rdbuf();
    return Parse(text.str());
}

}  // namespace heron
