#pragma once

#include "tools/play/strategy.h"

namespace heron {

// Lets somebody run the shop for so many years, and run it well: he builds, hires, invents and
// takes part in contests. No screen may be open meanwhile.
inline void GrowShop(World& world, int years) {
    RuleHands hands(world);
    Manager manager(world, hands, FindStrategy("good")->ambition);
    world.isUnattended = true;
    int32_t hour = -1;
    while (world.words[StateWord::Year] < years && world.words[StateWord::Finished] == 0) {
        while (const std::optional<ScreenRequest> request = world.notices.OpenRequest()) {
            if (manager.Answer(*request)) {
                world.scripts.CloseRequest(request->number);
            } else {
                world.CloseUnseen(*request);
            }
        }
        if (const int32_t now = world.calendar.GetClockTime() / 3600; now != hour) {
            manager.LookAtShop();
            hour = now;
        }
        world.Tick();
    }
    world.isUnattended = false;
}

}  // namespace heron
