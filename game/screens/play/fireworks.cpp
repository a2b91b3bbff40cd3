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
        const IntPoint place = PlaceIn(view);
        const bool isSeenToClimb = place.y >= view.y;
        rockets.push_back(
            {place, chance.NextInt(Colours), isSeenToClimb ? 0 : Climb * TicksPerFrame});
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

// Where the night is dark: over the far walls, which meet at the top and go down to both sides, or
// else before the near ones. Of those over a floor that fills the picture only the glow is seen.
IntPoint Fireworks::PlaceIn(const IntRect& view) {
    constexpr int Height = 50, Spread = 50;
    constexpr int Edge = 24;        // of the picture: so much of the sparks is seen at least
    constexpr int KeysHeight = 50;  // at the lower edge, where they would hide it
    constexpr int Tries = 20;
    const auto anyColumn = [&] { return view.x + Edge + chance.NextInt(view.width - 2 * Edge); };
    const MapGrid::Span& shop = world.map.CellSpan();
    for (const bool isBehind : {true, false}) {
        const IntPoint corner = CellCenter(isBehind ? CellPos{shop.minColumn, shop.minRow}
                                                    : CellPos{shop.maxColumn, shop.maxRow});
        const int away = isBehind ? -1 : 1;
        const int lowest = isBehind ? view.y + view.height / 2 : view.Bottom() - KeysHeight;
        for (int i = 0; i < Tries; i++) {
            const int x = anyColumn();
            const int nearest = corner.y + away * (Height - std::abs(x - corner.x) / 2);
            const int y =
                std::clamp(nearest + away * chance.NextInt(Spread), view.y + Edge, lowest);
            if (away * (y - nearest) >= 0) {
                return {x, y};
            }
        }
    }
    return {anyColumn(), view.y - Edge / 2};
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
