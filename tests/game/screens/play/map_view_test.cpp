/*
 * Drives a map view through zooming, scrolling, building and window resizing, then reads back what
 * it shows and where its cursor lies. The cursor follows the middle of the view until building is
 * switched on, when it keeps its own place. Positions are whole numbers, so several checks allow a
 * few units of rounding.
 */
#include "game/screens/play/map_view.h"

#include <gtest/gtest.h>

#include "platform/engine/screen.h"
#include "tests/game/screens/shop_fixture.h"

namespace heron {
namespace {

class MapViewTest : public ShopTest {
  protected:
    // Context() comes from the base fixture, which is complete before this member is built.
    MapView view{Context()};
};

TEST_F(MapViewTest, KeepsTheMiddleWhenItZooms) {
    const IntRect map = World().map.ViewRect();
    const IntPoint middle{map.x + map.width / 2, map.y + map.height / 2};
    view.CenterView(middle);
    // Each step is measured against the first middle, so rounding may not add up to more than 6
    // over the whole series. It ends on 100 because the size checked below belongs to that zoom.
    for (const int zoom : {60, 67, 100, 133, 200, 100}) {
        view.SetZoom(zoom);
        EXPECT_EQ(view.Zoom(), zoom);
        EXPECT_LE(std::abs(view.Middle().x - middle.x), 6) << zoom;
        EXPECT_LE(std::abs(view.Middle().y - middle.y), 6) << zoom;
        EXPECT_EQ(view.Cursor(), view.Middle());
    }
    EXPECT_EQ(view.Visible().width, 240);
    EXPECT_EQ(view.Visible().height, 256);
    view.SetZoom(20);
    EXPECT_EQ(view.Zoom(), 60);
    view.SetZoom(900);
    EXPECT_EQ(view.Zoom(), 200);
}

// The window is three pixels to a canvas unit.
TEST_F(MapViewTest, SettlesWherePixelsAreWhole) {
    // At three pixels to a unit, zoom 75 gives 2.25 pixels to a map unit, which settles at 2 and
    // so at 67; 120 gives 3.6, which settles at 4 and so at 133.
    for (const auto& [zoom, sharp] :
         {std::pair(60, 67), {75, 67}, {90, 100}, {110, 100}, {120, 133}, {160, 167}, {195, 200}}) {
        view.SetZoom(zoom);
        EXPECT_EQ(view.SharpZoom(), sharp) << zoom;
    }
    // Here 67 means exactly two thirds: 240 * 3 / 2 is 360, while 240 * 100 / 67 would give only
    // 358.
    view.SetZoom(67);
    EXPECT_EQ(view.Visible().width, 360);
}

TEST_F(MapViewTest, ComesNearerAboutAPlace) {
    const IntRect map = World().map.ViewRect();
    view.CenterView({map.x + map.width / 2, map.y + map.height / 2});
    const IntPoint place{200, 60};
    const IntPoint before = view.ToMap(place);
    // Steps go from one sharp zoom to the next and build on each other: 100 to 133, 167, then 200,
    // where the surplus of nine steps is dropped, and three back to 100.
    for (const auto& [steps, zoom] : {std::pair(1, 133), {1, 167}, {9, 200}, {-3, 100}}) {
        view.ZoomAbout(place, steps);
        EXPECT_EQ(view.Zoom(), zoom);
        EXPECT_LE(std::abs(view.ToMap(place).x - before.x), 1) << zoom;
        EXPECT_LE(std::abs(view.ToMap(place).y - before.y), 1) << zoom;
    }
    // Stepping out ends at 67, the lowest sharp zoom, although SetZoom goes down to 60.
    view.ZoomAbout(place, -9);
    EXPECT_EQ(view.Zoom(), 67);
}

TEST_F(MapViewTest, ANewZoomLeavesWhatIsToBeBuiltWhereItIs) {
    view.SetBuilding(true);
    const IntPoint place = view.ToMap({90, 110});
    view.SetCursor(place);
    view.SetZoom(120);
    EXPECT_EQ(view.Cursor(), place);
    view.ZoomAbout({200, 60}, -1);
    EXPECT_EQ(view.Cursor(), place);
}

TEST_F(MapViewTest, WhoeverHasBuiltGoesOnWhereHeLooks) {
    const IntRect map = World().map.ViewRect();
    view.SetBuilding(true);
    view.CenterView({map.x + map.width / 2, map.y + map.height / 2});
    const IntPoint lane = view.Cursor();
    view.ScrollTo({map.x, map.y});
    view.SetCursor(lane);
    // Without this the last check would prove little: the cursor has to be out of sight before
    // building ends.
    ASSERT_FALSE(view.IsSeen(lane));
    view.SetBuilding(false);
    EXPECT_EQ(view.Cursor(), view.Middle());
}

// A window that is dragged passes many sizes, and none of them counts for the next.
TEST_F(MapViewTest, FollowsTheWindow) {
    view.Update({});
    const IntPoint middle = view.Middle();
    const auto resize = [this](int width, int height) {
        engine::Screen::SetResolution(width, height);
        Frames(1);
        view.FollowWindow();
    };
    // The middle is compared with the one before the first resize, so 19 sizes together may shift
    // it by one unit at most.
    for (int side = 720; side <= 1440; side += 40) {
        resize(side, side);
        EXPECT_EQ(view.Zoom(), view.SharpZoom());
        EXPECT_LE(std::abs(view.Middle().x - middle.x), 1) << side;
    }
    EXPECT_EQ(view.Zoom(), 100);
}

TEST_F(MapViewTest, ALargerWindowShowsNoLess) {
    const auto seen = [this] {
        // Zooms out as far as the view allows, so that areas are compared at the widest view of
        // each window.
        view.ZoomAbout({120, 120}, -9);
        return view.Visible().width * view.Visible().height;
    };
    const IntRect map = World().map.ViewRect();
    const int usual = seen();
    for (const auto& [width, height] : {std::pair(1280, 840), {1900, 1000}, {3840, 2160}}) {
        engine::Screen::SetResolution(width, height);
        Frames(1);
        view.FollowWindow();
        EXPECT_GT(seen(), usual) << width;
        EXPECT_LE(view.Visible().width, map.width) << width;
        EXPECT_LE(view.Visible().height, map.height) << width;
    }
}

TEST_F(MapViewTest, StaysOnTheMap) {
    const IntRect map = World().map.ViewRect();
    view.ScrollTo({-100000, -100000});
    EXPECT_EQ(view.Visible().x, map.x);
    EXPECT_EQ(view.Visible().y, map.y);
    view.ScrollTo({100000, 100000});
    EXPECT_EQ(view.Visible().Right(), map.Right());
    EXPECT_EQ(view.Visible().Bottom(), map.Bottom());
}

TEST_F(MapViewTest, FindsTheCellUnderAFinger) {
    for (const int zoom : {60, 67, 100, 150, 200}) {
        view.SetZoom(zoom);
        const CellPos cell = view.CursorCell();
        // Goes from cell to canvas and back. A canvas unit at zoom 60 covers about 1.7 map units,
        // hence the tolerance of 2.
        const IntPoint finger = view.ToCanvas(CellCenter(cell));
        const IntPoint back = view.ToMap(finger);
        EXPECT_EQ(World().map.cells.SeenAt(back), cell) << zoom;
        EXPECT_LE(std::abs(back.x - CellCenter(cell).x), 2) << zoom;
    }
}

}  // namespace
}  // namespace heron
