#include "game/screens/spare/points_wallet.h"

#include <limits>

#include "game/screens/online/online_data_manager.h"
#include "game/screens/spare/progress_counts.h"
#include "tests/game/screens/online/online_fixture.h"

namespace heron {
namespace {

class PointsWalletTest : public ShopTest {};

TEST_F(PointsWalletTest, KeepsWhatItHolds) {
    PointsWallet wallet({"Ann"});
    EXPECT_EQ(wallet.Balance(), 0);
    wallet.Add(7);
    wallet.Spend(3);
    EXPECT_EQ(PointsWallet({"Ann"}).Balance(), 4);
    wallet.Spend(5);
    EXPECT_EQ(wallet.Balance(), 0);
    wallet.Add(std::numeric_limits<int>::max());
    wallet.Add(1);
    EXPECT_EQ(wallet.Balance(), std::numeric_limits<int>::max());
}

class ProgressCountsTest : public OnlineShopTest {};

TEST_F(ProgressCountsTest, ThePlayerHearsWhatHisAccountCounts) {
    OnlineDataManager& online = OnlineDataManager::Get();
    const Bytes before = online.progress.Save();
    TellCount(Context(), online.progress, 7, 1500);
    Frames(3);
    Shoot("progress-count");  // 999
    EXPECT_NE(Top(), floor);
    EXPECT_NE(online.progress.Save(), before);

    for (const auto& [count, points, coins] :
         {std::array{0, 1000, 100}, {25, 1500, 150}, {100, 3000, 300}, {101, 3000, 300}}) {
        EXPECT_EQ(ValueOfCount(count, CountScale::Points), points);
        EXPECT_EQ(ValueOfCount(count, CountScale::Coins), coins);
    }
    EXPECT_EQ(MakeEmptyProgress(online), Bytes());
    EXPECT_TRUE(online.HasFlag(OnlineDataManager::EmptyProgressFlag));
}

}  // namespace
}  // namespace heron
