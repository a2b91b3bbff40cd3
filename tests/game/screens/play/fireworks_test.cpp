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

TEST(Fireworks, AreSeenByNightWhileTheirCampaignRuns) {
    TestWorld world;
    const auto campaign = std::ranges::find_if(
        world.records.campaigns,
        [](const CampaignRecord& record) { return record.HasFlag(CampaignRecord::Fireworks); });
    ASSERT_NE(campaign, world.records.campaigns.end());
    EXPECT_GE(campaign->length, 4 * GameCalendar::TicksPerWeek) << "a whole night, begun at noon";
    for (const CampaignRecord::State state : {CampaignRecord::Offered, CampaignRecord::Running}) {
        campaign->state = state;
        for (const int32_t hour : {13, 23}) {
            world.words[StateWord::Week] = hour / 6;
            world.words[StateWord::Ticks] = hour % 6 * 3600 * 4;
            EXPECT_EQ(IsSeen(world), state == CampaignRecord::Running && hour == 23)
                << state << " " << hour;
        }
    }
}

}  // namespace
}  // namespace heron
