#include "game/screens/play/fireworks.h"

#include <gtest/gtest.h>

#include "game/data/campaign_record.h"
#include "tests/game/simulation/test_world.h"

namespace heron {
namespace {

constexpr IntRect View{0, 0, 240, 300};

// Whether something bursts within a minute, while the clock of the shop stands still.
bool IsSeen(const World& world) {
    Fireworks fireworks(world);
    bool isSeen = false;
    for (int frame = 0; frame < 1200; frame++) {
        fireworks.Update(View);
        for (const MapCommand& rocket : fireworks.Pictures()) {
            EXPECT_TRUE(rocket.x > View.x && rocket.x < View.Right()) << rocket.x;
            EXPECT_TRUE(rocket.y > View.y && rocket.y < View.Bottom()) << rocket.y;
            isSeen = true;
        }
    }
    return isSeen;
}

CampaignRecord& CampaignWithFireworks(World& world) {
    return *std::ranges::find_if(world.records.campaigns, [](const CampaignRecord& record) {
        return record.HasFlag(CampaignRecord::Fireworks);
    });
}

void SetHour(World& world, int32_t hour) {
    world.words[StateWord::Week] = hour / 6;
    world.words[StateWord::Ticks] = hour % 6 * 3600 * 4;
}

TEST(Fireworks, AreSeenByNightWhileTheirCampaignRuns) {
    TestWorld world;
    CampaignRecord& campaign = CampaignWithFireworks(world);
    EXPECT_GE(campaign.length, 4 * GameCalendar::TicksPerWeek) << "a whole night, begun at noon";
    for (const CampaignRecord::State state : {CampaignRecord::Offered, CampaignRecord::Running}) {
        campaign.state = state;
        for (const int32_t hour : {13, 23}) {
            SetHour(world, hour);
            EXPECT_EQ(IsSeen(world), state == CampaignRecord::Running && hour == 23)
                << state << " " << hour;
        }
    }
}

TEST(Fireworks, NeverBurstOverTheLitFloor) {
    TestWorld world;
    CampaignWithFireworks(world).state = CampaignRecord::Running;
    SetHour(world, 23);
    const MapGrid::Span& shop = world.map.CellSpan();
    const CellPos middle{(shop.minColumn + shop.maxColumn) / 2, (shop.minRow + shop.maxRow) / 2};
    for (const CellPos cell :
         {CellPos{shop.minColumn, shop.minRow}, middle, CellPos{shop.maxColumn, shop.maxRow}}) {
        for (const int size : {120, 240, 600}) {
            const IntPoint centre = CellCenter(cell);
            const IntRect view{centre.x - size / 2, centre.y - size / 2, size, size};
            Fireworks fireworks(world);
            for (int frame = 0; frame < 1200; frame++) {
                fireworks.Update(view);
                for (const MapCommand& rocket : fireworks.Pictures()) {
                    const bool isOverFloor = shop.Holds(PixelToCell(IntPoint{rocket.x, rocket.y}));
                    EXPECT_TRUE(!isOverFloor || rocket.y < view.y)
                        << rocket.x - centre.x << " " << rocket.y - centre.y << " " << size;
                }
            }
        }
    }
}

}  // namespace
}  // namespace heron
