#include "game/screens/spare/package_install.h"

#include <algorithm>

#include "framework/core/program/framework_config.h"
#include "framework/input/online/start_files.h"
#include "framework/render/storage/save_store.h"
#include "game/data/save_index.h"

namespace heron {

void PackageInstall::Run(SaveIndex& index, const std::vector<Package>& packages,
                         const std::function<void()>& step) {
    constexpr int32_t IsComplete = 1;
    SaveStore store(SaveStore::Resources);
    int32_t& installed = index[IndexWord::Packages];
    if (FrameworkConfig::reinstallPackages) {
        store.DeleteAll();
        installed = 0;
    }
    installed = std::clamp(installed, 0, static_cast<int32_t>(packages.size()));
    int slots = 0;
    for (int32_t i = 0; i < installed; ++i) {
        slots += packages[static_cast<size_t>(i)].slots;
    }
    while (store.NextSlot() > slots) {
        store.DeleteLast();
    }
    while (installed < static_cast<int32_t>(packages.size())) {
        for (Bytes& part :
             StartFiles::FetchPackage(packages[static_cast<size_t>(installed)].name)) {
            store.Append(std::move(part));
            if (step) {
                step();
            }
        }
        ++installed;
        index.Write();
    }
    index[IndexWord::InstallBits] |= IsComplete;
    index.Write();
}

}  // namespace heron
