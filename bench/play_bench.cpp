/*
 * Plays a shop into its ninth year once, then measures it in a small and a large window. Measure
 * loads the program for a window size and unpacks the same saved shop before each of its four
 * parts, since they change the world: the picture alone, whole frames, moving a thing about, and
 * proposing first places. The picture is timed by bench::Time, while the other three read the
 * processor time themselves, as they need steps between the timed stretches. Fill brings people
 * into view for the first two parts.
 */
#include <malloc.h>

#include <ctime>

#include "bench/allocations.h"
#include "bench/bench.h"
#include "game/screens/main_scene.h"
#include "game/screens/play/build_tool.h"
#include "game/screens/play/shop_floor.h"
#include "platform/engine/screen.h"
#include "tests/game/screens/headless_run.h"
#include "tests/game/simulation/managed_world.h"

// A shop in its ninth year with 50 people on the screen: its picture alone, and whole frames of
// play, as they are when somebody plays.

using namespace heron;

namespace {

// The program, loaded.
class Program : public HeadlessRun {
  public:
    // The base is set up first, then the scene, and only then does this body run frames until
    // loading is over.
    Program(int width, int height) : HeadlessRun(width, height) {
        scene->Begin();
        do {
            Frames(1);
        } while (ScreenStack::GetInstance().Top()->id == WindowId::Loading);
    }
    ~Program() {
        // Must come before the scene goes, and the scene goes before the base does.
        EndRun();
        scene = nullptr;
    }

    const ScreenContext& Context() const { return scene->GetContext(); }

