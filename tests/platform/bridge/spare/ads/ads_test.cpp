#include "platform/bridge/native_bridge.h"
#include "platform/bridge/platform_service.h"
#include "tests/platform/uikit/device_test.h"

namespace heron {
namespace {

class AdsTest : public uikit::DeviceTest {
  protected:
    AdsTest() { PlatformService::Init(0, false, ""); }
};

TEST_F(AdsTest, BlockedOnesAreNeverAskedFor) {
    testing::internal::CaptureStderr();
    NativeBridge::SetAdsBlocked(true);
    EXPECT_FALSE(NativeBridge::CreateBannerAd(0, "u"));
    NativeBridge::SetAdsBlocked(false);
    EXPECT_EQ(testing::internal::GetCapturedStderr(), "");
    testing::internal::CaptureStderr();
    EXPECT_TRUE(NativeBridge::CreateInterstitialAd("u"));
    EXPECT_EQ(testing::internal::GetCapturedStderr(),
              "create_InterstitialAd<ERROR>\\x09not define[USE_ADMOB]\n");
}

}  // namespace
}  // namespace heron
