#include "game/characters/action.h"

#include "framework/core/values/keyed_table.h"
#include "game/characters/action_steps.h"
#include "game/characters/walking.h"

namespace heron {

namespace {

constexpr auto Kinds = KeyedTable<Act::Code, ActionKind, Act::Count>({
    {Act::Walk, {4, steps::Walk}},
    {Act::WalkRoundCorner, {5, steps::WalkRoundCorner}},
    {Act::WalkPath, {5, steps::WalkPath}},
    {Act::Spare3, {1, steps::Unknown}},
    {Act::Turn, {3, steps::Turn}},
    {Act::SetActivity, {3, steps::SetActivity}},
    {Act::LeaveMap, {1, steps::LeaveMap}},
    {Act::Wait, {3, steps::Wait}},
    {Act::ShowPicture, {4, steps::ShowPicture}},
    {Act::Say, {3, steps::Say}},
    {Act::MarkA, {1, steps::Mark}},
    {Act::MarkB, {1, steps::Mark}},
    {Act::JoinLine, {3, JoinLine}},
    {Act::Leave, {1, steps::Leave}},
    {Act::SetRecordState, {2, steps::SetRecordState}},
    {Act::PostEvent, {2, steps::PostEvent}},
    {Act::SetFlags, {2, steps::SetFlags}},
    {Act::AddFlags, {2, steps::AddFlags}},
    {Act::RemoveFlags, {2, steps::RemoveFlags}},
    {Act::ClearActions, {1, steps::ClearActions}},
    {Act::StartAnew, {1, steps::StartAnew}},
    {Act::RunCommand, {2, steps::RunCommand}},
    {Act::ActAtCounter, {1, steps::ActAtCounter}},
    {Act::Stay, {5, steps::Stay}},
    {Act::TakePlace, {2, steps::TakePlace}},
    {Act::AwaitOrder, {4, steps::AwaitOrder}},
    {Act::SetTargetItem, {4, steps::SetTargetItem}},
    {Act::EnterPlaceLine, {2, steps::EnterPlaceLine}},
    {Act::AdvancePlaceLine, {2, steps::AdvancePlaceLine}},
    {Act::SetTag, {2, steps::SetTag}},
    {Act::GoToCell, {8, steps::GoToCell}},
    {Act::TakePlate, {2, steps::TakePlate}},
    {Act::Settle, {2, steps::Settle}},
    {Act::EatQuickly, {2, steps::EatQuickly}},
    {Act::EatSlowly, {2, steps::EatSlowly}},
    {Act::EatBowl, {2, steps::EatBowl}},
    {Act::Cook, {3, steps::Cook}},
    {Act::Serve, {3, steps::Serve}},
    {Act::Store, {2, steps::Store}},
    {Act::AskForSeat, {3, steps::AskForSeat}},
    {Act::Pay, {3, steps::Pay}},
    {Act::DropTarget, {1, steps::DropTarget}},
    {Act::SetPace, {2, steps::SetPace}},
    {Act::DropNextTarget, {1, steps::DropNextTarget}},
    {Act::Rise, {2, steps::Rise}},
    {Act::Sink, {2, steps::Sink}},
    {Act::ClearPlates, {2, steps::ClearPlates}},
    {Act::FinishShift, {2, steps::FinishShift}},
    {Act::Sparkle, {5, steps::Sparkle}},
    {Act::EndRest, {3, steps::EndRest}},
    {Act::SetTargetFromCell, {4, steps::SetTargetFromCell}},
    {Act::GoToExit, {1, steps::GoToExit}},
});

}  // namespace

const ActionKind& KindOf(int32_t code) {
    const bool isKnown = code >= 0 && code < Act::Count;
    return Kinds.at(static_cast<size_t>(isKnown ? code : Act::Spare3));
}

}  // namespace heron