  private:
    std::unique_ptr<MainScene> scene = std::make_unique<MainScene>(1);
};

DataTable FullShop() {
    ManagedWorld world;
    // Goes on until all three hold at once: year 8 or later, counted from 0, month 6, and a clock
    // between 14:00 and 14:59, which is 50,400 to 53,999 seconds.
    while (world.words[StateWord::Year] < 8 || world.words[StateWord::Month] != 6 ||
           world.calendar.GetClockTime() / 3600 != 14) {
        world.Play(20);
    }
    // Only the packed state leaves here; the world that played it ends with this function.
    return world.Pack();
}

int CountSeen(const MapView& view, const World& world) {
    const IntRect seen = view.Visible();
    // A person counts by a single point, with the left and upper edges inside and the right and
    // lower ones outside. Someone whose picture merely reaches into view is not counted.
    return static_cast<int>(std::ranges::count_if(world.people.Persons(), [&](const auto& person) {
        const IntPoint place = person->display;
        return person->activity != Agent::AtHome && place.x >= seen.x && place.x < seen.Right() &&
               place.y >= seen.y && place.y < seen.Bottom();
    }));
}

// A feast: people come along the street one behind the other, until so many are seen.
void Fill(World& world, const MapView& view, int crowd) {
    // With this limit the loop may end with fewer people than asked for, so callers print what
    // CountSeen finds.
    constexpr int Longest = 200;  // ticks; not all views have room for them
    for (int ticks = 0; CountSeen(view, world) < crowd && ticks < Longest; ticks++) {
        for (AreaNode& entrance : world.map.AreaNodes()) {
            entrance.patience = 0;
        }
        world.arrivals.SpawnWalkInGuest();
        world.Tick();
    }
}

IntPoint MiddleOfCrowd(const World& world) {
    const MapGrid::Span& span = world.map.CellSpan();
    // Halfway across and two rows above the lowest: columns 10 to 30 and a last row of 40 give the
    // cell 20, 38.
    return CellCenter({(span.minColumn + span.maxColumn) / 2, span.maxRow - 2});
}

void MeasurePicture(const ScreenContext& context) {
    MapView view(context);
    Graphics window;
    const auto draw = [&] {
        // Layers are rendered before the view draws into the window.
        view.Update({});
        OffscreenLayer::RenderAll();
        window.ResetState();
        window.SetFontScale(AppMain::GetScale());
        view.Draw(window);
    };
    for (const int zoom : {60, 100, 200}) {
        // Zoom and centre come before Fill, which counts the people in the visible part. The world
        // is not reset between zooms, so people brought in for one are still about in the next.
        view.SetZoom(zoom);
        view.CenterView(MiddleOfCrowd(context.world));
        Fill(context.world, view, 50);
        // One frame ahead, so that things made on first use are not counted as allocations of a
        // normal frame.
        draw();
        const int64_t before = bench::Allocations();
        draw();
        const int64_t allocations = bench::Allocations() - before;
        const std::string name = "picture at zoom " + std::to_string(zoom) + ", " +
                                 std::to_string(CountSeen(view, context.world)) + " people";
        bench::Print(name.c_str(), bench::Time(draw) / 1e6, "ms");
        bench::Print("  allocations in a frame", static_cast<double>(allocations), "");
    }
    // What the same window costs without a shop in it: one picture, enlarged.
    const std::shared_ptr<Image> plain = Image::CreateBlank(240, 256, engine::Texture::FormatAlpha);
    plain->Fill(White);
    bench::Print("an enlarged picture alone",
                 bench::Time([&] {
                     window.ResetState();
                     window.SetFontScale(AppMain::GetScale());
                     window.DrawImageScaled(plain.get(), 0, 0, 240, 256, 0, 24, 240, 256);
                 }) / 1e6,
                 "ms");
}

// Two fingers far apart come together: the player wants to see all of his shop.
void ZoomOut() {
    const auto width = static_cast<float>(engine::Screen::Width());
    const float y = static_cast<float>(engine::Screen::Height()) / 2;
    engine::Input::FingerDown(0, width / 8, y);
    engine::Input::FingerDown(1, width - width / 8, y);
    // At a width of 720 the fingers start at 90 and 630 and move 45 at a time to 315 and 405, so
    // their distance shrinks from 540 to 90. The frame before each step lets the program see the
    // fingers where they were.
    for (float way = width / 8; way < width / 2; way += width / 16) {
        HeadlessRun::Frames(1);
        engine::Input::FingerMove(0, way, y);
        engine::Input::FingerMove(1, width - way, y);
    }
    engine::Input::FingerUp(0);
    engine::Input::FingerUp(1);
    // Gives the program time to take in the last step and the lifted fingers.
    HeadlessRun::Frames(3);
}

// Everything that a frame does: input, the shop's tick, all screens, and the window's pixels. Each
// round is the same three seconds.
void MeasureFrames(const ScreenContext& context) {
    constexpr int Frames = 60;
    World& world = context.world;
    context.stack.frameEnd = nullptr;  // no news comes between
    world.isUnattended = true;
    const IntPoint middle = MiddleOfCrowd(world);
    // Written before the shop floor is made, so that the place is known when the screen begins.
    world.words[StateWord::ViewX] = middle.x;
    world.words[StateWord::ViewY] = middle.y;
    const auto shop = std::make_shared<ShopFloor>(context);
    context.stack.ShowOnly(shop, false);
    HeadlessRun::Frames(2);
    ZoomOut();
    Fill(world, shop->Map(), 50);
    // Packed after zooming and filling, so that each round begins with the crowd already there.
    const DataTable start = world.Pack();
    int fewest = CountSeen(shop->Map(), world);
    double best = 1e9;
    std::vector<size_t> memory;
    for (int round = 0; round < 10; round++) {
        world.Unpack(start);
        // Started after unpacking, which is not part of a frame. This clock counts processor time,
        // so time spent waiting is left out.
        const std::clock_t before = std::clock();
        for (int i = 0; i < Frames; i++) {
            HeadlessRun::Frames(1);
            engine::Application::ShownPicture();  // without a window nobody else has it painted
        }
        best = std::min(best, static_cast<double>(std::clock() - before) / CLOCKS_PER_SEC);
        // The crowd changes as the shop plays on, so the smallest number seen after a round is the
        // one reported.
        fewest = std::min(fewest, CountSeen(shop->Map(), world));
        // The bytes that malloc has handed out and not got back at this moment.
        memory.push_back(mallinfo2().uordblks);
    }
    const std::string name = "whole frame at zoom " + std::to_string(shop->Map().Zoom()) + ", " +
                             std::to_string(fewest) + " people";
    // Seconds for 60 frames become milliseconds for one: 0.3 s are 5 ms.
    bench::Print(name.c_str(), best * 1000 / Frames, "ms");
    bench::Print("  more memory after 5 rounds",
                 (static_cast<double>(memory[9]) - static_cast<double>(memory[4])) / 1024, "KiB");
}

// The cursor goes through the shop with a thing in hand, and with each cell all that the thing
// would change there is found out anew.
void MeasureBuilding(const ScreenContext& context) {
    World& world = context.world;
    const auto shop = std::make_shared<ShopFloor>(context);
    context.stack.ShowOnly(shop, false);
    // Asks for the mode in which a reception is placed. The frames that follow let the screen take
    // up the request before a key is pressed.
    world.notices.OpenNotice({.what = ScreenRequest::Play,
                              .playMode = PlayMode::Place,
                              .about = {FurnitureType::Reception}});
    HeadlessRun::Frames(3);
    const std::clock_t frame = CLOCKS_PER_SEC / 1000;  // a millisecond
    std::clock_t slowest = 0;
    // Each key is held for 40 frames, so the cursor goes one way and then back.
    for (const engine::KeyCode key : {engine::KeyCode::LeftArrow, engine::KeyCode::RightArrow,
                                      engine::KeyCode::DownArrow, engine::KeyCode::UpArrow}) {
        engine::Input::KeyDown(key);
        for (int i = 0; i < 40; i++) {
            const std::clock_t before = std::clock();
            HeadlessRun::Frames(1);
            engine::Application::ShownPicture();
            // The worst single frame is kept, not the best, so a hiccup of the machine shows up
            // here too.
            slowest = std::max(slowest, std::clock() - before);
        }
        engine::Input::KeyUp(key);
    }
    bench::Print("slowest frame of building",
                 static_cast<double>(slowest) / static_cast<double>(frame), "ms");
}

// The first place that is proposed for each thing, from wherever the player looks.
void MeasureFirstPlaces(World& world) {
    const MapGrid::Span& room = world.map.CellSpan();
    double slowest = 0;
    for (const std::optional<FurnitureType>& type : world.records.furniture) {
        // The table has gaps, and some things cannot be built in this shop at this time.
        if (!type || !world.building.CanBuild(type->id)) {
            continue;
        }
        // The four corners of the map stand for the places where the player may be looking.
        for (const int column : {room.minColumn, room.maxColumn}) {
            for (const int row : {room.minRow, room.maxRow}) {
                // Starts at one second, which is therefore also the highest figure that can come
                // out.
                std::clock_t best = CLOCKS_PER_SEC;
                for (int round = 0; round < 5; round++) {
                    const std::clock_t before = std::clock();
                    BuildTool::ForType(world, type->id)->Begin({column, row});
                    best = std::min(best, std::clock() - before);
                }
                // The best of five rounds removes chance delays for one thing and corner; the
                // maximum then finds the slowest of these pairs.
                slowest = std::max(slowest, static_cast<double>(best) * 1000 / CLOCKS_PER_SEC);
            }
        }
    }
    bench::Print("slowest first place for a new thing", slowest, "ms");
}

void Measure(int width, int height, const DataTable& shop) {
    std::printf("  %d x %d\n", width, height);
    // One program for each window size. It is taken down when this function returns, before the
    // next size starts.
    const Program program(width, height);
    program.Context().world.Unpack(shop);
    MeasurePicture(program.Context());
    program.Context().world.Unpack(shop);
    MeasureFrames(program.Context());
    program.Context().world.Unpack(shop);
    MeasureBuilding(program.Context());
    program.Context().world.Unpack(shop);
    MeasureFirstPlaces(program.Context().world);
}

const bench::Measurement play("play", [] {
    // Playing the years takes long, so it is done once and both sizes start from the same shop.
    const DataTable shop = FullShop();
    Measure(720, 840, shop);
    Measure(1440, 1680, shop);
});

}  // namespace
