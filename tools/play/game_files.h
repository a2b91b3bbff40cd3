#pragma once

#include <filesystem>
#include <memory>

#include "game/simulation/world.h"

namespace heron {

// The game's tables and its first map from a data folder, as the game gets them.
struct GameFiles {
    std::shared_ptr<const RecordTables> tables;
    StartMap map;

    explicit GameFiles(const std::filesystem::path& folder);
};

}  // namespace heron
