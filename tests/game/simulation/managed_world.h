#pragma once

#include "tests/game/characters/map/random_builder.h"
#include "tests/game/simulation/test_world.h"
#include "tools/play/strategy.h"

// A shop that somebody runs: he answers its windows, buys, builds, hires and invents.
struct ManagedWorld : TestWorld {
    heron::RuleHands hands{*this};
    heron::Manager manager{*this, hands, heron::FindStrategy("good")->ambition};
    RandomBuilder builder{map, *keeper, 1};
    int32_t hour = -1;

    using TestWorld::TestWorld;

    void Play(int ticks) {
        for (int i = 0; i < ticks; i++) {
            CloseAll();
            const int32_t now = calendar.GetClockTime() / 3600;
            if (now != hour) {
                manager.LookAtShop();
                CloseAll();
                hour = now;
            }
            Tick();
        }
        CloseAll();
    }

    // Changes the house without sense. People find out about it with the next tick.
    void Rebuild() {
        manager.LookAtShop();
        for (int i = 0; i < 3; i++) {
            builder.Act();
        }
        builder.BuildMissing();
        CloseAll();
    }

  private:
    // What one window is followed by opens the next.
    void CloseAll() {
        do {
            while (const std::optional<heron::ScreenRequest> request = notices.OpenRequest()) {
                if (manager.Answer(*request)) {
                    scripts.CloseRequest(request->number);
                } else {
                    CloseUnseen(*request);
                }
            }
            dishes.Update();
            scripts.RunPosted();
        } while (notices.HasRequest());
    }
};
