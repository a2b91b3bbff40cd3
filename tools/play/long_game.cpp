#include "tools/play/long_game.h"

#include <algorithm>
#include <stdexcept>

#include "game/data/notices.h"
#include "game/simulation/final_score.h"

namespace heron {

LongGame PlayGame(const GameFiles& files, const Strategy& strategy, int64_t seed, Story* story,
                  int32_t months, const SaveIndex& before) {
    constexpr int64_t MostTicks = 1000000;  // fifteen years are a third of it
    World world(files.tables, files.map);
    world.random.SetSeed(seed);
    world.index = before;
    world.NewGame(0, "The Grey Heron");
    RuleHands hands(world);
    Manager manager(world, hands, strategy.ambition);
    Reporter reporter(world);
    LongGame game;
    game.lowestMoney = world.accounts.Money();
    int32_t hour = world.calendar.GetClockTime() / 3600;
    while (world.words[StateWord::Finished] == 0 && world.words[StateWord::MonthsPlayed] < months) {
        if (++game.ticks > MostTicks) {
            throw std::runtime_error("the years do not end");
        }
        const bool isActive = world.words[StateWord::MonthsPlayed] < strategy.activeYears * 12;
        while (const std::optional<ScreenRequest> request = world.notices.OpenRequest()) {
            if (story != nullptr) {
                story->TellWindow(world, *request);
            }
            if (isActive && manager.Answer(*request)) {
                world.notices.CloseRequest(request->number);
            } else {
                world.CloseUnseen(*request);
            }
        }
        const int32_t now = world.calendar.GetClockTime() / 3600;
        if (now != hour && isActive) {
            manager.LookAtShop();
            hour = now;
        }
        world.Tick();
        if (story != nullptr) {
            story->TellNotices(world);
        }
        reporter.Watch();
        if (world.words[StateWord::MonthsPlayed] < 12) {
            game.lowestMoney = std::min(game.lowestMoney, world.accounts.Money());
        }
    }
    game.years = reporter.Years();
    game.score = FinalScore::Compute(world.shop).scores[FinalScore::Total];
    game.log = world.index.Log();
    game.save = world.Pack().ToBytes();
    game.index = world.index;
    return game;
}

}  // namespace heron
