#include "game/screens/spare/package_install.h"

#include "framework/render/storage/save_store.h"
#include "game/data/save_index.h"
#include "tests/framework/input/online/online_fixture.h"
#include "tests/online/wire_answer.h"

namespace heron {
namespace {

class PackageInstallTest : public OnlineTest {
  protected:
    PackageInstallTest() {
        FrameworkConfig::serviceBaseUrl = server.base;
        SaveStore::SetPresetSlots({});
        Put("ground", {{1}, {2}});
        Put("walls", {{3}});
    }
    ~PackageInstallTest() override {
        FrameworkConfig::serviceBaseUrl = "";
        FrameworkConfig::reinstallPackages = false;
    }

    void Put(const std::string& name, const std::vector<Bytes>& parts) {
        const std::string answer = "OK\n" + JoinParts(parts);
        server.files["pack/" + name + ".bin"] = Bytes(answer.begin(), answer.end());
    }
    void Install() {
        InJob([this] { PackageInstall::Run(index, {{"ground", 2}, {"walls", 1}}); });
    }
    static std::vector<Bytes> Stored() {
        const SaveStore store(SaveStore::Resources);
        std::vector<Bytes> slots;
        for (int slot = 0; slot < store.NextSlot(); ++slot) {
            slots.push_back(store.Read(slot));
        }
        return slots;
    }

    SaveIndex index;
};

TEST_F(PackageInstallTest, GoesOnWhereItWasBrokenOff) {
    server.files.erase("pack/walls.bin");
    EXPECT_THROW(Install(), RequestFailed);
    EXPECT_EQ(index[IndexWord::Packages], 1);
    EXPECT_EQ(index[IndexWord::InstallBits], 0);
    SaveStore(SaveStore::Resources).Append({9});  // half of a package

    Put("walls", {{3}});
    Put("ground", {{4}, {5}});
    Install();
    EXPECT_EQ(Stored(), (std::vector<Bytes>{{1}, {2}, {3}}));
    EXPECT_EQ(index[IndexWord::Packages], 2);
    EXPECT_EQ(index[IndexWord::InstallBits], 1);

    FrameworkConfig::reinstallPackages = true;
    Install();
    EXPECT_EQ(Stored(), (std::vector<Bytes>{{4}, {5}, {3}}));
}

}  // namespace
}  // namespace heron
