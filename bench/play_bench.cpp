#include "bench/allocations.h"
#include "bench/bench.h"
#include "game/screens/main_scene.h"
#include "game/screens/play/map_view.h"
#include "tests/game/screens/headless_run.h"
#include "tests/game/simulation/managed_world.h"

// The picture of a shop in its ninth year, full of people, as the play screen shows it.

using namespace heron;

namespace {

// The program, loaded.
class Program : public HeadlessRun {
  public:
    Program(int width, int height) : HeadlessRun(width, height) {
        scene->Begin();
        do {
            Frames(1);
        } while (ScreenStack::GetInstance().Top()->id == WindowId::Loading);
    }
    ~Program() {
        EndRun();
        scene = nullptr;
    }

    const ScreenContext& Context() const { return scene->GetContext(); }

  private:
    std::unique_ptr<MainScene> scene = std::make_unique<MainScene>(1);
};

DataTable FullShop() {
    ManagedWorld world;
    while (world.words[StateWord::Year] < 8 || world.words[StateWord::Month] != 6 ||
           world.calendar.GetClockTime() / 3600 != 14) {
        world.Play(20);
    }
    return world.Pack();
}

int CountSeen(const MapView& view, const World& world) {
    const IntRect seen = view.Visible();
    return static_cast<int>(std::ranges::count_if(world.people.Persons(), [&](const auto& person) {
        const IntPoint place = person->display;
        return person->activity != Agent::AtHome && place.x >= seen.x && place.x < seen.Right() &&
               place.y >= seen.y && place.y < seen.Bottom();
    }));
}

void Measure(int width, int height, const DataTable& shop) {
    const Program program(width, height);
    World& world = program.Context().world;
    world.Unpack(shop);
    MapView view(program.Context());
    const MapGrid::Span& span = world.map.CellSpan();
    Graphics window;
    const auto draw = [&] {
        view.Update({});
        OffscreenLayer::RenderAll();
        window.ResetState();
        window.SetFontScale(AppMain::GetScale());
        view.Draw(window);
    };
    std::printf("  %d x %d\n", width, height);
    for (const int zoom : {60, 100, 200}) {
        view.SetZoom(zoom);
        view.CenterView(CellCenter({(span.minColumn + span.maxColumn) / 2, span.maxRow - 2}));
        draw();
        const int64_t before = bench::Allocations();
        draw();
        const int64_t allocations = bench::Allocations() - before;
        const std::string name = "zoom " + std::to_string(zoom) + ", " +
                                 std::to_string(CountSeen(view, world)) + " people";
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

const bench::Measurement play("play", [] {
    const DataTable shop = FullShop();
    Measure(720, 840, shop);
    Measure(1440, 1680, shop);
});

}  // namespace
