#include "framework/animation/set_list.h"

#include <algorithm>
#include <optional>
#include <set>
#include <span>
#include <utility>

#include "framework/core/maths/geometry_values.h"
#include "framework/core/program/debug_log.h"
#include "framework/core/text/text_util.h"
#include "framework/core/values/boxed_value.h"
#include "framework/data/codec/data_format_exception.h"
#include "framework/data/text/text_service.h"

namespace heron {

namespace {

constexpr int MaxSlot = 32767;  // animations name pictures by 16 bits
constexpr int MaxAtlasPage = 99;

struct Line {
    std::optional<int> slot;
    std::string text;
};

std::vector<Line> ReadLines(const std::vector<std::string>& texts) {
    std::vector<Line> lines;
    for (const std::string& text : texts) {
        const std::vector<std::string> parts = TextUtil::SplitFields(text, "\t");
        if (parts.size() < 2) {
            lines.push_back({std::nullopt, TextUtil::Trim(text)});
            continue;
        }
        const int slot = IntValue::Parse(parts[0]);
        if (slot < 0 || slot > MaxSlot) {
            throw DataFormatException("a list has the slot " + parts[0]);
        }
        lines.push_back({slot, parts[1]});
    }
    return lines;
}

// Calls use(line, slot); a line without a slot follows the one before it.
template <class Use>
void ForEachSlot(const std::vector<Line>& lines, Use use) {
    int next = 0;
    for (const Line& line : lines) {
        const int slot = line.slot.value_or(next);
        use(line, slot);
        next = slot + 1;
    }
}

std::vector<Line> ReadGeneralLines(const DataFile& archive, std::string_view list) {
    struct Scope {
        const bool before = TextService::GetUseLocalizedFolders();
        Scope() { TextService::SetUseLocalizedFolders(false); }
        ~Scope() { TextService::SetUseLocalizedFolders(before); }
    };
    const Scope scope;
    return ReadLines(archive.ReadLines(list));
}

void AddGeneralLines(const DataFile& archive, std::string_view list, std::vector<Line>& lines) {
    std::set<int> present;
    ForEachSlot(lines, [&](const Line&, int slot) { present.insert(slot); });
    const std::vector<Line> general = ReadGeneralLines(archive, list);
    ForEachSlot(general, [&](const Line& line, int slot) {
        if (!line.text.empty() && !present.contains(slot)) {
            lines.push_back(line);
        }
    });
}

bool IsReloadName(std::string_view name) {
    return name.starts_with("@r/") || name.starts_with("@s/");
}

SetEntry MakeEntry(const std::string& text) {
    SetEntry entry;
    entry.options = TextUtil::SplitFields(text, "|");
    if (!entry.options.empty()) {
        entry.name = entry.options.front();
        entry.options.erase(entry.options.begin());
    }
    entry.isForReload = IsReloadName(entry.name);
    if (entry.isForReload) {
        entry.name = entry.name.substr(entry.name.find_last_of("/\\") + 1);
    }
    return entry;
}

std::vector<SetEntry> MakeEntries(const std::vector<Line>& lines) {
    std::set<int> taken;
    for (const Line& line : lines) {
        if (line.slot) {
            taken.insert(*line.slot);
        }
    }
    std::vector<SetEntry> entries;
    int free = 0;
    for (const Line& line : lines) {
        SetEntry& entry = entries.emplace_back(MakeEntry(line.text));
        if (line.slot) {
            entry.slot = *line.slot;
            continue;
        }
        while (taken.contains(free)) {
            ++free;
        }
        entry.slot = free++;
    }
    return entries;
}

using Words = std::span<const std::pair<std::string_view, int>>;
constexpr std::pair<std::string_view, int> Filters[] = {{"near", 0}, {"soft", 1}, {"fine", 2}};
constexpr std::pair<std::string_view, int> Formats[] = {
    {"rgb24", 3}, {"rgb565", 7}, {"argb", 5}, {"argb4", 2}};

bool FindWord(std::string_view word, Words words, int& value) {
    const auto found = std::ranges::find(words, word, &Words::value_type::first);
    if (found == words.end()) {
        return false;
    }
    value = found->second;
    return true;
}

int ReadAtlasPage(std::string_view number) {
    const int page = number.empty() ? 0 : IntValue::Parse(number);
    if (page < 0 || page > MaxAtlasPage) {
        throw DataFormatException("there is no atlas page " + std::to_string(page));
    }
    return page;
}

// False when the option means nothing.
bool ReadImageOption(const std::string& option, ImageOptions& options) {
    if (option == "kept") {
        options.isKept = true;
    } else if (option == "file") {
        options.isLoose = true;
    } else if (FindWord(option, Filters, options.filter) ||
               FindWord(option, Formats, options.format)) {
        return true;
    } else if (option.ends_with(".alpha")) {
        options.opacity = option;
    } else if (option.starts_with('p') || option.starts_with('q')) {
        options.drawOrder = IntValue::Parse(option.substr(1));
    } else if (option.starts_with('g')) {
        options.atlasPage = ReadAtlasPage(option.substr(1));
    } else if (const size_t cross = option.find('x'); cross != std::string::npos) {
        const bool isTranslated = option[0] == 'e' || option[0] == 'E';
        const size_t start = isTranslated ? 1 : 0;
        const IntPoint size{IntValue::Parse(option.substr(start, cross - start)),
                            IntValue::Parse(option.substr(cross + 1))};
        if (!isTranslated || !TextService::IsJapanese()) {
            options.width = size.x;
            options.height = size.y;
        }
    } else {
        return false;
    }
    return true;
}

}  // namespace

std::vector<SetEntry> ReadSetList(const DataFile& archive, std::string_view list) {
    if (!archive.Contains(list)) {
        return {};  // few sets have all three
    }
    std::vector<Line> lines = ReadLines(archive.ReadLines(list));
    if (lines.empty()) {
        return {};
    }
    AddGeneralLines(archive, list, lines);
    return MakeEntries(lines);
}

std::vector<SetEntry> MakeSetList(const std::vector<std::string>& lines) {
    return MakeEntries(ReadLines(lines));
}

ImageOptions ReadImageOptions(const SetEntry& entry) {
    ImageOptions options;
    for (const std::string& option : entry.options) {
        if (!ReadImageOption(option, options)) {
            DebugLog::Log("Nobody knows the option \"" + option + "\"", entry.name);
        }
    }
    return options;
}

}  // namespace heron
