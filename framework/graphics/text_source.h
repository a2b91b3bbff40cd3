#pragma once

#include <functional>
#include <string>
#include <string_view>

namespace heron {

// Where the shown texts come from. Until start-up says otherwise they are shown as written.
struct TextSource {
    static TextSource& Get();

    // From then on TextService gives the texts; a new language shows in the next frame. Call it
    // before TextService::Start.
    static void UseTextService();

    // The text as the player reads it. The answer must stay valid for the rest of the frame.
    std::function<std::string_view(std::string_view)> lookup = [](std::string_view text) {
        return text;
    };

    // Language 0 is Japanese. In all others texts are drawn smaller, since they run longer, and
    // styles may move them.
    std::function<int()> languageIndex = [] { return 1; };

    // Such as "ja" or "zh-hant"; it chooses the fonts.
    std::function<std::string()> languageTag = [] { return "en"; };
};

}  // namespace heron
