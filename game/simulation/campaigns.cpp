/*
 * Starts campaigns, lets them run and rest, and warns of those that would be wasted now. The state
 * of a campaign lies in its record: StartCampaign takes it from Offered to Running, Run to Ended,
 * and Rest from Resting to Locked, with news that carries the next offer. Advance drives this with
 * the game time of the step. What has ended is gathered in a list until the caller fetches it with
 * TakeEnded. Employees are lent out through the shared staff object.
 */
#include "game/simulation/campaigns.h"

#include <algorithm>

#include "game/characters/people.h"
#include "game/characters/rating.h"
#include "game/data/notices.h"
#include "game/data/record_keeper.h"
#include "game/data/script_forms.h"
#include "game/data/shop_text.h"

namespace heron {

namespace {

Script GiftsIn(Script commands) {
    // Works on a copy, so the script in the record keeps its other commands.
    std::erase_if(commands, [](const auto& command) { return !Command::IsGift(command[0]); });
    return commands;
}

bool BringsOnlyPoints(const CampaignRecord& campaign) {
    const Script gifts = GiftsIn(campaign.endCommands);
    // The test for an empty list is needed because all_of is true for one, and a campaign that
    // gives nothing would count as giving points.
    return GiftsIn(campaign.runCommands).empty() && !gifts.empty() &&
           std::ranges::all_of(gifts,
                               [](const auto& gift) { return gift[0] == Command::GivePoints; });
}

}  // namespace

bool Campaigns::IsGroupFree(int32_t group) const {
    return std::ranges::none_of(shop.records.campaigns, [group](const CampaignRecord& other) {
        return other.menuGroup == group &&
               (other.state == CampaignRecord::Running || other.state == CampaignRecord::Ended);
    });
}

bool Campaigns::NeedsHelper(const CampaignRecord& campaign) {
    // The result code 1 marks a course; Run and IsTooLate treat -1 as one that ends with somebody
    // at the door.
    return campaign.result == 1;
}

int32_t Campaigns::PriceOf(const CampaignRecord& campaign, CharacterId helper) const {
    if (!NeedsHelper(campaign)) {
        return campaign.price;
    }
    // Without a helper there is no record to look up. The -1 makes StartCampaign refuse.
    return helper < 0 ? -1 : shop.keeper.NextLevelNeed(shop.records.characters[helper]);
}

std::optional<GameEvent::Id> Campaigns::WarningAbout(const CampaignRecord& campaign) const {
    // The checks run in a fixed order and the first that applies is returned, so a campaign with
    // several drawbacks gets one warning.
    const bool bringsApplicants = std::ranges::any_of(
        campaign.endCommands, [](const auto& gift) { return gift[0] == Command::ShowApplicants; });
    if (bringsApplicants && employees.IsFull()) {
        return GameEvent::NoRoomForApplicants;
    }
    if (IsTooLate(campaign)) {
        return GameEvent::EndsTooLate;
    }
    if (BringsOnlyPoints(campaign) && shop.accounts.Points() == Accounts::MostPoints) {
        return GameEvent::PointsLost;
    }
    if (BringsOnlyCrowd(campaign) && AreSeatsFull()) {
        return GameEvent::SeatsAreFull;
    }
    if (BringsOnlyCrowd(campaign) && IsSeasonEnding()) {
        return GameEvent::CrowdLeaves;
    }
    return std::nullopt;
}

bool Campaigns::WarnAbout(const CampaignRecord& campaign) const {
    const std::optional<GameEvent::Id> warning = WarningAbout(campaign);
    if (warning) {
        shop.events.PostEvent(*warning);
    }
    return warning.has_value();
}

// What it brings at its end comes after the final score. Who would come back by night waits for the
// day, and others take a good hour until they are there. A crowd comes at once, but wants some
// time.
bool Campaigns::IsTooLate(const CampaignRecord& campaign) const {
    constexpr int32_t Hour = GameCalendar::TicksPerWeek / 6;
    if (BringsOnlyCrowd(campaign)) {
        // Six of these hours are a whole week of ticks. The length of the campaign does not matter
        // here, since the crowd comes while it runs.
        return shop.calendar.EndsWithin(6 * Hour);
    }
    // Four hours where somebody comes to the door, else 70 minutes. The wait is added to the
    // length, so a campaign is too late even if it ends in time but its gift would not arrive. One
    // without gifts at its end is not too late.
    const int32_t wait = campaign.result == -1 ? 4 * Hour : Hour * 7 / 6;
    return !GiftsIn(campaign.endCommands).empty() &&
           shop.calendar.EndsWithin(campaign.length + wait);
}

// Fireworks are also seen.
bool Campaigns::BringsOnlyCrowd(const CampaignRecord& campaign) {
    const Script gifts = GiftsIn(campaign.runCommands);
    return !campaign.HasFlag(CampaignRecord::Fireworks) && !gifts.empty() &&
           GiftsIn(campaign.endCommands).empty() &&
           std::ranges::all_of(gifts,
                               [](const auto& gift) { return gift[0] == Command::AddCrowd; });
}

// Less than half a day is left of it, and a crowd goes with it.
bool Campaigns::IsSeasonEnding() const {
    constexpr int32_t LastNoon = 60;
    const int32_t phase = shop.words[StateWord::Phase];
    // Hour 60 is noon after two full days, 2 * 24 + 12. Closing time is asked separately, because
    // the season hour can already have started again from a low value while the shop is still
    // open.
    const bool isLate = shop.calendar.GetSeasonHour() >= LastNoon || shop.calendar.IsClosingTime();
    return phase == Closing || (phase == Open && isLate);
}

// Those who come anyway fill them.
bool Campaigns::AreSeatsFull() const {
    // The larger of the two numbers counts: with 30 usual guests, 12 customers ready and 28 seats,
    // the seats are full.
    return std::max(shop.rating.UsualGuests(), shop.people.CountReadyCustomers()) >=
           shop.people.CountSeats();
}

bool Campaigns::StartCampaign(CampaignId id, CharacterId helper) {
    CampaignRecord& campaign = shop.records.campaigns[id];
    const int32_t price = PriceOf(campaign, helper);
    // A course is paid in points, whatever its record says about money.
    const bool costsMoney = campaign.CostsMoney() && !NeedsHelper(campaign);
    const bool canPay =
        costsMoney ? shop.accounts.CanAfford(price) : price <= shop.accounts.Points();
    // A price of -1 would pass the comparison with the points, so it is refused on its own. Up to
    // here nothing has been changed.
    if (campaign.state != CampaignRecord::Offered || !IsGroupFree(campaign.menuGroup) ||
        price < 0 || !canPay) {
        return false;
    }
    if (NeedsHelper(campaign)) {
        // The last check that can fail; lending and paying come after it, so a refusal costs
        // nothing.
        if (!employees.CanSpare(helper)) {
            return false;
        }
        employees.Lend(helper);
        // Kept in the record because Run needs the name of this employee when the course is over.
        campaign.lentCharacter = helper;
    }
    if (costsMoney) {
        shop.accounts.Buy(price, campaign.partner >= 0 ? Account::Other : Account::Staff);
    } else {
        shop.accounts.AddPoints(-price);
    }
    campaign.state = CampaignRecord::Running;
    // The record serves for each new run, so the progress of the last one has to be wiped.
    campaign.ticksRun = 0;
    campaign.runTicks = campaign.length;
    campaign.runs++;
    shop.events.SetSubject(CharacterRecord::Assistant);
    shop.events.PostScript(ScriptCode(ScriptKind::CampaignRun, id), campaign.name);
    return true;
}

void Campaigns::Advance(const TimeStep& step) {
    // Without the feature time stands still for campaigns: they neither run on nor rest.
    if (!shop.events.HasFeature(CampaignsFeature)) {
        return;
    }
    for (CampaignRecord& campaign : shop.records.campaigns) {
        if (campaign.state == CampaignRecord::Running) {
            Run(campaign, step.ticks);
        } else if (campaign.state == CampaignRecord::Resting) {
            Rest(campaign, step.ticks);
        } else if (campaign.state == CampaignRecord::Offered && shop.keeper.HasGiftsOf(campaign)) {
            // An offer is withdrawn when the keeper reports that its gifts are there already, and
            // it loses its mark as new.
            campaign.state = CampaignRecord::Locked;
            campaign.isNew = false;
        }
    }
}

void Campaigns::Run(CampaignRecord& campaign, int32_t ticks) {
    // Held at the full length, so a campaign that must wait stays complete and is tested again in
    // each step. With 960 of 1000 ticks run, a step of 120 leads to 1000.
    campaign.ticksRun = std::min(campaign.ticksRun + ticks, campaign.runTicks);
    // Some end with somebody at the door. He comes by day, and not while there is other news.
    const bool mustWait = campaign.result == -1 &&
                          (shop.calendar.IsDarkNow() || !shop.notices.FloatingTexts().empty());
    if (campaign.ticksRun < campaign.runTicks || mustWait) {
        return;
    }
    // From now on Advance passes it by, so it is reported once.
    campaign.state = CampaignRecord::Ended;
    shop.events.SetSubject(CharacterRecord::Assistant);
    shop.notices.ShowFloatingText(Notices::Campaign,
                                  PackText("Campaign over: {0}", {campaign.name}));
    // For a course the text is the name of the employee who was away, for others the name of the
    // campaign.
    const bool isCourse = NeedsHelper(campaign);
    ended.push_back({campaign.id, isCourse ? shop.records.characters[campaign.lentCharacter].name
                                           : campaign.name});
}

void Campaigns::Rest(CampaignRecord& campaign, int32_t ticks) {
    // One that does not come back stays in Resting, and its time is not counted.
    if (!campaign.ComesBack()) {
        return;
    }
    campaign.ticksRested += ticks;
    if (campaign.ticksRested >= campaign.restWeeks * GameCalendar::TicksPerWeek) {
        // Locked stops the counting, so the news goes out once. The offer itself is made by the
        // command in the news.
        campaign.state = CampaignRecord::Locked;
        shop.notices.PostNews({Command::OfferCampaign, campaign.id}, Notices::Campaign, {});
    }
}

}  // namespace heron
