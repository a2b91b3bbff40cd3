#pragma once

#include <functional>
#include <string>
#include <vector>

namespace heron {

class SaveIndex;

// Fetches resources that do not come with the game: packages of files, which fill the slots of the
// resource store one after the other. For jobs; throws what StartFiles throws, and goes on from
// there the next time.
class PackageInstall {
  public:
    struct Package {
        std::string name;
        int slots;  // that its parts fill
    };

    // What the last run left half done is thrown away first; with FrameworkConfig::
    // reinstallPackages everything is. The index keeps count. `step` runs after each part.
    static void Run(SaveIndex& index, const std::vector<Package>& packages,
                    const std::function<void()>& step = {});
};

}  // namespace heron
