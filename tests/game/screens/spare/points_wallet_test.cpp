#include "game/screens/spare/points_wallet.h"

#include <limits>

#include "tests/game/screens/shop_fixture.h"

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

}  // namespace
}  // namespace heron
