/*
 * Turns a campaign's row into a record, sets its progress for a new game and passes that progress
 * through a save's fields. ParseRow has to come before Reset, which takes the run length and the
 * price from the parsed columns. Once the row has passed its checks, the three messages are put
 * into the scripts of their stages.
 */
#include "game/data/campaign_record.h"

#include "game/data/character_record.h"
#include "game/data/game_calendar.h"
#include "game/data/script_forms.h"

namespace heron {

void CampaignRecord::ParseRow(RowReader& row) {
    IntList prices;
    int32_t weeks = 0;
    row.Text("Name", name);
    row.Number("Picture", picture, {0, 3});
    row.Number("MenuGroup", menuGroup, {0, 3});
    row.Id("Partner", partner);
    row.Text("Description", description);
    row.Numbers("PriceDefs", prices, {0});
    row.Number("PriceRule", priceRule, {-1, 4});
    row.Number("Length", weeks, {1, 999});
    row.Number("Result", result, {-1, 1});
    row.Number("CheckTime", checkTime, {0, 5});
    row.Number("RestWeeks", restWeeks, {-1, 999});
    row.Number("RunLimit", runLimit, {-1});
    row.Conditions("UnlockConditions", unlockConditions);
    row.Commands("StartCommands", offerCommands);
    row.Commands("RunCommands", runCommands);
    row.Commands("EndCommands", endCommands);
    offerMessage.ParseColumns(row, "StartSpeaker", "StartLines");
    runMessage.ParseColumns(row, "RunSpeaker", "RunLines");
    endMessage.ParseColumns(row, "EndSpeaker", "EndLines");
    row.Number("Flags", flags);

    // {0, 500} costs 500 money and {30, 0} costs 30 points; {0, 0} passes too and makes the
    // campaign free.
    row.Expect(prices.size() == 2 && (prices[0] == 0 || prices[1] == 0), "PriceDefs",
               "needs points and money, one of them 0");
    row.Expect(runLimit != 0, "RunLimit", "lets it never run");
    if (!row.IsGood()) {
        return;
    }
    // Only a row that passed the checks is sure to have two prices, so nothing reads them earlier.
    startPoints = prices[0];
    startMoney = prices[1];
    length = weeks * GameCalendar::TicksPerWeek;
    // A speaker of -1 becomes the assistant, and has to before PutInto takes the message.
    for (RecordMessage* message : {&offerMessage, &runMessage, &endMessage}) {
        if (message->speaker == -1) {
            message->speaker = CharacterRecord::Assistant;
        }
    }
    offerMessage.PutInto(offerCommands);
    runMessage.PutInto(runCommands);
    endMessage.PutInto(endCommands);
    // Stands behind the row's own end commands and the end message; `id` must be set before the
    // row is parsed.
    endCommands.push_back({Command::RestCampaign, id});
}

void CampaignRecord::Reset() {
    state = Locked;
    isNew = false;
    runTicks = length;
    ticksRun = 0;
    lentCharacter = 0;
    runs = 0;
    ticksRested = 0;
    price = CostsMoney() ? startMoney : startPoints;
}

void CampaignRecord::Fields(FieldStream& fields) {
    fields.Count(price);
    fields.UInt8(state, {Locked, Ended});
    fields.Bool(isNew);
    fields.Count(runTicks, ticksRun, lentCharacter, runs, ticksRested);
}

}  // namespace heron
