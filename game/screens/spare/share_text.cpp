#include "game/screens/spare/share_text.h"

#include "framework/data/text/text_service.h"
#include "game/data/game_version.h"
#include "game/screens/base/main_thread_calls.h"

namespace heron {

std::string ShareText::LabelOrEmpty(const std::string& label,
                                    const std::optional<std::string>& value) {
    return value ? label + *value : "";
}

std::string ShareText::Compose(const std::vector<Entry>& entries) {
    std::string text = TextService::Lookup("The Grey Heron") + " " + std::to_string(GameVersion);
    for (const Entry& entry : entries) {
        text += LabelOrEmpty(entry.label, entry.value);
    }
    return text;
}

void ShareText::Post(const std::vector<Entry>& entries) {
    MainThreadCalls::ShareText(Compose(entries), "");
}

}  // namespace heron
