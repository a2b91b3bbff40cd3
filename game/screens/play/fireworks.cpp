#include "game/screens/play/fireworks.h"

#include <algorithm>
#include <cstdlib>

#include "assets/art_ids.h"
#include "game/data/campaign_record.h"

namespace heron {

namespace {

// The frames of the picture: a rocket climbs, then it bursts in one of the colours.
constexpr int Climb = 6, Burst = 16, Colours = 3;
constexpr int TicksPerFrame = 2;

}  // namespace

void Fireworks::Update(const IntRect& view) {
    constexpr int ShortestPause = 8, LongestPause = 32;
    for (Rocket& rocket : rockets) {
        rocket.age++;
    }
    std::erase_if(rockets, [](const Rocket& rocket) {
        return rocket.age == (Climb + Burst) * TicksPerFrame;
    });
    if (pause > 0) {
        pause--;
    } else if (AreOn()) {
        rockets.push_back({PlaceIn(view), chance.NextInt(Colours)});
        pause = ShortestPause + chance.NextInt(LongestPause - ShortestPause);
    }
}

bool Fireworks::AreOn() const {
    return world.calendar.IsDarkNow() &&
           std::ranges::any_of(world.records.campaigns, [](const CampaignRecord& campaign) {
               return campaign.state == CampaignRecord::Running &&
                      campaign.HasFlag(CampaignRecord::Fireworks);
           });
}

// The far walls meet at the top and go down to both sides.
IntPoint Fireworks::PlaceIn(const IntRect& view) {
    constexpr int Height = 50, Spread = 50;
    constexpr int Edge = 24;  // of the picture: so much of the sparks is seen at least
    const MapGrid::Span& shop = world.map.CellSpan();
    const IntPoint corner = CellCenter({shop.minColumn, shop.minRow});
    const int x = view.x + Edge + chance.NextInt(view.width - 2 * Edge);
    const int wall = corner.y + std::abs(x - corner.x) / 2;
    const int y = wall - Height - chance.NextInt(Spread);
    return {x, std::clamp(y, view.y + Edge, view.y + view.height / 2)};
}

MapLayer Fireworks::Pictures() const {
    MapLayer pictures;
    for (const Rocket& rocket : rockets) {
        const int frame = rocket.age / TicksPerFrame;
        pictures.push_back({.kind = MapCommand::InterfacePicture,
                            .picture = static_cast<int32_t>(InterfaceArt::Firework),
                            .frame = frame < Climb ? frame : frame + rocket.colour * Burst,
                            .x = rocket.place.x,
                            .y = rocket.place.y});
    }
    return pictures;
}

}  // namespace heron
