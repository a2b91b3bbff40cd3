/*
 * Keeps one current culture behind a mutex: Current makes it from the device's language when
 * nothing was chosen yet, Choose replaces it, and Parse and Name turn a culture from text and
 * back.
 */
#include "framework/core/text/culture.h"

#include <mutex>

#include "framework/core/text/string_util.h"
#include "framework/core/text/text_util.h"
#include "framework/core/time/native_time_bridge.h"

namespace heron {

namespace {

struct Chosen {
    std::mutex lock;
    Culture culture;
    bool made = false;
};

Chosen& TheChosen() {
    static Chosen chosen;
    return chosen;
}

Culture Make(std::string_view preference) {
    return Culture::Parse(preference.empty() ? NativeTimeBridge::Get().preferredLanguage()
                                             : std::string(preference));
}

}  // namespace

Culture Culture::Parse(std::string_view name) {
    const std::vector<std::string> parts = TextUtil::SplitPlain(name, "-");
    return {parts.empty() ? "" : StringUtil::ToLower(parts[0]),
            parts.size() < 2 ? "" : StringUtil::ToUpper(parts[1])};
}

std::string Culture::Name() const {
    return region.empty() ? language : language + '-' + region;
}

Culture Culture::Current() {
    Chosen& chosen = TheChosen();
    // The lock covers Make, so two first calls can't both build the culture. Nothing that Make
    // calls may come back here, since the mutex isn't recursive.
    const std::lock_guard guard(chosen.lock);
    if (!chosen.made) {
        chosen.culture = Make("");
        chosen.made = true;
    }
    return chosen.culture;
}

void Culture::Choose(std::string_view preference) {
    // Made before the lock is taken, so that asking the device here keeps no reader waiting.
    Culture culture = Make(preference);
    Chosen& chosen = TheChosen();
    const std::lock_guard guard(chosen.lock);
    chosen.culture = std::move(culture);
    chosen.made = true;
}

}  // namespace heron
