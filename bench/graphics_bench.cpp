/*
 * Times a made-up play screen drawn in two ways: through a layer of fixed size that is then
 * scaled, and straight into the window. Both ways share the functions for floor, people and panel,
 * so the difference between them is the cost or gain of the layer. Measure takes one of the two as
 * a method pointer, counts the allocations of a single frame and then times many. This is done at
 * two window sizes with the same scene.
 */
#include "bench/allocations.h"
#include "bench/bench.h"
#include "framework/graphics/graphics.h"
#include "framework/graphics/mesh/offscreen_layer.h"
#include "framework/graphics/text_box.h"

// A frame like that of the play screen: a floor of 300 tiles, 150 sprites on it, 40 texts and a
// panel.

using namespace heron;

namespace {

std::shared_ptr<Image> MakeTile() {
    auto tile = Image::CreateBlank(60, 30, engine::Texture::FormatAlpha);
    for (int y = 0; y < 30; ++y) {
        // Half the width of the diamond in this row. It grows from 2 at the top to 30 in rows 14
        // and 15, where the tile is its full 60 wide, and shrinks back to 2 in row 29.
        const int half = y < 15 ? y * 2 + 2 : (29 - y) * 2 + 2;
        tile->FillRect(30 - half, y, half * 2, 1, GetColorOfRGB(200 + y, 170, 120));
    }
    return tile;
}

std::shared_ptr<Image> MakePerson() {
    auto person = Image::CreateBlank(32, 32, engine::Texture::FormatAlpha);
    person->GetGraphics()->SetColor(GetColorOfRGB(216, 90, 80));
    person->GetGraphics()->FillRoundRect(8, 4, 16, 26, 6);
    person->FillRect(6, 30, 20, 2, GetColorOfARGB(0, 0, 0, 80));
    return person;
}

// Canvas units are 240 by 280 whatever the window's size.
class PlayScene {
  public:
    // The layer's callbacks hold this scene's address, so the scene must stay where it was made.
    PlayScene()
        : tile(MakeTile()),
          person(MakePerson()),
          map([this](Graphics& g, OffscreenLayer&) { return DrawPeople(g); },
              [this](Graphics& g, OffscreenLayer&) { DrawFloor(g); },
              [] {
                  return OffscreenLayer::Size{240, 256};
              }) {}

    // As the game does it: the map in its own pixels, then scaled into the window.
    void DrawWithLayer() {
        // The layer must be rendered before its image is drawn into the window below.
        map.RenderCamera();
        Begin();
        // The layer is 240 by 256 pixels at both window sizes, and fills the canvas from 24 down
        // to 280.
        window.DrawImageScaled(map.GetImage().get(), 0, 0, 240, 256, 0, 24, 240, 256);
        DrawPanel();
    }

    void DrawDirectly() {
        Begin();
        DrawFloor(window);
        DrawPeople(window);
        DrawPanel();
    }

  private:
    void Begin() {
        window.ResetState();
        window.SetFont(Font());
        // A percentage read anew for each frame, so a resized window needs no new scene: 300 for a
        // width of 720, 600 for 1440.
        window.SetFontScale(static_cast<float>(window.GetWidth()) * 100 / 240);
    }

    void DrawFloor(Graphics& g) {
        for (int i = 0; i < 300; ++i) {
            const int row = i / 10;
            g.SetDepth(static_cast<float>(row * 1000));
            // Odd rows are shifted left by half a tile, and rows lie half a tile's height apart,
            // so the diamonds interlock. Row 0 starts at -150 and row 1 at -180, and tiles also
            // lie beyond the edges of the canvas.
            g.DrawImage(tile.get(), static_cast<float>(i % 10 * 60 - 150 - row % 2 * 30),
                        static_cast<float>(row * 15 - 90));
        }
    }

    bool DrawPeople(Graphics& g) {
        for (int i = 0; i < 150; ++i) {
            // 7 and 230 have no common factor, so the 150 people get 150 different heights. The
            // 500 added to the depth keeps them off the floor's whole thousands.
            const int y = i * 7 % 230;
            g.SetDepth(static_cast<float>(y * 1000 + 500));
            g.DrawImageRegion(person.get(), 0, 0, 32, 32, static_cast<float>(i * 13 % 210),
                              static_cast<float>(y));
        }
        for (int i = 0; i < 20; ++i) {
            g.DrawString("Guest", static_cast<float>(i * 37 % 200), static_cast<float>(i * 11));
        }
        return true;
    }

    void DrawPanel() {
        window.SetColor(GetColorOfRGB(249, 239, 216));
        window.FillRoundRect(20, 60, 200, 140, 6);
        window.SetColor(GetColorOfRGB(59, 43, 51));
        window.DrawRect(24, 64, 191, 131);
        for (int i = 0; i < 19; ++i) {
            window.DrawString(i % 2 == 0 ? "Salmon roll" : "480 coins",
                              static_cast<float>(i % 2 * 90 + 30),
                              static_cast<float>(i / 2 * 11 + 70));
        }
        TextBox::Draw(window, 30, 180, 180, 20, "Guests who wait too long will leave.", Black);
    }

    Graphics window;
    std::shared_ptr<Image> tile, person;
    OffscreenLayer map;
};

void Measure(const char* name, PlayScene& scene, void (PlayScene::*draw)()) {
    // What is only made on first use should be there before allocations are counted.
    for (int frame = 0; frame < 3; ++frame) {
        (scene.*draw)();
    }
    // Counted around one frame, outside of bench::Time, which runs an unknown number of them.
    const int64_t before = bench::Allocations();
    (scene.*draw)();
    const int64_t allocations = bench::Allocations() - before;
    bench::Print(name, bench::Time([&] { (scene.*draw)(); }) / 1e6, "ms");
    bench::Print("  allocations in that frame (aim: none)", static_cast<double>(allocations), "");
}

const bench::Measurement graphics("graphics", [] {
    PlayScene scene;
    engine::Device::Get().ResizeWindow(720, 840);
    Measure("play screen, 720 x 840 (aim: below 5)", scene, &PlayScene::DrawWithLayer);
    Measure("without the layer", scene, &PlayScene::DrawDirectly);
    engine::Device::Get().ResizeWindow(1440, 1680);
    Measure("play screen, 1440 x 1680", scene, &PlayScene::DrawWithLayer);
    Measure("without the layer", scene, &PlayScene::DrawDirectly);
});

}  // namespace
