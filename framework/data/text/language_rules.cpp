#include "framework/data/text/language_rules.h"

#include <algorithm>
#include <set>
#include <stdexcept>

#include "framework/core/program/framework_config.h"
#include "framework/core/text/string_util.h"
#include "framework/core/text/text_util.h"
#include "framework/core/values/boxed_value.h"
#include "framework/data/codec/data_format_exception.h"

namespace heron {

namespace {

constexpr int FirstPriority = 200;
constexpr int SecondPriority = 100;
constexpr int HighestPriority = 1000;  // that a file can give, in hundreds

std::string_view SettingName() {
    const int setting = FrameworkConfig::languageSetting;
    return setting == 1 ? "en" : setting == -1 ? "auto" : "ja";
}

std::optional<int> ReadFlags(std::string_view text) {
    if (text.empty()) {
        return std::nullopt;
    }
    int flags = 0;
    for (const std::string& word :
         TextUtil::Split(StringUtil::ToLower(text), "|", {.trim = true, .dropEmpty = true})) {
        if (word != "select" && word != "second" && word != "hidden") {
            throw std::invalid_argument("no flag");
        }
        flags |= word == "select"   ? LanguageRule::MaySelect
                 : word == "second" ? LanguageRule::MayInstall
                                    : LanguageRule::Hidden;
    }
    return flags;
}

}  // namespace

LanguageRules::LanguageRules(bool gameHasArchive, int language) : hasArchive(gameHasArchive) {
    const int setting = FrameworkConfig::languageSetting;
    firstLanguage = (setting == -1 ? language : setting) == 0 ? "ja" : "en";
}

void LanguageRules::Read(std::string_view file) {
    std::string section;
    std::set<std::string> unnamed;  // sections that have come
    for (const std::string& written : TextUtil::SplitLines(file)) {
        const std::string line = TextUtil::Trim(written);
        if (line.empty() || line[0] == ';') {
            continue;
        }
        if (line[0] == '[' && line.back() == ']') {
            const std::vector<std::string> words = TextUtil::Split(
                StringUtil::ToLower(line.substr(1, line.size() - 2)), " ", {.dropEmpty = true});
            const bool isOurs = words.size() == 1 ? unnamed.insert(words[0]).second
                                                  : words.size() == 2 && words[1] == SettingName();
            section = isOurs ? words[0] : "";
            continue;
        }
        try {
            ReadLine(section, line);
        } catch (const std::logic_error&) {
            throw DataFormatException("no rule for languages: " + line);
        }
    }
}

void LanguageRules::ReadLine(std::string_view section, std::string_view line) {
    if (section != "general" && section != "language" && section != "packs") {
        return;
    }
    const size_t equals = line.find('=');
    if (equals == std::string_view::npos) {
        throw std::invalid_argument("no value");
    }
    const std::string key = StringUtil::ToLower(TextUtil::TrimView(line.substr(0, equals)));
    const std::string value = TextUtil::Trim(line.substr(equals + 1));
    if (section == "general") {
        generalValue = key == "value" && !value.empty() ? IntValue::Parse(value) : generalValue;
    } else if (section == "language") {
        defaultFlags = key == "flags" ? ReadFlags(value) : defaultFlags;
    } else if (key == "name") {
        Given rule{StringUtil::ToLower(value), {}, {}};
        if (std::erase(rule.name, '!') > 0) {
            rule.flags = LanguageRule::Hidden;
        }
        rules.push_back(std::move(rule));
    } else if (rules.empty()) {
        throw std::invalid_argument("no name yet");
    } else if (key == "priority" && !value.empty()) {
        rules.back().priority =
            std::clamp(IntValue::Parse(value), -HighestPriority, HighestPriority);
    } else if (key == "flags") {
        if (const std::optional<int> flags = ReadFlags(value)) {
            rules.back().flags = rules.back().flags.value_or(0) | *flags;
        }
    }
}

LanguageRule LanguageRules::For(std::string_view tag) const {
    const std::string exact = StringUtil::ToLower(tag);
    const std::string language = exact.substr(0, exact.find('-'));
    const LanguageRule missing = DefaultFor(language);
    for (const std::string& name : {exact, language}) {
        const auto found = std::find_if(rules.rbegin(), rules.rend(),
                                        [&](const Given& rule) { return rule.name == name; });
        if (found != rules.rend()) {
            // Of equal priorities the earlier rule wins.
            const auto behind = static_cast<int>(found - rules.rbegin()) + 1;
            return {found->priority ? *found->priority * 100 + behind : missing.priority,
                    found->flags.value_or(defaultFlags.value_or(missing.flags))};
        }
    }
    return {missing.priority, defaultFlags.value_or(missing.flags)};
}

LanguageRule LanguageRules::DefaultFor(std::string_view language) const {
    constexpr int All = LanguageRule::MaySelect | LanguageRule::MayInstall;
    const int setting = FrameworkConfig::languageSetting;
    const bool canChoose = hasArchive && setting != 0;
    if (language == firstLanguage) {
        return {FirstPriority, canChoose ? All : 0};
    }
    if (!canChoose) {
        return {0, LanguageRule::Hidden};
    }
    if (language == "ja" || language == "en") {
        return {SecondPriority, setting == 1 ? LanguageRule::Hidden : All};
    }
    return {0, All};
}

}  // namespace heron
