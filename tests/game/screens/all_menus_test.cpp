#include "framework/data/text/text_service.h"
#include "tests/game/screens/grown_shop.h"
#include "tests/game/screens/menu_samples.h"
#include "tests/game/screens/picture_sheet.h"
#include "tests/game/screens/shop_fixture.h"

namespace heron {
namespace {

// All menus over a shop of four years. The sheets in the build folder's `shots` show them together:
// menus-en-0.png to menus-ja-5.png.
class AllMenusTest : public ShopTest, public testing::WithParamInterface<const char*> {
  protected:
    AllMenusTest() : ShopTest(480, 560) {
        if (std::string(GetParam()) == "ja") {
            TextService::Select("builtin:0", {}, false);
            Reload();
        }
        GrowShop(World(), 4);
    }
};

INSTANTIATE_TEST_SUITE_P(Languages, AllMenusTest, testing::Values("en", "ja"));

TEST_P(AllMenusTest, OpenAndClose) {
    constexpr int PerSheet = 15;
    PictureSheet sheet(5);
    int sheets = 0;
    int shown = 0;
    for (const MenuSample& sample : MenuSamples()) {
        SCOPED_TRACE(static_cast<int>(sample.mode));
        if (!sample.make) {
            continue;
        }
        const MenuPtr menu = sample.make(Context());
        Show(menu);
        Frames(20);
        sheet.AddScreen();
        if (++shown % PerSheet == 0) {
            sheet.Write("menus-" + std::string(GetParam()) + "-" + std::to_string(sheets++));
            sheet = PictureSheet(5);
        }
    }
    sheet.Write("menus-" + std::string(GetParam()) + "-" + std::to_string(sheets));
}

}  // namespace
}  // namespace heron
