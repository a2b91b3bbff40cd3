#pragma once

#include <array>

#include "framework/data/codec/field_stream.h"
#include "game/data/data_record_base.h"
#include "game/data/record_message.h"
#include "game/data/row_reader.h"

namespace heron {

// Advertising, trips and other things that the player starts and that take weeks.
struct CampaignRecord : DataRecordBase {
    CampaignId id;

    // Flags.
    static constexpr int32_t Early = 0x2;      // offered before there are campaigns
    static constexpr int32_t Fireworks = 0x4;  // are seen over the shop by night while it runs

    enum State : int32_t { Locked, Offered, Running, Resting, Ended = 5 };

    // In the menu. Only one of each runs at a time.
    static constexpr std::array Groups{"Leaflets", "Invitations", "Our people", "Trips"};

    int32_t picture = 0;
    int32_t menuGroup = 0;  // of Groups
    CharacterId partner = -1;
    std::string description;
    int32_t startPoints = 0;  // price; one of them is 0
    int32_t startMoney = 0;
    int32_t priceRule = -1;
    int32_t length = 0;  // ticks
    int32_t result = 0;  // 1 = an employee is lent, -1 = ends only by day
    int32_t checkTime = 0;
    int32_t restWeeks = 0;  // -1 = never offered again
    int32_t runLimit = -1;  // -1 = none
    Script unlockConditions;
    Script offerCommands;
    Script runCommands;
    Script endCommands;
    RecordMessage offerMessage;
    RecordMessage runMessage;
    RecordMessage endMessage;

    int32_t price = 0;
    State state = Locked;
    bool isNew = false;
    int32_t runTicks = 0;  // ticks that a run takes
    int32_t ticksRun = 0;
    CharacterId lentCharacter = 0;
    int32_t runs = 0;
    int32_t ticksRested = 0;

    void ParseRow(RowReader& row);
    void Reset();
    void Fields(FieldStream& fields);

    bool CostsMoney() const { return startMoney != 0; }
    bool CanRunAgain() const { return runLimit == -1 || runs < runLimit; }
    bool ComesBack() const { return restWeeks != -1 && CanRunAgain(); }  // after a rest
};

}  // namespace heron
