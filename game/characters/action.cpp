#include "game/characters/action.h"

#include <array>

#include "game/characters/action_steps.h"
#include "game/characters/walking.h"

namespace heron {

namespace {

constexpr std::array<ActionKind, Act::Count> Kinds{{{4, steps::Walk},
                                                    {5, steps::WalkRoundCorner},
                                                    {5, steps::WalkPath},
                                                    {1, steps::Unknown},
                                                    {3, steps::Turn},
                                                    {3, steps::SetActivity},
                                                    {1, steps::LeaveMap},
                                                    {3, steps::Wait},
                                                    {4, steps::ShowPicture},
                                                    {3, steps::Say},
                                                    {1, steps::Mark},
                                                    {1, steps::Mark},
                                                    {3, JoinLine},
                                                    {1, steps::Leave},
                                                    {2, steps::SetRecordState},
                                                    {2, steps::PostEvent},
                                                    {2, steps::SetFlags},
                                                    {2, steps::AddFlags},
                                                    {2, steps::RemoveFlags},
                                                    {1, steps::ClearActions},
                                                    {1, steps::StartAnew},
                                                    {2, steps::RunCommand},
                                                    {1, steps::ActAtCounter},
                                                    {5, steps::Stay},
                                                    {2, steps::TakePlace},
                                                    {4, steps::AwaitOrder},
                                                    {4, steps::SetTargetItem},
                                                    {2, steps::EnterPlaceLine},
                                                    {2, steps::AdvancePlaceLine},
                                                    {2, steps::SetTag},
                                                    {8, steps::GoToCell},
                                                    {2, steps::TakePlate},
                                                    {2, steps::Settle},
                                                    {2, steps::EatQuickly},
                                                    {2, steps::EatSlowly},
                                                    {2, steps::EatBowl},
                                                    {3, steps::Cook},
                                                    {3, steps::Serve},
                                                    {2, steps::Store},
                                                    {3, steps::AskForSeat},
                                                    {3, steps::Pay},
                                                    {1, steps::DropTarget},
                                                    {2, steps::SetPace},
                                                    {1, steps::DropNextTarget},
                                                    {2, steps::Rise},
                                                    {2, steps::Sink},
                                                    {2, steps::ClearPlates},
                                                    {2, steps::FinishShift},
                                                    {5, steps::Sparkle},
                                                    {3, steps::EndRest},
                                                    {4, steps::SetTargetFromCell},
                                                    {1, steps::GoToExit}}};

}  // namespace

const ActionKind& KindOf(int32_t code) {
    return Kinds.at(static_cast<size_t>(code));
}

}  // namespace heron
