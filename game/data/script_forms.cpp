/*
 * Tells for each command and condition how many arguments it takes, which tables they name rows
 * of, and whether a window holds up the script. The two lookups take a plain number from a script
 * and give its form, or null for a number outside the table. The tables are constant, so a form
 * once found stays valid as long as the program runs.
 */
#include "game/data/script_forms.h"

#include "framework/core/values/keyed_table.h"

namespace heron {

namespace {

using enum TableId;
using enum ScriptForm::Window;

// A row has the fewest and the most arguments, the table of the first, the table of the others,
// and the window. GiveItem takes 1 to 3: the first is a row of Items, the others are plain
// numbers, and the item is already given when its window opens. BookAll takes 2 to 8, that is up
// to four pairs of amount and account.
constexpr auto CommandForms = KeyedTable<Command::Code, ScriptForm, Command::Count>({
    {Command::BookMoney, {1, 2}},
    {Command::PostEvent, {1, 1, Events}},
    {Command::Talk, {1, 9, Conversations, Words, Tells}},
    {Command::ShowMessage, {1, 1, Messages, {}, Tells}},
    {Command::ShowPages, {1, 9, Messages, Words, Tells}},
    {Command::Wait, {1, 2}},
    {Command::ShowPictures, {1, 1, Pages, {}, Tells}},
    {Command::SetFeatures, {1, 1}},
    {Command::ClearFeatures, {1, 1}},
    {Command::GiveItem, {1, 3, Items, {}, Gives}},
    {Command::WelcomePerson, {1, 1, Characters, {}, Gives}},
    {Command::GiveIngredient, {1, 1, Growth}},
    {Command::GiveFurniture, {1, 3, Furniture, {}, Gives}},
    {Command::GiveContainer, {1, 1, Containers}},
    {Command::GiveLand, {1, 1}},
    {Command::GiveDish, {1, 2, Arrangements}},
    {Command::OfferCampaign, {1, 2, Campaigns}},
    {Command::BringBackLent, {0, 0}},
    {Command::ShowApplicants, {2, 2, {}, {}, Tells}},
    {Command::AddCrowd, {1, 1}},
    {Command::RaiseStaffLimit, {1, 1}},
    {Command::RaiseLevelCap, {1, 1}},
    {Command::BringToMarket, {1, 2, Items}},
    {Command::WidenRestock, {1, 1}},
    {Command::RaiseUnusedCountA, {1, 1}},
    {Command::GivePoints, {1, 1}},
    {Command::AddGuestsDrawn, {1, 1}},
    {Command::AddPlace, {2, 2, Containers}},
    {Command::AddHousePlaces, {1, 1}},
    {Command::RaiseUnusedCountB, {1, 1}},
    {Command::SayOwnLines, {0, 9, Words, Words, Tells}},
    {Command::OfferHelp, {1, 1}},
    {Command::RestCampaign, {1, 1, Campaigns}},
    {Command::RememberEnd, {0, 0}},
    {Command::TeachPartTimer, {1, 1}},
    {Command::BookAll, {2, 8}},
    {Command::Teach, {1, 9, Conversations, Words, Tells}},
});

// Money with {1, 2} has a lowest value and perhaps a highest. Visits needs its character and at
// least one bound, hence {2, 3}, while Furniture can do with its type alone, hence {1, 3}.
constexpr auto ConditionForms = KeyedTable<Condition::Kind, ScriptForm, Condition::Count>({
    {Condition::Never, {0, 0}},
    {Condition::Money, {1, 2}},
    {Condition::HasFeature, {1, 1}},
    {Condition::Year, {1, 2}},
    {Condition::Month, {1, 2}},
    {Condition::Week, {1, 2}},
    {Condition::Hour, {1, 2}},
    {Condition::Minute, {1, 2}},
    {Condition::PersonIsHere, {1, 1, Characters}},
    {Condition::Visits, {2, 3, Characters}},
    {Condition::Plots, {1, 2}},
    {Condition::Furniture, {1, 3, Furniture}},
    {Condition::ShopLevel, {1, 2}},
    {Condition::Season, {1, 2}},
    {Condition::CampaignRests, {1, 1, Campaigns}},
    {Condition::ShopRating, {1, 2}},
    {Condition::AllVisits, {1, 2}},
    {Condition::CampaignRuns, {2, 3, Campaigns}},
    {Condition::StaffLevel, {1, 2}},
    {Condition::ContestIsWon, {1, 1, Contests}},
    {Condition::BestQuality, {1, 2}},
    {Condition::DishCount, {1, 2}},
    {Condition::AllCampaignRuns, {1, 2}},
});

template <size_t Count>
const ScriptForm* Find(const std::array<ScriptForm, Count>& forms, int32_t code) {
    // The test against 0 has to come before the cast to size_t, which would make a huge index of
    // -1. Count itself is already outside.
    return code >= 0 && code < static_cast<int32_t>(Count) ? &forms[static_cast<size_t>(code)]
                                                           : nullptr;
}

}  // namespace

const ScriptForm* FormOfCommand(int32_t code) {
    return Find(CommandForms, code);
}
const ScriptForm* FormOfCondition(int32_t kind) {
    return Find(ConditionForms, kind);
}

}  // namespace heron
