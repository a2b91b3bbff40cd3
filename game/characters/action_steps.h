#pragma once

#include "game/characters/action.h"

// What a person does in one tick of each action, named like the codes of Act.
namespace heron::steps {

using Step = Progress(Agent& person, Action& action, Shop& shop);

// For everybody: walking_actions.cpp and plain_actions.cpp.
Step Walk, WalkRoundCorner, WalkPath, Turn, EnterPlaceLine, AdvancePlaceLine, GoToCell, Leave;
Step SetActivity, LeaveMap, Wait, ShowPicture, Say, SetRecordState, PostEvent, RunCommand;
Step Mark, Unknown;
Step SetFlags, AddFlags, RemoveFlags, ClearActions, StartAnew, SetTag;
Step TakePlace, DropTarget, DropNextTarget, SetTargetFromCell, SetTargetItem;

// For guests: reception_actions.cpp, meal_actions.cpp and amusement_actions.cpp.
Step AskForSeat, Pay, GoToExit;
Step ActAtCounter, Settle, SetPace, AwaitOrder, TakePlate, EatQuickly, EatSlowly, EatBowl;
Step Stay;

// For staff: staff_actions.cpp.
Step Cook, Serve, Store, ClearPlates, Rise, Sink, EndRest, FinishShift, Sparkle;

}  // namespace heron::steps
