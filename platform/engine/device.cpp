#include "platform/engine/device.h"

#include <bit>
#include <stdexcept>
#include <vector>

#include "platform/engine/painter.h"
#include "platform/engine/pixel_row.h"

namespace engine {

namespace {

// The four coordinates of a corner side by side, as the processor's vector units take them.
using Floats = float __attribute__((vector_size(16)));
using Ints = int __attribute__((vector_size(16)));

Ints Smaller(Ints a, Ints b) {
    return a < b ? a : b;
}
Ints Larger(Ints a, Ints b) {
    return a > b ? a : b;
}

// Rounds down. Far outside of every picture the values stop growing, so that the products of two of
// them fit into 64 bits; what is no number ends there too.
Ints Floor(Floats values) {
    constexpr float Far = 1 << 27;
    constexpr Floats Limit{Far, Far, Far, Far};
    values = values > -Limit ? values : -Limit;
    values = values < Limit ? values : Limit;
    const Ints whole = __builtin_convertvector(values, Ints);
    return whole + (__builtin_convertvector(whole, Floats) > values);  // a true comparison is -1
}

// Larger distances first, then in order of arrival.
uint64_t SortKey(float z, size_t number) {
    const uint32_t bits = std::bit_cast<uint32_t>(z + 0.0f);  // no negative zero
    const uint32_t rising = bits & 0x80000000u ? ~bits : bits | 0x80000000u;
    return static_cast<uint64_t>(~rising) << 32 | number;
}

// Two triangles over one edge, as every rectangle comes.
bool IsQuad(std::span<const uint32_t> i) {
    return i.size() >= 6 && i[0] == i[3] && i[2] == i[4];
}

}  // namespace

struct Device::State {
    // A shape that waits in the depth list, and the pass and box to paint it with.
    struct Look {
        PassState pass;
        PixelBox box;
        bool operator==(const Look&) const = default;
    };
    struct Kept {
        Shape shape;
        uint32_t look;
    };

    std::shared_ptr<Texture> window = Texture::Create(720, 840, Texture::FormatOpaque, 0);
    Texture* target = window.get();
    PassState pass;
    Painter painter;

    bool isSorting = false;
    std::vector<Kept> kept;
    std::vector<Look> looks;
    std::vector<uint64_t> order;

    PixelBox Box() const {
        const Texture::TargetState& clip = target->target;
        return Intersect({clip.left, clip.top, clip.right, clip.bottom},
                         {0, 0, target->width, target->height});
    }

    void Add(std::span<const Vertex> vertices, std::span<const uint32_t> indices,
             const Matrix4x4& matrix) {
        // From pixels and shares of the texture, upwards, to 1/256 pixel and texel, downwards.
        const float width = pass.texture ? 256 * static_cast<float>(pass.texture->width) : 0;
        const float height = pass.texture ? 256 * static_cast<float>(pass.texture->height) : 0;
        const Floats scale{256, -256, width, -height};
        const Floats start{0.5f, 256 * static_cast<float>(target->height) + 0.5f, 0.5f,
                           height + 0.5f};
        const auto& m = matrix.m;
        const auto place = [&](const Vertex& at) {
            const float x = at.x * m[0] + at.y * m[4] + at.z * m[8] + m[12];
            const float y = at.x * m[1] + at.y * m[5] + at.z * m[9] + m[13];
            return Floor(Floats{x, y, at.u, at.v} * scale + start);
        };

        const Vertex& first = vertices[indices[0]];
        Ints corner = place(first);
        Ints low = corner;
        Ints high = corner;
        Shape shape;
        shape.corners[0] = std::bit_cast<Corner>(corner);
        shape.colors[0] = first.color;
        for (size_t i = 1; i < indices.size(); i++) {
            corner = place(vertices[indices[i]]);
            low = Smaller(low, corner);
            high = Larger(high, corner);
            shape.corners[i] = std::bit_cast<Corner>(corner);
            shape.colors[i] = vertices[indices[i]].color;
        }
        shape.low = std::bit_cast<Corner>(low);
        shape.high = std::bit_cast<Corner>(high);
        shape.count = static_cast<int>(indices.size());
        const PixelBox box = Box();
        if (Intersect(box, Bounds(shape)).IsEmpty()) {
            return;
        }
        if (!isSorting || pass.mask == Mask::Write) {
            painter.Paint(shape, pass, box, *target);
            return;
        }
        shape.z = first.x * m[2] + first.y * m[6] + first.z * m[10] + m[14];
        if (looks.empty() || looks.back() != Look{pass, box}) {
            looks.push_back({pass, box});
        }
        kept.push_back({shape, static_cast<uint32_t>(looks.size() - 1)});
    }

