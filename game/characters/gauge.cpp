#include "game/characters/gauge.h"

#include <algorithm>

#include "game/characters/agent.h"
#include "game/characters/shop.h"
#include "game/data/character_record.h"
#include "game/data/notices.h"

namespace heron {

namespace {

constexpr int32_t HighestLevel = 100;
constexpr int32_t FirstStep = 20;  // ticks until the gauge begins to move
constexpr int32_t EndTicks = 40;   // twenty after its last move it has gone

// One gauge of a guest with the fields of his record that it shows.
struct GaugeView {
    Gauge& gauge;
    int32_t& level;
    int32_t& points;
    int32_t need;
    Notices::FloatingEffect::Type levelUp;
};

GaugeView Loyalty(Agent& guest, CharacterRecord& record) {
    return {guest.mood, record.loyalty, record.loyaltyPoints, record.LoyaltyNeed(),
            Notices::FloatingEffect::LoyaltyUp};
}

GaugeView Spending(Agent& guest, CharacterRecord& record) {
    return {guest.meter, record.spending, record.spendingPoints, record.SpendingNeed(),
            Notices::FloatingEffect::SpendingUp};
}

void RaiseLevel(Agent& guest, CharacterRecord& record, const GaugeView& view, Shop& shop) {
    view.gauge.rest = 0;
    // Somebody of the same character may have been faster.
    if (view.points < view.need || view.level >= HighestLevel) {
        return;
    }
    view.level++;
    view.points = 0;
    if (view.levelUp == Notices::FloatingEffect::SpendingUp) {
        record.money += std::max(20, record.money / 50);
    }
    shop.notices.QueueEffect({view.levelUp, guest.display.x, guest.display.y - 30, 0, guest.id, 0});
}

// Shows so much of the change. Answers how much it was.
int32_t Show(Agent& guest, CharacterRecord& record, const GaugeView& view, int32_t step,
             Shop& shop) {
    Gauge& gauge = view.gauge;
    const int32_t before = gauge.points;
    gauge.rest -= step;
    gauge.points = std::clamp(gauge.points + step, 0, std::max(0, gauge.need));
    const int32_t shown = gauge.points - before;
    if (gauge.points >= gauge.need) {
        RaiseLevel(guest, record, view, shop);
    }
    return shown;
}

// The change before this one is shown at once. Answers how much of it was left.
int32_t Finish(Agent& guest, CharacterRecord& record, const GaugeView& view, Shop& shop) {
    return view.gauge.rest != 0 ? Show(guest, record, view, view.gauge.rest, shop) : 0;
}

void Begin(const GaugeView& view, int32_t points) {
    if (view.level < HighestLevel && points != 0) {
        view.gauge = {view.points, view.need, points, 1};
        view.points = std::clamp(view.points + points, 0, view.need);
    }
}

// A fifth of the rest at a time, the last points one by one.
int32_t Step(Agent& guest, CharacterRecord& record, const GaugeView& view, Shop& shop) {
    Gauge& gauge = view.gauge;
    if (gauge.ticks == 0) {
        return 0;
    }
    int32_t shown = 0;
    if (++gauge.ticks > FirstStep && gauge.rest != 0) {
        const int32_t last = gauge.rest > 0 ? 1 : -1;
        const int32_t step = gauge.rest / 5 != 0 ? gauge.rest / 5 : last;
        gauge.ticks = FirstStep;
        shown = Show(guest, record, view, step, shop);
    }
    if (gauge.ticks >= EndTicks) {
        gauge.ticks = 0;
    }
    return shown;
}

}  // namespace

void ChangeMood(Agent& guest, Shop& shop, int32_t points) {
    CharacterRecord& record = guest.Record(shop.records);
    guest.wanted += Finish(guest, record, Loyalty(guest, record), shop);
    guest.wanted = std::max(0, guest.wanted);
    Begin(Loyalty(guest, record), points);  // the level may have risen, and the need with it
}

void RaiseMeter(Agent& guest, Shop& shop, int32_t points) {
    CharacterRecord& record = guest.Record(shop.records);
    Finish(guest, record, Spending(guest, record), shop);
    Begin(Spending(guest, record), points);
}

void StepGauges(Agent& guest, Shop& shop) {
    if (guest.mood.ticks == 0 && guest.meter.ticks == 0) {
        return;
    }
    CharacterRecord& record = guest.Record(shop.records);
    guest.wanted = std::max(0, guest.wanted + Step(guest, record, Loyalty(guest, record), shop));
    Step(guest, record, Spending(guest, record), shop);
}

}  // namespace heron
