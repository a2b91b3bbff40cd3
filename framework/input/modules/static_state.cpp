#include "framework/input/modules/static_state.h"

#include <exception>

#include "framework/core/program/debug_log.h"
#include "framework/core/program/framework_config.h"

namespace heron {

template <class Work>
void StaticState::ForEach(Work work) const {
    constexpr int Phone = 2;  // its engine keeps pictures alive
    const bool keepsArt = FrameworkConfig::platformCode == Phone && !FrameworkConfig::desktopMode;
    for (const Field& field : fields) {
        if (field.isArt && !keepsArt) {
            continue;
        }
        try {
            work(field);
        } catch (const std::exception& error) {
            DebugLog::Log(field.name + ": " + error.what());
        }
    }
}

StaticState::Snapshot StaticState::Take() const {
    Snapshot snapshot;
    ForEach([&](const Field& field) { snapshot[field.name] = field.get(); });
    return snapshot;
}

void StaticState::Restore(const Snapshot& snapshot) const {
    ForEach([&](const Field& field) {
        const auto saved = snapshot.find(field.name);
        if (saved != snapshot.end()) {
            field.set(saved->second);
        }
    });
}

}  // namespace heron
