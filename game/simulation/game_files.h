#pragma once

#include <functional>
#include <memory>
#include <optional>
#include <string>

#include "framework/core/bytes/bytes.h"
#include "game/characters/map/start_map.h"
#include "game/data/record_tables.h"

namespace heron {

// All that a World is made of: the game's tables and its first map, from the archives that come
// with the game.
struct GameFiles {
    std::shared_ptr<RecordTables> tables;  // nobody changes them once a World has them
    StartMap map;

    // Reads them on any thread, with the texts of the language that is shown.
    static GameFiles Load();

    // The same from elsewhere. `read` gives the bytes of an archive, none when there is none of
    // that name. DataFormatException names the archive that cannot be used, and says why.
    using Source = std::function<std::optional<Bytes>(const std::string& archive)>;
    static GameFiles LoadFrom(const Source& read);
};

}  // namespace heron
