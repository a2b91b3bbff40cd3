#include <gtest/gtest.h>

#include <atomic>
#include <cstdlib>
#include <new>
#include <vector>

#include "platform/engine/device.h"

using namespace engine;

namespace {

std::atomic<int> allocations = 0;

}  // namespace

// Every allocation of this test program is counted; the array forms end here too. They stay calls:
// the compiler would take one half of a pair for the whole.
[[gnu::noinline]] void* operator new(size_t size, const std::nothrow_t&) noexcept {
    allocations++;
    return std::malloc(size > 0 ? size : 1);
}
[[gnu::noinline]] void* operator new(size_t size) {
    if (void* memory = operator new(size, std::nothrow)) {
        return memory;
    }
    throw std::bad_alloc();
}
[[gnu::noinline]] void operator delete(void* memory) noexcept {
    std::free(memory);
}
[[gnu::noinline]] void operator delete(void* memory, size_t) noexcept {
    std::free(memory);
}

namespace {

TEST(DrawMemoryTest, AFrameLikeTheLastAllocatesNothing) {
    Device& device = Device::Get();
    const auto target = Texture::Create(100, 100, Texture::FormatAlpha, 0);
    const auto picture = Texture::Create(20, 20, Texture::FormatAlpha, 0);
    const GlyphBitmap glyph{1, 9, 9, 9, std::vector<uint8_t>(81, 99)};
    const std::vector<uint32_t> quad{0, 1, 2, 0, 2, 3};
    const auto draw = [&](float x, float width, float turn) {
        const Color8 color{200, 255, 255, 190};
        const Vertex corners[]{{x, 90, x, 0, 1, color},
                               {x + width, 90 + turn, x, 1, 1, color},
                               {x + width, 9 + turn, x, 1, 0, color},
                               {x, 9, x, 0, 0, color}};
        device.Triangles(corners, quad, {});
    };
    const auto frame = [&] {
        device.Begin(target.get());
        device.BeginDepth();
        for (int i = 0; i < 100; i++) {
            for (const Mask mask : {Mask::Off, Mask::Inside}) {
                PassState pass;
                pass.texture = i % 3 ? picture.get() : nullptr;
                pass.mask = mask;
                device.SetPass(pass);
                draw(static_cast<float>(i), 40, 0);
                draw(static_cast<float>(100 - i), 33, 12);
            }
        }
        device.SetPass({.mask = Mask::Write});
        draw(10, 50, 0);
        device.EndDepth();
        device.SetPass({.clearMask = true});
        draw(10, 50, 0);
        device.SetPass({});
        device.Glyph(glyph, 20, 20, {0, 0, 0, 255});
        device.Begin(nullptr);
    };
    frame();
    const int before = allocations;
    EXPECT_GT(before, 0);
    frame();
    EXPECT_EQ(allocations - before, 0);
}

}  // namespace
