/*
 * Draws the same grid of squares with the engine's device and with SDL's software renderer, and
 * prints the cost of a pixel for both and their ratio. Cover lays out the squares, MakePicture
 * fills the pictures, and DrawOurs and the SDL wrapper go through the same list of spots. Run goes
 * through four sizes, with solid and blended fills and with copies at full and half size. A plain
 * memory copy of the same squares is timed as a yardstick. The device is shared, so Run gives it a
 * target at the start and takes it away at the end.
 */
#include <SDL.h>

#include <cstdio>
#include <cstring>
#include <memory>
#include <string>
#include <vector>

#include "bench/bench.h"
#include "platform/engine/device.h"

// Our drawing device against SDL's software renderer: the same rectangles, one beside the other
// over the whole target, from pictures with the same pixels in the same format.

using namespace engine;

namespace {

constexpr int Width = 720;
constexpr int Height = 840;
constexpr SDL_PixelFormatEnum Format = SDL_PIXELFORMAT_RGBA32;

struct Spot {
    int x, y;
};

// Only whole squares are laid, so a strip at the right and the bottom can stay free. A side of 32
// gives 22 columns and 26 rows, 572 spots; a side of 256 gives 2 by 3.
std::vector<Spot> Cover(int side) {
    std::vector<Spot> spots;
    for (int y = 0; y + side <= Height; y += side) {
        for (int x = 0; x + side <= Width; x += side) {
            spots.push_back({x, y});
        }
    }
    return spots;
}

std::shared_ptr<Texture> MakePicture(int side, int format) {
    const auto picture = Texture::Create(side, side, format, 0);
    uint32_t bits = 1;
    // The index runs on from the first row through the whole picture, which needs rows that follow
    // each other without padding.
    for (int i = 0; i < side * side; i++) {
        // A simple generator whose unsigned product wraps around. It starts from 1 each time, so
        // pictures of one size get the same noise in each run.
        bits = bits * 1664525 + 1013904223;
        std::memcpy(picture->Row(0) + i, &bits, 4);
        // The noise also fills the alpha byte, so a picture without alpha has it set back to
        // opaque.
        if (!picture->HasAlpha()) {
            picture->Row(0)[i].a = 255;
        }
    }
    return picture;
}

// Draws one square per spot as two triangles, with a Triangles call for each, as SDL gets one call
// for each. Without a picture the squares have just the colour.
void DrawOurs(const std::vector<Spot>& spots, int side, Texture* picture, Color8 color) {
    static const std::vector<uint32_t> quad{0, 1, 2, 0, 2, 3};
    Device& device = Device::Get();
    PassState pass;
    pass.texture = picture;
    device.SetPass(pass);
    const float size = static_cast<float>(side);
    for (const Spot& spot : spots) {
        const float x = static_cast<float>(spot.x);
        // Here y grows upwards, while spots count from the top. A spot at y 0 with side 32 has its
        // upper edge at 840 and its lower edge at 808.
        const float y = static_cast<float>(Height - spot.y);
        const Vertex corners[]{{x, y, 0, 0, 1, color},
                               {x + size, y, 0, 1, 1, color},
                               {x + size, y - size, 0, 1, 0, color},
                               {x, y - size, 0, 0, 0, color}};
        device.Triangles(corners, quad, {});
    }
}

class Sdl {
  public:
    // The renderer is made from the surface, so surface must stay declared before it: members are
    // initialized in the order of their declaration.
    Sdl()
        : surface(SDL_CreateRGBSurfaceWithFormat(0, Width, Height, 32, Format)),
          renderer(SDL_CreateSoftwareRenderer(surface)) {}
    ~Sdl() {
        SDL_DestroyRenderer(renderer);
        SDL_FreeSurface(surface);
    }
    // A copy would destroy the same renderer and surface a second time.
    Sdl(const Sdl&) = delete;
    Sdl& operator=(const Sdl&) = delete;