    void PaintKept() {
        order.clear();
        for (size_t i = 0; i < kept.size(); i++) {
            order.push_back(SortKey(kept[i].shape.z, i));
        }
        std::sort(order.begin(), order.end());
        for (const uint64_t key : order) {
            const Kept& next = kept[static_cast<uint32_t>(key)];
            const Look& look = looks[next.look];
            painter.Paint(next.shape, look.pass, look.box, *target);
        }
        kept.clear();
        looks.clear();
    }

    // Passes that wipe something, whatever shape brings them. True when the pass was one of them.
    bool Wipe(Color8 color) {
        if (!pass.clearDepth && !pass.clearMask && !pass.fill) {
            return false;
        }
        PaintKept();
        if (pass.clearMask) {
            target->target.mask.clear();
        }
        if (pass.fill && target->IsAlive()) {
            color.a = target->HasAlpha() ? color.a : uint8_t{255};
            const int width = target->width;
            FillBlock({&color, 0, target->Row(0), width, width, target->height});
        }
        return true;
    }
};

Device::Device() : state(std::make_unique<State>()) {}
Device::~Device() = default;

Device& Device::Get() {
    static Device device;
    return device;
}

Texture& Device::Window() {
    return *state->window;
}

void Device::ResizeWindow(int width, int height) {
    state->PaintKept();
    *state->window = std::move(*Texture::Create(width, height, Texture::FormatOpaque, 0));
}

void Device::Begin(Texture* target) {
    Texture* next = target ? target : state->window.get();
    if (next != state->target) {
        state->PaintKept();
        state->target = next;
    }
}

void Device::SetClip(int left, int top, int right, int bottom) {
    Texture::TargetState& clip = state->target->target;
    clip.left = left;
    clip.top = top;
    clip.right = right;
    clip.bottom = bottom;
}

void Device::SetPass(const PassState& pass) {
    if (pass.mask == Mask::Write && state->pass.mask != Mask::Write) {
        state->PaintKept();  // what waits was meant for the mask as it is
    }
    state->pass = pass;
}

void Device::Triangles(std::span<const Vertex> vertices, std::span<const uint32_t> indices,
                       const Matrix4x4& matrix) {
    for (const uint32_t index : indices) {
        if (index >= vertices.size()) {
            throw std::out_of_range("A triangle names a corner that is not there");
        }
    }
    if (indices.empty() || state->Wipe(vertices[indices[0]].color)) {
        return;
    }
    while (indices.size() >= 3) {
        if (IsQuad(indices)) {
            const std::array<uint32_t, 4> quad{indices[0], indices[1], indices[2], indices[5]};
            state->Add(vertices, quad, matrix);
            indices = indices.subspan(6);
        } else {
            state->Add(vertices, indices.first(3), matrix);
            indices = indices.subspan(3);
        }
    }
}

void Device::Lines(std::span<const Vertex> vertices, const Matrix4x4& matrix) {
    static constexpr std::array<uint32_t, 2> Ends{0, 1};
    if (vertices.empty() || state->Wipe(vertices[0].color)) {
        return;
    }
    for (; vertices.size() >= 2; vertices = vertices.subspan(2)) {
        state->Add(vertices, Ends, matrix);
    }
}

void Device::Glyph(const GlyphBitmap& glyph, int x, int baseline, Color8 color) {
    state->painter.PaintGlyph(glyph, x + glyph.left, baseline - glyph.top, color, state->pass.mask,
                              state->Box(), *state->target);
}

void Device::BeginDepth() {
    state->isSorting = true;
}

void Device::ClearDepth() {
    state->PaintKept();
}

void Device::EndDepth() {
    state->PaintKept();
    state->isSorting = false;
}

}  // namespace engine
