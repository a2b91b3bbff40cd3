#pragma once

#include <filesystem>
#include <set>
#include <string>

#include "framework/core/program/folders.h"
#include "framework/render/storage/save_store.h"
#include "game/data/saved_section.h"
#include "game/simulation/saved_games.h"

namespace heron {

// The shops that lie in the folder of saved games, each with the month that it has come to: "Blue
// Heron 4". Those that were set aside count, too. Throws when one of the files is not whole.
inline std::set<std::string> ShopsOnDisk() {
    constexpr int Free = 900;  // a slot that no game uses
    const std::filesystem::path folder = Folders::Current().data + "/save";
    std::set<std::filesystem::path> files;
    for (const auto& entry : std::filesystem::directory_iterator(folder)) {
        const std::string name = entry.path().filename();
        if (!name.starts_with('.') && name.find("0000") == name.npos) {
            files.insert(entry.path());
        }
    }
    std::set<std::string> shops;
    for (const std::filesystem::path& file : files) {
        const std::filesystem::path copy = folder / ("0" + std::to_string(Free));
        copy_file(file, copy);
        const Bytes stored = SaveStore::ReadSlot(SaveStore::Saves, Free);
        remove(copy);
        if (!stored.empty()) {
            const SaveIndex::Slot save = SavedGames::Describe(ReadSavedTable(stored));
            shops.insert(save.shopName + " " + std::to_string(save.Month()));
        }
    }
    return shops;
}

}  // namespace heron
