#include <gtest/gtest.h>

#include "game/data/furniture_type.h"
#include "game/data/item_record.h"
#include "platform/engine/screen.h"
#include "tests/folders.h"
#include "tests/support/temp_folder.h"
#include "tools/stranger/visit.h"

namespace heron {
namespace {

// Somebody with a mouse, who clicks on what he reads and sees in the window. A place is a share of
// its sides. The shop's state only tells what has come of it.
class DeskTest : public testing::Test {
  protected:
    struct Spot {
        float x, y;
    };

    static FloatPoint PixelOf(Spot spot) {
        return {spot.x * static_cast<float>(engine::Screen::Width()),
                spot.y * static_cast<float>(engine::Screen::Height())};
    }
    void Click(Spot spot) {
        visit.Look();
        const FloatPoint pixel = PixelOf(spot);
        engine::Input::FingerDown(0, pixel.x, pixel.y);
        visit.Frames(2);
        engine::Input::FingerUp(0);
        visit.Frames(4);
    }
    Spot SpotOf(std::string_view text) {
        visit.Look();
        const auto place = visit.Find(text);
        EXPECT_TRUE(place) << text;
        const FloatPoint at = place.value_or(FloatPoint{});
        return {at.x * Visit::Scale() / static_cast<float>(engine::Screen::Width()),
                at.y * Visit::Scale() / static_cast<float>(engine::Screen::Height())};
    }
    void Click(std::string_view text) { Click(SpotOf(text)); }

    void TurnWheel(Spot spot, float notches) {
        const FloatPoint pixel = PixelOf(spot);
        engine::Input::Hover(pixel.x, pixel.y);
        engine::Input::TurnWheel(notches);
        visit.Frames(2);
    }

    // As the window does it when a person drags its corner.
    void Resize(int width, int height) {
        engine::Screen::SetResolution(width, height);
        visit.Frames(1);
        visit.Look();
    }

    // Whoever talks is clicked on until nobody else has anything to say. Who asks for work gets it.
    void HearOut() {
        for (int quiet = 0; quiet < 10; ++quiet) {
            visit.Frames(1);
            if (!visit.TopMenu() || visit.TopMenu()->requestNumber == 0) {
                continue;
            }
            quiet = 0;
            visit.Look();
            const auto offer = std::ranges::find_if(visit.Texts(), [](const std::string& text) {
                return text.starts_with("Hire for");
            });
            if (offer == visit.Texts().end()) {
                Click(Spot{0.5F, 0.5F});
            } else {
                Click(std::string(*offer));
                Click("Yes");
            }
        }
    }
    void OpenShop() {
        uikit::Automation::Add("\tDesk Roll\t\t#1");
        Click("Play");
        Click("New game");
        visit.Frames(10);
        HearOut();
    }

    const TempFolder home;
    Visit visit{BUILD_DIR "/data", home.path.string(), 1};
    World& shop = visit.World();
};

TEST_F(DeskTest, TheFirstHourNeedsOnlyTheMouse) {
    OpenShop();
    const auto receptions = [this] {
        return shop.map.FacilitiesOfKind(FurnitureType::Reception).size();
    };
    Click("Menu");
    Click("Build");
    HearOut();
    Click("Reception");
    Click("Reception");
    visit.Frames(3);

    // He clicks twice where he wants it. Where it cannot stand he reads why, and nothing is in his
    // way.
    int refusals = 0;
    for (const Spot spot : {Spot{0.1F, 0.25F}, {0.5F, 0.45F}, {0.3F, 0.7F}, {0.5F, 0.75F}}) {
        if (receptions() == 2) {
            break;
        }
        Click(spot);
        Click(spot);
        visit.Look();
        EXPECT_FALSE(visit.TopMenu());
        refusals += visit.Sees("Something stands here already.") ||
                            visit.Sees("That is outside the shop.") ||
                            visit.Sees("A wall is in the way.")
                        ? 1
                        : 0;
    }
    EXPECT_EQ(receptions(), 2U);
    EXPECT_GT(refusals, 0);
    Click("Back");  // to the list of things, to the menu and to the shop
    Click("Back");
    Click("Back");

    // The wheel brings nearer what the mouse is on, in a window of any size.
    for (const auto& [width, height] : {std::pair(1280, 720), {600, 1000}, {720, 840}}) {
        Resize(width, height);
        const MapView& map = visit.Floor()->Map();
        const Spot spot{0.6F, 0.4F};
        const IntPoint unit{static_cast<int>(PixelOf(spot).x / Visit::Scale()),
                            static_cast<int>(PixelOf(spot).y / Visit::Scale())};
        const CellPos cell = PixelToCell(map.ToMap(unit));
        const int zoom = map.Zoom();
        TurnWheel(spot, 1);
        EXPECT_GT(map.Zoom(), zoom);
        EXPECT_EQ(PixelToCell(map.ToMap(unit)), cell);
        TurnWheel(spot, -1);
        EXPECT_EQ(map.Zoom(), zoom);
    }

    for (int i = 0; i < 2000 && !shop.events.HasFeature(MarketFeature); ++i) {
        HearOut();
    }
    HearOut();
    Click("Menu");
    Click("Market");
    HearOut();
    const auto goods = shop.market.ForSale();
    const auto last = std::ranges::find_if(
        goods, [this](const auto id) { return shop.records.items[id].stock == 1; });
    ASSERT_LT(last + 1, goods.end());
    const ItemRecord& wanted = shop.records.items[*last];
    const ItemRecord& next = shop.records.items[last[1]];
    const Spot row = SpotOf(wanted.name);
    const int32_t before = next.uses;
    Click(row);
    Click(row);
    EXPECT_EQ(wanted.uses, 1);
    visit.Frames(3);
    Click(row);  // where he sees another one now
    EXPECT_EQ(next.uses, before);
    Click(row);
    EXPECT_EQ(next.uses, before + 1);

    for (const std::string& fault : visit.Faults()) {
        ADD_FAILURE() << fault;
    }
}

TEST_F(DeskTest, AClickOnAValueChoosesIt) {
    OpenShop();
    Click("Menu");
    Click("System");
    Click("Settings");
    Click("Double");
    EXPECT_EQ(shop.words[StateWord::DoubleSpeed], 1);
    Click("Double");
    EXPECT_EQ(shop.words[StateWord::DoubleSpeed], 1);
    Click("Normal");
    EXPECT_EQ(shop.words[StateWord::DoubleSpeed], 0);
}

TEST_F(DeskTest, AClickOnASettingAndEnterGoOnToItsNextValue) {
    OpenShop();
    Click("Menu");
    Click("System");
    Click("Settings");
    Click("Speed");
    EXPECT_EQ(shop.words[StateWord::DoubleSpeed], 1);
    visit.Press(engine::KeyCode::Return);
    EXPECT_EQ(shop.words[StateWord::DoubleSpeed], 0);
}

}  // namespace
}  // namespace heron
