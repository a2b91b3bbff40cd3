/*
 * The simple steps of which a person's list of actions is made. Each Step changes the person, his
 * target or the shop and tells by its result how to go on: Done for the next action, Lasts to be
 * called again, Gone for a person who leaves. Wait and ShowPicture alone last, counting down their
 * own ticks; the others finish in one call.
 */
#include "game/characters/action.h"
#include "game/characters/map/map_grid.h"
#include "game/characters/people.h"
#include "game/data/notices.h"
#include "game/data/record_keeper.h"

namespace heron {

Progress act::SetActivity::Step(Agent& person, Shop& shop) {
    if (begins) {
        person.SetActivity(activity, shop);
    } else {
        // Writes the bare field, without anything else that SetActivity does.
        person.activity = activity;
    }
    return Progress::Done;
}

Progress act::LeaveMap::Step(Agent&, Shop&) {
    return Progress::Gone;
}

Progress act::Wait::Step(Agent& person, Shop&) {
    if (resetsPose) {
        person.pose = 0;
    }
    // Counts before it tests: 3 ticks give Lasts, Lasts, Done, and 0 or less still takes one step.
    return --ticks <= 0 ? Progress::Done : Progress::Lasts;
}

Progress act::ShowPicture::Step(Agent& person, Shop&) {
    person.animation = animation;
    // Raised before it is shown: from pose 4 with 2 ticks, the person has 5 and then 6.
    person.pose = ++pose;
    return --ticks <= 0 ? Progress::Done : Progress::Lasts;
}

// Does not wait for the balloon, so the next action can begin while it shows.
Progress act::Say::Step(Agent& person, Shop&) {
    person.ShowBalloon(balloon, ticks, delay);
    return Progress::Done;
}

Progress act::MarkA::Step(Agent&, Shop&) {
    return Progress::Done;
}

Progress act::MarkB::Step(Agent&, Shop&) {
    return Progress::Done;
}

// Reports the code and ends as Done, so that the person goes on with the rest of his list.
Progress act::Unknown::Step(Agent& person, Shop& shop) {
    const int32_t code = Action(*this).Code();
    person.AddStatusRow(code);
    shop.notices.AppendLog(person.Record(shop.records).name + " cannot do " + std::to_string(code) +
                           "\n");
    return Progress::Done;
}

Progress act::SetRecordState::Step(Agent& person, Shop& shop) {
    CharacterRecord& record = person.Record(shop.records);
    shop.keeper.SetState(record, static_cast<CharacterRecord::State>(state));
    shop.notices.AppendLog(record.name + ": " + std::to_string(state) + "\n");
    return Progress::Done;
}

Progress act::PostEvent::Step(Agent& person, Shop& shop) {
    shop.events.PostEvent(event, person.Record(shop.records).name);
    return Progress::Done;
}

Progress act::RunCommand::Step(Agent& person, Shop& shop) {
    // The subject comes first, so that it is set when the news is posted.
    shop.events.SetSubject(person.typeIndex);
    shop.notices.PostNews(command, Notices::General, {});
    return Progress::Done;
}

Progress act::SetFlags::Step(Agent& person, Shop&) {
    // Replaces the whole word: flags 1 over 6 leave 1, not 7.
    person.stateFlags = flags;
    return Progress::Done;
}

Progress act::AddFlags::Step(Agent& person, Shop&) {
    person.SetFlag(flags);
    return Progress::Done;
}

Progress act::RemoveFlags::Step(Agent& person, Shop&) {
    person.ClearFlag(flags);
    return Progress::Done;
}

Progress act::ClearActions::Step(Agent& person, Shop&) {
    person.ClearActions();
    return Progress::Done;
}

Progress act::StartAnew::Step(Agent& person, Shop& shop) {
    // Cleared before the activity is set, so that nothing SetActivity may add is lost. No field of
    // this action is read afterwards.
    person.ClearActions();
    person.SetActivity(Agent::OnTheWay, shop);
    return Progress::Done;
}

Progress act::SetTag::Step(Agent& person, Shop&) {
    person.tag = tag;
    return Progress::Done;
}

Progress act::TakePlace::Step(Agent& person, Shop&) {
    person.SetSeat(place);
    return Progress::Done;
}

Progress act::DropTarget::Step(Agent& person, Shop&) {
    person.target = nullptr;
    return Progress::Done;
}

Progress act::DropNextTarget::Step(Agent& person, Shop&) {
    person.nextTarget = nullptr;
    return Progress::Done;
}

Progress act::SetTargetFromCell::Step(Agent& person, Shop& shop) {
    Facility* piece = shop.map.cells.FacilityAt(cell);
    // The old target goes in any case: an empty cell or a piece of another type leaves null.
    person.target = piece && piece->type == type ? piece : nullptr;
    return Progress::Done;
}

Progress act::SetTargetItem::Step(Agent& person, Shop&) {
    if (Facility* piece = person.target.Get()) {
        // A negative number turns into a huge one here and fails the test of bounds, so -1 changes
        // nothing.
        const auto row = static_cast<size_t>(place);
        const auto column = static_cast<size_t>(number);
        if (row < piece->items.size() && column < piece->items[row].size()) {
            piece->items[row][column] = value;
        }
    }
    return Progress::Done;
}

}  // namespace heron
