/*
 * Measures how long ten menus take from being made to being painted, over a shop whose menu has
 * been filled up. It loads the game without a window, starts a new one, grows the shop and puts
 * the shop floor on the stack as the only screen. Each menu is then opened twelve times, and the
 * fastest opening counts. bench::Time would not do here, as closing the menu between two openings
 * must stay out of the time.
 */
#include <functional>

#include "bench/bench.h"
#include "game/data/small_records.h"
#include "game/screens/main_scene.h"
#include "game/screens/menu/menus.h"
#include "game/screens/play/shop_floor.h"
#include "tests/game/screens/grown_shop.h"
#include "tests/game/screens/headless_run.h"

// How long a menu takes from the press that opens it until it is seen, over a shop with 200 dishes.
// A frame of play has 50 ms.

using namespace heron;

namespace {

// More dishes than the tables have: some are on the menu several times.
void FillMenu(World& world) {
    constexpr size_t Most = 200;
    std::vector<ArrangementRecord>& known = world.records.arrangements;
    // The list grows while it is walked: a dish that is already unlocked adds a copy at the end, a
    // locked one is just unlocked.
    for (size_t i = 0; world.dishes.All().size() < Most; ++i) {
        if (known[i].state == ArrangementRecord::Unlocked) {
            // A copy and not a reference, since push_back may move the records to new memory.
            ArrangementRecord another = known[i];
            // The new id is the position that the record is about to take: with 80 records, the
            // copy becomes number 80.
            another.id = RecordId<ArrangementRecord>::Of(static_cast<int64_t>(known.size()));
            // The copy starts out locked, so that Unlock treats it as a new dish.
            another.state = ArrangementRecord::Locked;
            known.push_back(another);
            world.dishes.Unlock(known.back(), false);
        } else {
            world.dishes.Unlock(known[i], false);
        }
    }
}

const bench::Measurement menus("menus", [] {
    using Clock = std::chrono::steady_clock;
    const HeadlessRun run;
    auto scene = std::make_unique<MainScene>(1);
    scene->Begin();
    do {
        HeadlessRun::Frames(1);
    } while (ScreenStack::GetInstance().Top()->id == WindowId::Loading);
    // The context belongs to the scene, which therefore has to live until the measurements are
    // over.
    const ScreenContext& context = scene->GetContext();
    context.world.NewGame(0, "The Grey Heron");
    GrowShop(context.world, 4);
    FillMenu(context.world);
    const auto shop = std::make_shared<ShopFloor>(context);
    context.stack.ShowOnly(shop, false);

    // Functions and not finished menus, so that building the menu falls within the measured time.
    const std::pair<const char*, std::function<MenuPtr()>> all[]{
        {"main menu", [&] { return MakeMainMenu(context); }},
        {"dishes", [&] { return MakeDishes(context); }},
        {"a dish", [&] { return MakeDishPage(context, context.world.dishes.All(), 0); }},
        {"house dishes", [&] { return MakePickDish(context, nullptr); }},
        {"dish for a contest", [&] { return MakeContestDish(context, 0); }},
        {"ingredients", [&] { return MakeIngredients(context); }},
        {"market", [&] { return MakeMarket(context); }},
        {"things to build", [&] { return MakeBuild(context); }},
        {"guest book", [&] { return MakeGuestBook(context); }},
        {"review", [&] { return MakeReview(context); }},
    };
    for (const auto& [name, make] : all) {
        double best = 1e9;
        // At first somebody explains the menu, and stands in its way.
        for (int round = 0; round < 12; ++round) {
            // Closes whatever lies above the shop, the menu of the last round as well as an
            // explanation on top of it.
            while (context.stack.Top() != shop) {
                context.stack.Top()->Close();
                HeadlessRun::Frames(2);
            }
            const Clock::time_point start = Clock::now();
            const MenuPtr menu = make();
            shop->Open(menu);
            HeadlessRun::Frames(1);
            engine::Application::ShownPicture();  // without a window nobody else has it painted
            const std::chrono::duration<double, std::milli> time = Clock::now() - start;
            // A round counts only if the menu itself is on top. If none does, best keeps its
            // starting value of 1e9.
            if (context.stack.Top() == menu) {
                best = std::min(best, time.count());
            }
        }
        bench::Print(name, best, "ms");
    }
    // The run ends while the scene still exists; only then is the scene let go.
    HeadlessRun::EndRun();
    scene = nullptr;
});

}  // namespace
