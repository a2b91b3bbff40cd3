#include "framework/input/key_table.h"

#include <algorithm>

#include "framework/core/program/framework_config.h"
#include "platform/engine/input.h"

namespace heron {

using engine::KeyCode;

KeyTable::KeyTable() {
    for (int digit = 0; digit < 10; ++digit) {
        entries.push_back({KeyAfter(KeyCode::Keypad0, digit), KeyAfter(KeyCode::Alpha0, digit)});
    }
    if (FrameworkConfig::debugDialogs) {
        entries[4].insert(entries[4].end(), {KeyCode::LeftControl, KeyCode::RightControl});
    }
    entries.insert(entries.end(),
                   {{KeyCode::Asterisk},
                    {KeyCode::Hash},
                    {KeyCode::KeypadMultiply},
                    {KeyCode::KeypadDivide},
                    {KeyCode::UpArrow, KeyCode::W},
                    {KeyCode::RightArrow, KeyCode::D},
                    {KeyCode::DownArrow, KeyCode::S},
                    {KeyCode::LeftArrow, KeyCode::A},
                    {KeyCode::KeypadEnter, KeyCode::Space, KeyCode::Z, KeyCode::Return},
                    {KeyCode::Escape},
                    {KeyCode::Home},
                    {KeyCode::Backspace},
                    {KeyCode::M},
                    {KeyCode::F11},
                    {KeyCode::F12}});
    if (!FrameworkConfig::desktopMode) {
        entries.insert(entries.end(), {{KeyCode::LeftShift}, {KeyCode::RightShift}});
    }
}

bool KeyTable::IsDown(size_t entry) const {
    return entry < entries.size() && std::ranges::any_of(entries[entry], engine::Input::GetKey);
}

}  // namespace heron
