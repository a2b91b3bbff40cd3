#pragma once

#include <cstdint>
#include <optional>

#include "game/data/table_report.h"

namespace heron {

// What a script does; its arguments stand behind each command. The numbers are those of the tables.
struct Command {
    enum Code : int32_t {
        // 0
        BookMoney,      // amount, account; below 0 it is paid
        PostEvent,      // event
        Talk,           // conversation, words that replace {0} in it
        ShowMessage,    // message; waits until messages are on
        ShowPages,      // message, words as above
        Wait,           // ticks, hour in which they begin
        ShowPictures,   // row of pages
        SetFeatures,    // bits
        ClearFeatures,  // bits
        GiveItem,       // item, number, 1 = an event tells

        // 10
        WelcomePerson,   // character
        GiveIngredient,  // ingredient
        GiveFurniture,   // type, pieces, 2 = nothing is said of further ones
        GiveContainer,   // container
        GiveLand,        // plots
        GiveDish,        // arrangement, 1 = with a notice
        OfferCampaign,   // campaign, 1 = with a notice
        BringBackLent,
        ShowApplicants,  // grade, number
        AddCrowd,        // number

        // 20
        RaiseStaffLimit,    // number
        RaiseLevelCap,      // levels
        BringToMarket,      // item, number
        WidenRestock,       // number
        RaiseUnusedCountA,  // number
        GivePoints,         // points
        AddGuestsDrawn,     // number
        AddPlace,           // container, 0 = main ingredients, 1 = additions
        AddHousePlaces,     // number
        RaiseUnusedCountB,  // number

        // 30
        SayOwnLines,   // those of the script's record; words as above
        OfferHelp,     // 1
        RestCampaign,  // campaign
        RememberEnd,
        TeachPartTimer,  // his new cooking
        BookAll,         // amount, account, amount, account ...
        Teach,           // as Talk, but a second shop needs no lessons
        Count
    };

    static constexpr bool IsTalk(int32_t code) { return code == Talk || code == Teach; }
    // Other commands of a campaign only say what it was like, and let it rest.
    static constexpr bool IsGift(int32_t code) {
        return code != SayOwnLines && code != RestCampaign;
    }
};

// What a condition asks for. Most compare a value with the bounds that follow: the lowest, the
// highest. Others stand behind an argument of their own.
struct Condition {
    enum Kind : int32_t {
        // 0
        Never,
        Money,
        HasFeature,  // bits, any of them
        Year,        // these begin with 1
        Month,
        Week,
        Hour,
        Minute,
        PersonIsHere,  // character
        Visits,        // character

        // 10
        Plots,      // in hand
        Furniture,  // type; without bounds: it can be built
        ShopLevel,
        Season,
        CampaignRests,  // campaign
        ShopRating,
        AllVisits,
        CampaignRuns,  // campaign
        StaffLevel,    // highest
        ContestIsWon,  // contest

        // 20
        BestQuality,  // of a thing
        DishCount,
        AllCampaignRuns,
        Count
    };
};

// What may follow the code of a command or the kind of a condition.
struct ScriptForm {
    int fewest = 0;  // arguments
    int most = 0;
    std::optional<TableId> first{};  // table whose row the first argument names
    std::optional<TableId> rest{};   // and the others

    // The rest of the script waits until the window of its command has closed. One that only tells
    // or asks comes again after a load; another has given already.
    enum Window { None, Gives, Tells };
    Window window = None;
};

// Null for codes that the game does not know. The bounds of a condition count as arguments.
const ScriptForm* FormOfCommand(int32_t code);
const ScriptForm* FormOfCondition(int32_t kind);

}  // namespace heron