    double TimeCopies(const std::vector<Spot>& spots, int side, const Texture& picture) {
        SDL_Texture* texture = SDL_CreateTexture(renderer, Format, SDL_TEXTUREACCESS_STATIC,
                                                 picture.width, picture.height);
        // The last argument is the length of a row in bytes, four for each pixel.
        SDL_UpdateTexture(texture, nullptr, picture.Row(0), picture.width * 4);
        SDL_SetTextureBlendMode(texture,
                                picture.HasAlpha() ? SDL_BLENDMODE_BLEND : SDL_BLENDMODE_NONE);
        const double time = bench::Time([&] {
            for (const Spot& spot : spots) {
                const SDL_Rect at{spot.x, spot.y, side, side};
                SDL_RenderCopy(renderer, texture, nullptr, &at);
            }
            // SDL may only queue the calls above. The flush brings the drawing itself into the
            // measured time.
            SDL_RenderFlush(renderer);
        });
        SDL_DestroyTexture(texture);
        return time;
    }

    double TimeFills(const std::vector<Spot>& spots, int side, Color8 color) {
        SDL_SetRenderDrawBlendMode(renderer,
                                   color.a < 255 ? SDL_BLENDMODE_BLEND : SDL_BLENDMODE_NONE);
        SDL_SetRenderDrawColor(renderer, color.r, color.g, color.b, color.a);
        return bench::Time([&] {
            for (const Spot& spot : spots) {
                const SDL_Rect at{spot.x, spot.y, side, side};
                SDL_RenderFillRect(renderer, &at);
            }
            SDL_RenderFlush(renderer);
        });
    }

  private:
    SDL_Surface* surface;
    SDL_Renderer* renderer;
};

// Copies row by row without blending or scaling.
double TimePlainCopies(const std::vector<Spot>& spots, int side, const Texture& from, Texture& to) {
    return bench::Time([&] {
        for (const Spot& spot : spots) {
            for (int y = 0; y < side; y++) {
                std::memcpy(to.Row(spot.y + y) + spot.x, from.Row(y),
                            static_cast<size_t>(side) * 4);
            }
        }
    });
}

void PrintRatio(const std::string& what, double theirs, double ours, size_t pixels) {
    const double count = static_cast<double>(pixels);
    // Both times are for the whole grid. If SDL takes 3 ms and ours 1.5 ms, the ratio is 2.0, so
    // above 1 ours is faster.
    std::printf("  %-36s %6.3f ns a pixel, SDL %6.3f: %5.1f times its speed\n", what.c_str(),
                ours / count, theirs / count, theirs / ours);
}

void Run() {
    const auto target = Texture::Create(Width, Height, Texture::FormatOpaque, 0);
    Device::Get().Begin(target.get());
    Sdl sdl;
    for (const int side : {32, 64, 128, 256}) {
        const std::vector<Spot> spots = Cover(side);
        // Counts what is covered, not the whole target: 572 squares of 32 by 32 are 585,728 of its
        // 604,800 pixels.
        const size_t pixels = spots.size() * static_cast<size_t>(side * side);
        const std::string wide = ", " + std::to_string(side) + " wide";
        for (const Color8 color : {Color8{200, 100, 50, 255}, Color8{200, 100, 50, 100}}) {
            PrintRatio((color.a < 255 ? "blended fill" : "solid fill") + wide,
                       sdl.TimeFills(spots, side, color),
                       bench::Time([&] { DrawOurs(spots, side, nullptr, color); }), pixels);
        }
        const Color8 white{255, 255, 255, 255};
        for (const int scale : {1, 2}) {
            for (const int format : {Texture::FormatOpaque, Texture::FormatAlpha}) {
                // With scale 2 a square of 32 is drawn from a picture of 16, so each of its pixels
                // covers two by two. Both renderers take the whole picture and stretch it to the
                // square.
                const auto picture = MakePicture(side / scale, format);
                PrintRatio((picture->HasAlpha() ? "blended copy" : "opaque copy") + wide +
                               (scale > 1 ? ", from half the size" : ""),
                           sdl.TimeCopies(spots, side, *picture),
                           bench::Time([&] { DrawOurs(spots, side, picture.get(), white); }),
                           pixels);
            }
        }
        const auto picture = MakePicture(side, Texture::FormatOpaque);
        bench::Print(("plain memory copy" + wide).c_str(),
                     TimePlainCopies(spots, side, *picture, *target) / static_cast<double>(pixels),
                     "ns a pixel");
    }
    // The pictures are gone by now and the target goes when this function returns, so the device
    // must not be left with either.
    Device::Get().SetPass({});
    Device::Get().Begin(nullptr);
}

const bench::Measurement device("device: our drawing against SDL's", Run);

}  // namespace
