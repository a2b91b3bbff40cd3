/*
 * Holds the text and look of each balloon that people show over their heads, in one constant
 * table. StyleOf is the only way to it from outside and finds an entry by the number of the enum
 * value.
 */
#include "game/data/balloon.h"

#include "framework/core/values/keyed_table.h"

namespace heron {

namespace {

// The values of a style go by position, and those left out at the end keep their defaults. That is
// why IGiveUp spells out a 0: its third value could not be given without the second. PlatesEaten
// has a gap, {0}, which needs a number before the text is shown.
constexpr auto Styles = KeyedTable<Balloon, BalloonStyle, BalloonCount>({
    {Balloon::Nice, {"Nice", 2}},
    {Balloon::Great, {"Great", 3}},
    {Balloon::ThatsAll, {"That's all"}},
    {Balloon::Done, {"Done!", 1}},
    {Balloon::NoLane, {"No lane!", 1, true}},
    {Balloon::Yum, {"Yum!"}},
    {Balloon::Hmm, {"Hmm"}},
    {Balloon::NoSeat, {"No seat?", 1, true}},
    {Balloon::IGiveUp, {"I give up", 0, true}},
    {Balloon::GoodNight, {"Good night"}},
    {Balloon::Fun, {"Fun!"}},
    {Balloon::Pretty, {"Pretty!"}},
    {Balloon::NoCook, {"No cook!", 1, true}},
    {Balloon::Phew, {"Phew"}},
    {Balloon::Refreshed, {"Refreshed!"}},
    {Balloon::Cosy, {"Cosy!"}},
    {Balloon::Tasty, {"Tasty!"}},
    {Balloon::Delicious, {"Delicious!"}},
    {Balloon::Cute, {"Cute!"}},
    {Balloon::IDidIt, {"I did it!"}},
    {Balloon::OnePlease, {"One, please!"}},
    {Balloon::NeverMind, {"Never mind"}},
    {Balloon::Warm, {"Warm!"}},
    {Balloon::Cool, {"Cool!"}},
    {Balloon::NothingILike, {"Nothing I like"}},
    {Balloon::Sweet, {"Sweet!"}},
    {Balloon::Clever, {"Clever!"}},
    {Balloon::Lucky, {"Lucky!"}},
    {Balloon::Tidy, {"Tidy!"}},
    {Balloon::Quick, {"Quick!"}},
    {Balloon::OffToHelp, {"Off to help"}},
    {Balloon::Farewell, {"Farewell"}},
    {Balloon::OhNo, {"Oh no"}},
    {Balloon::Hungry, {"Hungry!", 1}},
    {Balloon::New, {"New!", 1}},
    {Balloon::Better, {"Better!", 1}},
    {Balloon::Lovely, {"Lovely!", 1}},
    {Balloon::Thanks, {"Thanks", 1}},
    {Balloon::PlatesEaten, {"{0} pc"}},
    {Balloon::NoWayIn, {"No way in!", 4, true}},
    {Balloon::WellDone, {"Well done"}},
    {Balloon::LetsGo, {"Let's go!"}},
    {Balloon::Big, {"Big!"}},
    {Balloon::Loud, {"Loud!"}},
    {Balloon::Soft, {"Soft!"}},
    {Balloon::Fresh, {"Fresh!"}},
    {Balloon::Shiny, {"Shiny!"}},
    {Balloon::Funny, {"Funny!"}},
    {Balloon::Calm, {"Calm!"}},
    {Balloon::Old, {"Old!"}},
    {Balloon::Wow, {"Wow!"}},
    {Balloon::Ahh, {"Ahh"}},
    {Balloon::Welcome, {"Welcome!"}},
    {Balloon::SoFull, {"So full!"}},
    {Balloon::TimeToGo, {"Time to go"}},
    {Balloon::TooDear, {"Too dear"}},
    {Balloon::Hello, {"Hello!"}},
    {Balloon::LastOrders, {"Last orders!"}},
    {Balloon::TooLate, {"Too late!"}},
});

}  // namespace

// The reference points into the constant table, so it stays valid for the whole run and may be
// kept. A number outside the table throws instead of reading past its end.
const BalloonStyle& StyleOf(Balloon balloon) {
    return Styles.at(static_cast<size_t>(balloon));
}

}  // namespace heron
