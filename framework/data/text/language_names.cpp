#include "framework/data/text/language_names.h"

#include <algorithm>
#include <utility>

#include "framework/core/text/string_util.h"

namespace heron {

namespace {

bool IsLetter(char c) {
    return (c >= 'a' && c <= 'z') || (c >= 'A' && c <= 'Z');
}

// A region in which one script is written names that script.
std::string_view ScriptOfRegion(std::string_view region) {
    return region == "tw" || region == "hk" ? "hant" : region == "cn" ? "hans" : "";
}

}  // namespace

std::string CleanTag(std::string_view tag) {
    constexpr size_t Longest = 35;  // that any real tag needs
    std::string clean;
    for (const char c : tag) {
        if (IsLetter(c) || (c >= '0' && c <= '9') || c == '-') {
            clean += c;
        }
    }
    clean.resize(std::min(clean.size(), Longest));
    const size_t hyphen = std::min(clean.find('-'), clean.size());
    return StringUtil::ToLower(clean.substr(0, hyphen)) + StringUtil::ToUpper(clean.substr(hyphen));
}

std::string_view TitleOfTag(std::string_view tag) {
    constexpr std::pair<std::string_view, std::string_view> Titles[] = {
        {"zh-hant", "繁體中文"}, {"zh-tw", "繁體中文"}, {"zh-hk", "繁體中文"},
        {"zh-mo", "繁體中文"},   {"zh", "简体中文"},    {"ko", "한국어"},
        {"ja", "日本語"},        {"en", "English"}};
    const std::string wanted = StringUtil::ToLower(tag) + "-";
    for (const auto& [known, title] : Titles) {
        if (wanted.starts_with(std::string(known) + "-")) {
            return title;
        }
    }
    return {};
}

std::vector<std::string> FoldersOfTag(std::string_view tag) {
    const std::string exact = StringUtil::ToLower(tag);
    const size_t hyphen = std::min(exact.find('-'), exact.size());
    const std::string language = exact.substr(0, hyphen);
    // Other folders have longer names, so that no tag leads into them.
    const bool isLanguage = (language.size() == 2 || language.size() == 3) &&
                            std::all_of(language.begin(), language.end(), IsLetter);
    if (!isLanguage) {
        return {};
    }
    std::vector<std::string> folders{exact};
    if (hyphen < exact.size()) {
        const std::string_view script = ScriptOfRegion(exact.substr(hyphen + 1));
        if (!script.empty()) {
            folders.push_back(language + "-" + std::string(script));
        }
        folders.push_back(language);
    }
    return folders;
}

}  // namespace heron
