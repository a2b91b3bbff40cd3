#include <gtest/gtest.h>

#include "game/screens/play/map_view.h"
#include "game/screens/screen_base.h"
#include "tests/game/screens/shop_fixture.h"
#include "tests/game/simulation/managed_world.h"

namespace heron {
namespace {

// Only the map, as the play screen shows it while the player browses.
class MapScreen : public ScreenBase {
  public:
    explicit MapScreen(const ScreenContext& itsContext) : ScreenBase(itsContext, 9) {}

    MapView view{Context()};
    MapMarks marks;

    void OnUpdate() override { view.Update(marks); }
    void Draw(Graphics& g) const override { view.Draw(g); }
};

class MapPictureTest : public ShopTest {
  protected:
    // A shop that somebody has run until that hour of the first month from `year` on that is
    // `month`, both counted from 0.
    void GrowShop(int32_t year, int32_t month, int32_t hour) {
        ManagedWorld grown;
        const StateWords& words = grown.words;
        while (words[StateWord::Year] < year || words[StateWord::Month] != month ||
               grown.calendar.GetClockTime() / 3600 != hour) {
            grown.Play(20);
        }
        World().Unpack(grown.Pack());
    }
};

// For a person to look at: nobody floats, is cut in half or shines through another.
TEST_F(MapPictureTest, ShowsTheShopAtAllTimes) {
    struct Moment {
        const char* name;
        int32_t year, month, hour;
    };
    for (const Moment& moment : {Moment{"spring-noon", 0, 3, 13},
                                 {"summer-evening", 1, 6, 18},
                                 {"autumn", 2, 9, 15},
                                 {"winter-night", 3, 0, 21},
                                 {"crowd", 8, 6, 14}}) {
        GrowShop(moment.year, moment.month, moment.hour);
        const auto screen = Show(std::make_shared<MapScreen>(Context()));
        const MapGrid::Span& shop = World().map.CellSpan();
        for (const int zoom : {60, 100, 200}) {
            screen->view.SetZoom(zoom);
            screen->view.CenterView(CellCenter(
                {(shop.minColumn + shop.maxColumn) / 2, (shop.minRow + shop.maxRow) / 2}));
            Frames(2);
            Shoot(std::string("map-") + moment.name + "-" + std::to_string(zoom));
        }
    }
}

}  // namespace
}  // namespace heron
