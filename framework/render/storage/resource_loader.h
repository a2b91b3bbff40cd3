#pragma once

#include <functional>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "framework/core/bytes/bytes.h"

namespace heron {

// Finds and reads the files that come with the game, from any thread. A file may lie in a folder of
// its own for a screen density or a language; the one that fits best is taken. Missing files read
// as none. A name that could leave the folder is std::invalid_argument.
class ResourceLoader {
  public:
    // Where the game ships a list of its files, index.txt, that decides, and endings don't count.
    static bool Exists(std::string_view name);
    static std::optional<Bytes> LoadBytes(std::string_view name);

    // What lies under `folder` in place of an archive's entry; never scrambled.
    static std::optional<Bytes> LoadBytesUnder(std::string_view folder, std::string_view name);

    // Where a name may lie, the best place first. Archives look for their entries in this order
    // too.
    static std::vector<std::string> CandidatePaths(std::string_view name);

    // The rest is set at start, before other threads read files.

    // Pictures may come for four screen densities, in the folders d0 to d3. The own one comes
    // first, then what is finer, then what is coarser.
    static void SetDensity(float density);

    // Whether files ending in .dat and .sdat are scrambled with the current key of KeyedXor. Ours
    // are not.
    static void SetScrambled(bool scrambled);

    // Tells the language folders that the calling thread looks into, the first ones first. Without
    // it there are none.
    using LanguageFolders = std::function<std::vector<std::string>()>;
    static void SetLanguageFolders(LanguageFolders folders);
};

}  // namespace heron
