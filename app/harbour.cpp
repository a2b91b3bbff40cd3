#include "app/harbour.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <random>
#include <stdexcept>
#include <string>

#include "app/brush.h"
#include "platform/engine/input.h"
#include "platform/engine/screen.h"

namespace heron {

namespace {

// The game's paints, dark to light.
constexpr uint32_t Outline = 0x3b2b33;
constexpr uint32_t DarkWood = 0x6b4430, Wood = 0xa06a42, LightWood = 0xcf9a5f, PaleWood = 0xefcf95;
constexpr uint32_t Paper = 0xf9efd8;
constexpr uint32_t DarkCoral = 0x9c3b3f, Coral = 0xd85a50, LightCoral = 0xf4927a;
constexpr uint32_t DarkSun = 0xc98a1e, Sun = 0xf2b83a, LightSun = 0xffe28a;
constexpr uint32_t Leaf = 0x4f9e5b, LightLeaf = 0x93cc6d;
constexpr uint32_t DarkTeal = 0x1f5a6b, Teal = 0x2f8d97, LightTeal = 0x6fc4bf, PaleTeal = 0xbfe8de;
constexpr uint32_t DarkLilac = 0x6a4c93, Lilac = 0xa987cf;
constexpr uint32_t LightSky = 0xa5cdf2;
constexpr uint32_t DarkStone = 0x55525e, Stone = 0x8d8a94, LightStone = 0xc9c6cb;

constexpr float Horizon = 140;
constexpr float QuayTop = 232;
constexpr int RingFrames = 24;
constexpr int BowFrames = 12;

std::shared_ptr<engine::FontFace> OpenFont() {
    if (auto face = engine::FontFace::OpenInstalled("DejaVuSansCondensed-Bold.ttf")) {
        return face;
    }
    throw std::runtime_error(
        "There is no font to write with. Debian has it in fonts-dejavu-extra.");
}

}  // namespace

Harbour::Harbour(int64_t seed) : font(OpenFont()) {
    std::mt19937_64 chance(static_cast<uint64_t>(seed));
    for (int i = 0; i < 4; ++i) {
        clouds.push_back(static_cast<float>(chance() % 80 + 80 * static_cast<uint64_t>(i)));
    }
}

void Harbour::Update() {
    ++frame;
    bow = std::max(bow - 1, 0);
    for (Ring& ring : rings) {
        ++ring.age;
    }
    std::erase_if(rings, [](const Ring& ring) { return ring.age > RingFrames; });
    for (int i = 0; i < engine::Input::TouchCount(); ++i) {
        const engine::Touch touch = engine::Input::GetTouch(i);
        if (touch.phase == engine::TouchPhase::Began) {
            const float fromTop = static_cast<float>(engine::Screen::Height()) - touch.y;
            rings.push_back({touch.x / Brush::Units(), fromTop / Brush::Units(), 0});
            lookX = rings.back().x;
            bow = BowFrames;
        }
    }
}

void Harbour::Draw() {
    Brush brush;
    DrawSky(brush);
    DrawStreet(brush);
    DrawWater(brush);
    DrawQuay(brush);
    DrawHeron(brush);
    DrawSign(brush);
    for (const Ring& ring : rings) {
        DrawRing(brush, ring);
    }
    font->DropUnused();
}

void Harbour::DrawSky(Brush& brush) const {
    brush.Fill(0, 0, Brush::Width(), Horizon, LightSky);
    brush.Fill(0, Horizon - 34, Brush::Width(), 34, PaleTeal);
    brush.Oval({196, 84}, 15, 15, Sun);
    brush.Oval({195, 83}, 13, 13, LightSun);
    const float span = Brush::Width() + 60;
    for (size_t i = 0; i < clouds.size(); ++i) {
        const float drift = static_cast<float>(frame) * 0.1f;
        const float x = std::fmod(clouds[i] + drift, span) - 40;
        const float y = 66 + static_cast<float>(i * 23 % 40);
        brush.Fill(x, y, 34, 6, Paper);
        brush.Oval({x, y + 3}, 3, 3, Paper);
        brush.Oval({x + 34, y + 3}, 3, 3, Paper);
        brush.Fill(x + 8, y - 4, 16, 5, Paper);
    }
}

// A row of painted toy houses on the far shore.
void Harbour::DrawStreet(Brush& brush) const {
    struct House {
        float x, width, height;
        uint32_t wall, shade, roof;
    };
    constexpr std::array Houses{
        House{6, 26, 24, PaleWood, LightWood, Coral},   House{36, 20, 34, LightCoral, Coral, Wood},
        House{60, 28, 22, Paper, PaleWood, Teal},       House{92, 22, 30, Lilac, DarkLilac, Wood},
        House{118, 26, 24, PaleTeal, LightTeal, Coral}, House{148, 20, 32, LightSun, Sun, DarkTeal},
    };
    brush.Oval({216, Horizon + 2}, 40, 18, Leaf);
    brush.Oval({208, Horizon + 3}, 32, 14, LightLeaf);
    for (const House& house : Houses) {
        const float top = Horizon - house.height;
        const float middle = house.x + house.width / 2;
        brush.Fill(house.x - 1, top, house.width + 2, house.height, Outline);
        brush.Fill(house.x, top, house.width, house.height, house.wall);
        brush.Fill(house.x + house.width - 5, top, 5, house.height, house.shade);
        brush.Shape(
            {{house.x - 4, top + 1}, {middle, top - 13}, {house.x + house.width + 4, top + 1}},
            Outline);
        brush.Shape({{house.x - 2, top}, {middle, top - 11}, {house.x + house.width + 2, top}},
                    house.roof);
        brush.Fill(house.x + 4, top + 6, 5, 6, DarkTeal);
        brush.Fill(house.x + 12, top + 6, 5, 6, house.wall == LightSun ? Paper : LightSun);
        brush.Fill(middle - 4, Horizon - 9, 6, 9, DarkWood);
    }
    brush.Fill(0, Horizon, Brush::Width(), 4, Stone);
    brush.Fill(0, Horizon + 4, Brush::Width(), 2, DarkStone);
}

void Harbour::DrawWater(Brush& brush) const {
    brush.Fill(0, Horizon + 6, Brush::Width(), QuayTop - Horizon - 6, Teal);
    for (int row = 0; row < 8; ++row) {
        const float y = Horizon + 14 + static_cast<float>(row) * 10;
        const float length = 8 + static_cast<float>(row) * 2;
        const float shift =
            4 * std::sin(static_cast<float>(frame) * 0.08f + static_cast<float>(row));
        for (float x = static_cast<float>(row * 29 % 48) - 20; x < Brush::Width(); x += 48) {
            brush.Fill(x + shift, y, length, 1.5f, LightTeal);
        }
    }

    // A boat at anchor, up and down with the water.
    const float y = 176 + std::sin(static_cast<float>(frame) * 0.1f);
    brush.Fill(187, y - 34, 3, 34, DarkWood);
    brush.Shape({{191, y - 33}, {191, y - 6}, {214, y - 6}}, Paper);
    brush.Shape({{185, y - 28}, {185, y - 6}, {170, y - 6}}, LightCoral);
    brush.Shape({{160, y - 3}, {220, y - 3}, {209, y + 11}, {169, y + 11}}, Outline);
    brush.Shape({{162, y - 2}, {218, y - 2}, {208, y + 10}, {170, y + 10}}, Coral);
    brush.Fill(162, y - 2, 56, 3, Paper);
}

void Harbour::DrawQuay(Brush& brush) const {
    brush.Fill(0, QuayTop - 2, Brush::Width(), 2, Outline);
    brush.Fill(0, QuayTop, Brush::Width(), Brush::Height() - QuayTop, LightWood);
    brush.Fill(0, QuayTop, Brush::Width(), 3, PaleWood);
    for (float y = QuayTop + 14; y < Brush::Height(); y += 14) {
        brush.Fill(0, y, Brush::Width(), 1, Wood);
    }
    for (float x = 22; x < Brush::Width(); x += 62) {
        brush.Fill(x, QuayTop, 1, Brush::Height() - QuayTop, Wood);
    }

    // The heron's post.
    brush.Fill(49, 206, 26, 48, Outline);
    brush.Fill(50, 207, 24, 46, Wood);
    brush.Fill(66, 207, 8, 46, DarkWood);
    brush.Oval({62, 207}, 13, 4, Outline);
    brush.Oval({62, 207}, 12, 3, PaleWood);
}

// It bows to whoever touches the picture.
void Harbour::DrawHeron(Brush& brush) const {
    const float down = 10 * std::sin(3.14159265f * static_cast<float>(bow) / BowFrames);
    const float side = lookX < 62 ? -1 : 1;  // it faces the last touch
    const auto at = [&](float x, float y) { return Place{62 + x * side, y}; };

    brush.Line({at(-2, 182), at(-3, 206)}, 2, DarkSun);
    brush.Line({at(4, 182), at(5, 194), at(4, 206)}, 2, DarkSun);
    brush.Shape({at(-26, 188), at(-10, 163), at(4, 178)}, Outline);
    brush.Oval(at(0, 172), 17, 13, Outline);
    brush.Oval(at(0, 172), 16, 12, LightStone);
    brush.Shape({at(-24, 186), at(-12, 166), at(8, 172), at(0, 180)}, Stone);

    const Place head = at(18 + down / 2, 134 + down);
    const std::vector<Place> neck{at(10, 166), at(16, 156), at(11, 146 + down / 2), head};
    brush.Line(neck, 9, Outline);
    brush.Line(neck, 7, LightStone);
    brush.Line({at(8, 158), at(19, 160)}, 8, DarkTeal);  // the scarf
    brush.Line({at(8, 157), at(19, 159)}, 5, Teal);
    brush.Line({at(8, 160), at(2, 172)}, 5, Teal);

    const auto nearHead = [&](float x, float y) { return Place{head.x + x * side, head.y + y}; };
    brush.Shape({nearHead(4, -4), nearHead(27, 3), nearHead(4, 5)}, Outline);
    brush.Shape({nearHead(4, -2), nearHead(23, 2.5f), nearHead(4, 3)}, Sun);
    brush.Oval(head, 8, 7, Outline);
    brush.Oval(head, 7, 6, Paper);
    brush.Line({nearHead(0, -5), nearHead(-14, -2)}, 3, DarkStone);
    brush.Oval(nearHead(3, -1), 1.2f, 1.2f, Outline);
}

void Harbour::DrawSign(Brush& brush) const {
    const float middle = Brush::Width() / 2;
    for (const float x : {middle - 70, middle + 70}) {
        brush.Fill(x - 1, 0, 3, 14, DarkWood);
    }
    brush.Fill(middle - 94, 12, 188, 38, Outline);
    brush.Fill(middle - 93, 13, 186, 36, DarkWood);
    brush.Fill(middle - 93, 13, 186, 2, Wood);
    brush.Fill(middle - 88, 18, 176, 26, Paper);
    brush.Text(*font, "The Grey Heron", {middle, 31}, 21, Outline);
}

void Harbour::DrawRing(Brush& brush, const Ring& ring) const {
    const float radius = 4 + static_cast<float>(ring.age) * 1.2f;
    std::vector<Place> circle;
    for (int i = 0; i <= 24; ++i) {
        const float angle = static_cast<float>(i) * 6.2831853f / 24;
        circle.push_back({ring.x + radius * std::cos(angle), ring.y + radius * std::sin(angle)});
    }
    brush.Line(circle, 3 - 2.5f * static_cast<float>(ring.age) / RingFrames, Paper);
}

}  // namespace heron
