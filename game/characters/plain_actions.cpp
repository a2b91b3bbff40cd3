#include "game/characters/action_steps.h"
#include "game/characters/map/map_grid.h"
#include "game/characters/people.h"
#include "game/data/record_keeper.h"

namespace heron::steps {

Progress SetActivity(Agent& person, Action& action, Shop& shop) {
    if (action[2] == 1) {
        person.SetActivity(action[1], shop);
    } else {
        person.activity = action[1];
    }
    return Progress::Done;
}

Progress LeaveMap(Agent&, Action&, Shop&) {
    return Progress::Gone;
}

Progress Wait(Agent& person, Action& action, Shop&) {
    if (action[2] == 1) {
        person.pose = 0;
    }
    return --action[1] <= 0 ? Progress::Done : Progress::Lasts;
}

Progress ShowPicture(Agent& person, Action& action, Shop&) {
    person.animation = action[1];
    person.pose = ++action[2];
    return --action[3] <= 0 ? Progress::Done : Progress::Lasts;
}

Progress Say(Agent& person, Action& action, Shop&) {
    person.ShowBalloon(static_cast<Balloon>(action[1]), action[2],
                       action.size() > 3 ? action[3] : 0);
    return Progress::Done;
}

Progress Mark(Agent&, Action&, Shop&) {
    return Progress::Done;
}

Progress Unknown(Agent& person, Action& action, Shop& shop) {
    person.AddStatusRow(action[0]);
    shop.notices.AppendLog(person.Record(shop.records).name + " cannot do " +
                           std::to_string(action[0]) + "\n");
    return Progress::Done;
}

Progress SetRecordState(Agent& person, Action& action, Shop& shop) {
    CharacterRecord& record = person.Record(shop.records);
    shop.keeper.SetState(record, static_cast<CharacterRecord::State>(action[1]));
    shop.notices.AppendLog(record.name + ": " + std::to_string(action[1]) + "\n");
    return Progress::Done;
}

Progress PostEvent(Agent& person, Action& action, Shop& shop) {
    shop.events.PostEvent(action[1], person.Record(shop.records).name);
    return Progress::Done;
}

Progress RunCommand(Agent& person, Action& action, Shop& shop) {
    shop.events.SetSubject(person.typeIndex);
    shop.notices.PostNews({action.begin() + 1, action.end()}, Notices::General, {});
    return Progress::Done;
}

Progress SetFlags(Agent& person, Action& action, Shop&) {
    person.stateFlags = action[1];
    return Progress::Done;
}

Progress AddFlags(Agent& person, Action& action, Shop&) {
    person.SetFlag(action[1]);
    return Progress::Done;
}

Progress RemoveFlags(Agent& person, Action& action, Shop&) {
    person.ClearFlag(action[1]);
    return Progress::Done;
}

Progress ClearActions(Agent& person, Action&, Shop&) {
    person.ClearActions();
    return Progress::Done;
}

Progress StartAnew(Agent& person, Action&, Shop& shop) {
    person.ClearActions();
    person.SetActivity(Agent::OnTheWay, shop);
    return Progress::Done;
}

Progress SetTag(Agent& person, Action& action, Shop&) {
    person.tag = action[1];
    return Progress::Done;
}

Progress TakePlace(Agent& person, Action& action, Shop&) {
    person.SetSeat(action[1]);
    return Progress::Done;
}

Progress DropTarget(Agent& person, Action&, Shop&) {
    person.target = nullptr;
    return Progress::Done;
}

Progress DropNextTarget(Agent& person, Action&, Shop&) {
    person.nextTarget = nullptr;
    return Progress::Done;
}

Progress SetTargetFromCell(Agent& person, Action& action, Shop& shop) {
    Facility* piece = shop.map.cells.FacilityAt({action[1], action[2]});
    person.target = piece && piece->type == action[3] ? piece : nullptr;
    return Progress::Done;
}

Progress SetTargetItem(Agent& person, Action& action, Shop&) {
    if (Facility* piece = person.target.Get()) {
        const auto place = static_cast<size_t>(action[1]);
        const auto number = static_cast<size_t>(action[2]);
        if (place < piece->items.size() && number < piece->items[place].size()) {
            piece->items[place][number] = action[3];
        }
    }
    return Progress::Done;
}

}  // namespace heron::steps
