/*
 * Builds filled and outlined shapes from triangles and paints them without a picture. A shape
 * makes a Fold, calls StartShape, adds corners and indices to the shared lists, and ends with
 * Paint. The Fold comes before the corners because it may change the x and y given to it. AddArc
 * and AddRect append to the lists, so one shape can be put together from several of them.
 */
#include <algorithm>
#include <cmath>

#include "framework/core/maths/deg_math.h"
#include "framework/graphics/graphics.h"
#include "framework/graphics/painting_record.h"

namespace heron {

namespace {

// A sweep without its direction: from `start`, in 0 to 360, counter-clockwise to `end`.
struct Arc {
    // A negative sweep moves the start back, so that callers can walk upwards from start to end:
    // 90 with a sweep of -180 gives -90 to 90. From -30 with a sweep of 60 it gives 330 to 390.
    // Sweeps beyond a full turn are cut to 360.
    Arc(float from, float sweep) {
        const float length = std::clamp(sweep, -360.0f, 360.0f);
        start = std::fmod(from, 360.0f);
        start += (start < 0 ? 360.0f : 0.0f) + std::min(length, 0.0f);
        end = start + std::abs(length);
    }
    float start, end;
};

// What can be read through a box is not covered by it.
bool HidesTexts(const Graphics& g) {
    constexpr int Faint = 32;
    return g.GetBlendMode() != 1 || g.GetBlendAlpha() > Faint;
}

// Adds a part without text to the current record, if there is one, for shapes painted at once.
// PaintText adds the parts that have text.
void NoteBox(const Graphics& g, float x, float y, float w, float h) {
    PaintingRecord* record = PaintingRecord::Current();
    if (record && g.IsImmediate() && HidesTexts(g)) {
        record->parts.push_back({{}, g.TransformRect(x, y, w, h), g.GetClip()});
    }
}

}  // namespace

void Graphics::FillRect(float x, float y, float w, float h) {
    const Fold fold(*this, x, y);
    NoteBox(*this, x, y, w, h);
    StartShape();
    AddRect(x, y, w, h);
    Paint(nullptr);
}

// The pieces meet without overlapping, as a see-through colour would show twice where they did.
// With w 100, h 40 and radius 10 they are four quarter circles, two sides of 10 by 20 and a middle
// of 80 by 40. The radius should be at most half of the shorter side.
void Graphics::FillRoundRect(float x, float y, float w, float h, float radius) {
    const Fold fold(*this, x, y);
    NoteBox(*this, x, y, w, h);
    const float right = x + w - radius;
    const float bottom = y + h - radius;
    StartShape();
    AddArc(x + radius, y + radius, radius, radius, 90, 180);
    AddArc(right, y + radius, radius, radius, 0, 90);
    AddArc(right, bottom, radius, radius, 270, 360);
    AddArc(x + radius, bottom, radius, radius, 180, 270);
    AddRect(x, y + radius, radius, h - 2 * radius);
    AddRect(x + radius, y, w - 2 * radius, h);
    AddRect(right, y + radius, radius, h - 2 * radius);
    Paint(nullptr);
}

void Graphics::FillTriangle(float x1, float y1, float x2, float y2, float x3, float y3) {
    // Kept from before the Fold, so that the other two corners move by the same amount as the
    // first.
    const float dx = x1;
    const float dy = y1;
    const Fold fold(*this, x1, y1);
    StartShape();
    AddCorner(x1, y1, GetColor());
    AddCorner(x2 + x1 - dx, y2 + y1 - dy, GetColor());
    AddCorner(x3 + x1 - dx, y3 + y1 - dy, GetColor());
    triangles = {0, 1, 2};
    Paint(nullptr);
}

// Lines are one unit thick and lie on both ends: w 10 and h 5 cover 11 by 6. The sides are 4 high
// and start below the top line, so no corner is painted twice. With w or h 0, the line that would
// fall onto another is left out.
void Graphics::DrawRect(float x, float y, float w, float h) {
    const Fold fold(*this, x, y);
    StartShape();
    AddRect(x, y, w + 1, 1);
    if (h > 0) {
        AddRect(x, y + h, w + 1, 1);
        AddRect(x, y + 1, 1, h - 1);
        if (w > 0) {
            AddRect(x + w, y + 1, 1, h - 1);
        }
    }
    Paint(nullptr);
}

void Graphics::DrawLine(float x1, float y1, float x2, float y2, float width) {
    const float dx = x2 - x1;
    const float dy = y2 - y1;
    // Thin level and upright lines become boxes that include both ends: x from 2 to 5 is 4 wide.
    // FillRect makes its own Fold, so this must return before the one below.
    if (width == 1 && (dx == 0 || dy == 0)) {
        FillRect(std::min(x1, x2), std::min(y1, y2), std::abs(dx) + 1, std::abs(dy) + 1);
        return;
    }

    const Fold fold(*this, x1, y1);
    const float length = std::hypot(dx, dy);
    // A vector of length 1 at a right angle to the line. A line without length gets 0 instead of a
    // division by zero, and so covers nothing.
    const float sideX = length < 0.00001f ? 0 : dy / length;
    const float sideY = length < 0.00001f ? 0 : -dx / length;
    // Cut to a whole number: width 3 reaches from -1 to 2 across the line, width 1 from 0 to 1.
    const auto before = -static_cast<float>(static_cast<int>(width * 0.5f));
    const float after = width + before;
    StartShape();
    AddCorner(x1 + sideX * before, y1 + sideY * before, GetColor());
    AddCorner(x1 + dx + sideX * before, y1 + dy + sideY * before, GetColor());
    AddCorner(x1 + dx + sideX * after, y1 + dy + sideY * after, GetColor());
    AddCorner(x1 + sideX * after, y1 + sideY * after, GetColor());
    triangles = {0, 1, 2, 0, 2, 3};
    Paint(nullptr);
}

void Graphics::FillArc(float x, float y, float w, float h, float start, float sweep) {
    const Fold fold(*this, x, y);
    const Arc arc(start, sweep);
    StartShape();
    AddArc(x + w / 2, y + h / 2, w / 2, h / 2, arc.start, arc.end);
    Paint(nullptr);
}

// A fan around its own centre corner, one triangle per degree, with the last step shortened: 10 to
// 12.5 stops at 11, 12 and 12.5. Nothing is added to the triangles if end is not above start. The
// sine is subtracted because y grows downwards, which puts 90 degrees at the top.
void Graphics::AddArc(float centreX, float centreY, float radiusX, float radiusY, float start,
                      float end) {
    const auto centre = static_cast<uint32_t>(corners.size());
    AddCorner(centreX, centreY, GetColor());
    const auto addPoint = [&](float angle) {
        AddCorner(centreX + radiusX * DegMath::CosDeg(angle),
                  centreY - radiusY * DegMath::SinDeg(angle), GetColor());
    };
    addPoint(start);
    for (float angle = start; angle < end;) {
        angle = std::min(angle + 1, end);
        addPoint(angle);
        const auto last = static_cast<uint32_t>(corners.size()) - 1;
        triangles.insert(triangles.end(), {centre, last - 1, last});
    }
}

void Graphics::DrawArcBand(float x, float y, float w, float h, float start, float sweep,
                           float thickness) {
    const Fold fold(*this, x, y);
    if (thickness == 0) {
        const std::array<float, 9>& m = GetCurrentMatrix().m;
        // Divided by the vertical scale: at scale 2 the band is 0.5 thick. The lower limit avoids
        // a division by zero.
        thickness = 1 / std::max(std::hypot(m[3], m[4]), 0.001f);  // a pixel
    }
    const Arc arc(start, sweep);
    const float centreX = x + w / 2;
    const float centreY = y + h / 2;
    // Adds the inner point first, then the outer one; the indices below rely on this order.
    const auto addPoints = [&](float angle) {
        const float cosine = DegMath::CosDeg(angle);
        const float sine = DegMath::SinDeg(angle);
        AddCorner(centreX + (w / 2 - thickness) * cosine, centreY - (h / 2 - thickness) * sine,
                  GetColor());
        AddCorner(centreX + w / 2 * cosine, centreY - h / 2 * sine, GetColor());
    };

    // Larger ellipses get more segments. They start at whole steps, so that arcs that continue each
    // other fit together.
    const int segments = static_cast<int>((std::max(w + h, 0.0f) * 2 / 50 + 1) * 8 + 8);
    const float step = 360.0f / static_cast<float>(segments);
    StartShape();
    addPoints(arc.start);
    for (float angle = arc.start; angle < arc.end;) {
        // Goes on to the next whole step: from 10 with step 7.5 to 15. The 0.001 keeps an angle
        // that rounding left just below a step from stopping at that step again.
        angle = std::min(step * (std::floor(angle / step + 0.001f) + 1), arc.end);
        addPoints(angle);
        // The first corner of the pair before; last + 2 and last + 3 are the pair just added.
        const auto last = static_cast<uint32_t>(corners.size()) - 4;
        triangles.insert(triangles.end(), {last, last + 1, last + 3, last, last + 3, last + 2});
    }
    Paint(nullptr);
}

}  // namespace heron
