/*
 * Turns requests for pictures into textured quads and triangles and hands them to Paint. Plain,
 * regional and scaled draws meet in DrawImageCore, which cuts the region by the image clip, pushes
 * the shift and the flip, and passes the rest to DrawImageQuad, by way of DrawParts when the
 * picture has parts. DrawImageQuad changes display units into texture pixels, picks the texture
 * and, on the window, replays the picture's waiting texts. Wedges short of a full circle become a
 * fan for DrawTriangles, which applies neither image clip nor flip mode. Pictures are loaded
 * before their sizes, parts or texture are asked for.
 */
#include <algorithm>
#include <cmath>
#include <utility>

#include "framework/core/maths/deg_math.h"
#include "framework/core/program/debug_log.h"
#include "framework/graphics/graphics.h"
#include "framework/graphics/image_parts.h"
#include "framework/graphics/painting_record.h"
#include "framework/graphics/texture_atlas.h"

namespace heron {

namespace {

constexpr int MirrorX = 1;
constexpr int MirrorY = 2;
constexpr int QuarterTurn = 4;  // and 5

// One axis of a region that is drawn somewhere.
struct Span {
    // The source counts in the picture's display units and the place in canvas units; the ratio of
    // the two sizes is the scale.
    float source, sourceSize;
    float place, size;

    // Keeps what lies between two edges. False when nothing is left.
    bool Cut(float low, float high, bool isMirrored) {
        // Cuts the place first and then takes the same share of the source. Source 10 to 30 drawn
        // at 100 to 140, with edges 100 and 130, leaves 15 units: 10 to 25, or 15 to 30 when
        // mirrored, since the right end of the source then shows first.
        const float from = std::max(place, low);
        const float to = std::min(place + size, high);
        // Written this way round, the test also refuses NaN, and a size of 0 never reaches the
        // divisions below.
        if (!(to > from)) {
            return false;
        }
        const float first = source + (from - place) / size * sourceSize;
        const float count = source + (to - place) / size * sourceSize - first;
        // Only the start is moved to a whole pixel, with 14.995 counting as 15; the length may
        // keep its fraction.
        const auto pixel = [](float value) { return std::trunc(value + 0.01f); };
        source =
            isMirrored ? pixel(2 * source + sourceSize - (pixel(first) + count)) : pixel(first);
        sourceSize = count;
        place = from;
        size = to - from;
        return count > 0;
    }
};

// Keeps what lies in the picture; the place stays as large as it was.
bool KeepInside(float& start, float& size, int side) {
    // A region that starts at -3 and is 10 long becomes 0 to 5 in a picture of 5. A start beyond
    // the far side leaves a negative size and so gives false.
    if (start < 0) {
        size += start;
        start = 0;
    }
    size = std::min(size, static_cast<float>(side) - start);
    return size > 0;
}

// Nothing is drawn without a picture. Often that is meant; developers can read of it.
bool Exists(const Image* image) {
    if (!image) {
        DebugLog::Log("There is no picture to draw");
    }
    return image != nullptr;
}

void TellOfWholeParts(const Image& image) {
    // The flag is shared by all pictures, so one message a run is written and it names just the
    // first of them.
    static bool isTold = false;
    if (!std::exchange(isTold, true)) {
        DebugLog::Log("The regions of a picture in parts are never clipped", image.name);
    }
}

}  // namespace

void Graphics::DrawImage(Image* image, float x, float y) {
    if (!Exists(image)) {
        return;
    }
    image->EnsureLoaded();
    if (const ImageParts* parts = image->GetParts()) {
        const auto w = static_cast<float>(parts->cellWidth);
        const auto h = static_cast<float>(parts->cellHeight);
        for (int row = 0; row < parts->rows; ++row) {
            for (int column = 0; column < parts->columns; ++column) {
                const float left = static_cast<float>(column) * w;
                const float top = static_cast<float>(row) * h;
                // Each cell goes through the clip by itself. With cells of 64 by 32, column 2 in
                // row 1 takes the source from 128, 32 and lands that far from x, y.
                DrawImageCore(*image, {left, top, w, h}, {x + left, y + top, w, h});
            }
        }
        return;
    }
    const IntPoint size = image->GetDisplaySize();
    DrawImageRegion(image, 0, 0, size.x, size.y, x, y);
}

void Graphics::DrawImageRegion(Image* image, int sx, int sy, int w, int h, float x, float y) {
    DrawImageScaled(image, sx, sy, w, h, x, y, static_cast<float>(w), static_cast<float>(h));
}

void Graphics::DrawImageScaled(Image* image, int sx, int sy, int sw, int sh, float x, float y,
                               float w, float h) {
    if (Exists(image)) {
        image->EnsureLoaded();
        DrawImageCore(*image, ToFloat(IntRect{sx, sy, sw, sh}), {x, y, w, h});
    }
}

void Graphics::DrawImageCore(Image& image, const FloatRect& source, const FloatRect& target) {
    const FloatRect& frame = GetImageClip();
    // NaN in the clip means that this axis has no limit, so each axis is cut or left alone
    // separately.
    const bool cutsX = !std::isnan(frame.x) && !std::isnan(frame.width);
    const bool cutsY = !std::isnan(frame.y) && !std::isnan(frame.height);
    // Modes 4 and 5 differ in bit 0 only, which is dropped here. That bit does not mean a mirror
    // in a turned picture, so the cuts below ignore it too.
    const bool isTurned = (flipMode & ~1) == QuarterTurn;
    Span across{source.x, source.width, target.x, target.width};
    Span down{source.y, source.height, target.y, target.height};
    if (image.GetParts() && image.GetParts()->HasRegions()) {
        if (cutsX || cutsY) {
            TellOfWholeParts(image);
        }
    } else if ((cutsX && !across.Cut(frame.x, frame.Right(), !isTurned && (flipMode & MirrorX))) ||
               (cutsY && !down.Cut(frame.y, frame.Bottom(), !isTurned && (flipMode & MirrorY)))) {
        return;
    }

    const PushGuard guard(*this);
    // Under a transform the draw's own point must stay where it was, and what is left moves inside
    // it.
    if (HasTransform()) {
        // If a cut moved the place from 100 to 110, the transform shifts by 10 and the place goes
        // back to 100. Setting the corner itself to 110 would turn or scale the picture around the
        // wrong point.
        PushTransform(Matrix::CreateTranslate(across.place - target.x, down.place - target.y));
        across.place = target.x;
        down.place = target.y;
    }
    // The flip acts around the middle of what the cut has left, not of the whole region. That is
    // why Cut has already chosen the source from the opposite end for a mirrored axis.
    if (flipMode != 0) {
        const float centreX = across.size / 2;
        const float centreY = down.size / 2;
        PushTransform(isTurned ? Matrix::CreateRotate(-90, centreX, centreY)
                               : Matrix::CreateScale(flipMode & MirrorX ? -1.0f : 1.0f,
                                                     flipMode & MirrorY ? -1.0f : 1.0f, centreX,
                                                     centreY));
    }
    const FloatRect left{across.source, down.source, across.sourceSize, down.sourceSize};
    const FloatRect place{across.place, down.place, across.size, down.size};
    if (image.GetParts()) {
        DrawParts(image, left, place);
    } else {
        DrawImageQuad(image, left, place);
    }
}

// Draws a region piece by piece. The cut point is the region's corner in the same coordinates as
// the offsets of the pieces, so their difference tells where a piece begins to show.
void Graphics::DrawParts(Image& image, const FloatRect& source, const FloatRect& target) {
    const ImageParts& parts = *image.GetParts();
    std::vector<ImageParts::Piece> pieces;
    IntPoint cut;
    if (!parts.Find(ToInt(source), pieces, cut)) {
        return;
    }
    const float scaleX = target.width / source.width;
    const float scaleY = target.height / source.height;
    for (const ImageParts::Piece& piece : pieces) {
        // The part of the piece that the region shows, counted from the piece's corner.
        const int left = std::max(0, cut.x - piece.offset.x);
        const int top = std::max(0, cut.y - piece.offset.y);
        // For a region 20 wide with its cut at 10, a piece at offset 0 that is 16 wide shows 10 to
        // 16, and a piece of that width at offset 16 shows 0 to 14. They land at 0 and 6 and
        // together fill the 20.
        const int right =
            std::min(piece.source.width, cut.x - piece.offset.x + Truncate(source.width));
        const int bottom =
            std::min(piece.source.height, cut.y - piece.offset.y + Truncate(source.height));
        // A negative index means that the piece lies in this picture itself. A missing sub-picture
        // or a piece outside the region is skipped without stopping the others.
        Image* from = piece.image < 0 ? &image : parts.GetSubImage(piece.image).get();
        if (!from || right <= left || bottom <= top) {
            continue;
        }
        from->EnsureLoaded();
        const float dx = static_cast<float>(left + piece.offset.x - cut.x) * scaleX;
        const float dy = static_cast<float>(top + piece.offset.y - cut.y) * scaleY;
        const IntRect shown{piece.source.x + left, piece.source.y + top, right - left,
                            bottom - top};
        const float w = static_cast<float>(shown.width) * scaleX;
        const float h = static_cast<float>(shown.height) * scaleY;
        // Transforms act around the draw's own point, which must therefore be the same for all
        // pieces; the shift of each goes into a transform of its own and is popped before the
        // next.
        if (HasTransform()) {
            PushTransform(Matrix::CreateTranslate(dx, dy));
            DrawImageQuad(*from, ToFloat(shown), {target.x, target.y, w, h});
            PopTransform();
        } else {
            DrawImageQuad(*from, ToFloat(shown), {target.x + dx, target.y + dy, w, h});
        }
    }
}

void Graphics::DrawImageQuad(Image& image, FloatRect source, const FloatRect& target) {
    if (!image.GetTexture()) {
        return;
    }
    const IntPoint display = image.GetDisplaySize();
    // Texture pixels for one display unit. A picture 200 pixels wide that is shown as 100 has
    // factor 2, so a source from 10 with width 20 becomes 20 with width 40.
    const float pixelsX = static_cast<float>(image.GetWidth()) / static_cast<float>(display.x);
    const float pixelsY = static_cast<float>(image.GetHeight()) / static_cast<float>(display.y);
    source = {source.x * pixelsX, source.y * pixelsY, source.width * pixelsX,
              source.height * pixelsY};
    // This must come before the atlas corner is added: on a page, a region that reaches out of its
    // picture would show whatever lies beside it.
    if (!KeepInside(source.x, source.width, image.GetWidth()) ||
        !KeepInside(source.y, source.height, image.GetHeight())) {
        return;
    }

    Image* drawn = &image;
    FloatPoint corner{source.x, source.y};
    if (AtlasPage* page = image.GetAtlasPage()) {
        drawn = &page->GetImage();
        // The page's image is painted in place of the picture, so it has to take over this
        // picture's transparency for the draw.
        drawn->SetTransparency(image.GetTransparency());
        corner.x += static_cast<float>(image.GetAtlasCorner().x);
        corner.y += static_cast<float>(image.GetAtlasCorner().y);
    }
    if (GetTintMode() == 3) {
        const auto round = [](float value) { return static_cast<int>(value + 0.1f); };
        // The grey copy is made from the picture's own region, not from the page, and holds
        // nothing else; hence the corner starts again at 0. A region thinner than a pixel still
        // gets one pixel.
        drawn = &greyCopies.Get(image,
                                {round(source.x), round(source.y), std::max(1, round(source.width)),
                                 std::max(1, round(source.height))});
        corner = {0, 0};
    }
    const float w = static_cast<float>(drawn->GetWidth());
    const float h = static_cast<float>(drawn->GetHeight());
    const float left = corner.x / w;
    const float right = (corner.x + source.width) / w;
    // Texture coordinates run upwards while pixels run down. In a texture 256 high, a region from
    // 64 with height 32 has its top at 0.75 and its bottom at 0.625.
    const float top = (h - corner.y) / h;
    const float bottom = (h - corner.y - source.height) / h;

    // The picture's order is added to the one in force, and is popped before the waiting texts are
    // replayed, so it does not reach them.
    if (image.drawOrder != 0) {
        PushDrawOrder(GetDrawOrder() + image.drawOrder);
    }
    float x = target.x;
    float y = target.y;
    // Fold may move x and y, so the corners and the replayed texts are placed from these two and
    // no longer from target.
    const Fold fold(*this, x, y);
    // White leaves the texture's colours as they are; only the picture's own alpha comes in here.
    const Argb white = GetColorOfARGB(255, 255, 255, image.alpha);
    StartShape();
    AddCorner(x, y, white, left, top);
    AddCorner(x + target.width, y, white, right, top);
    AddCorner(x + target.width, y + target.height, white, right, bottom);
    AddCorner(x, y + target.height, white, left, bottom);
    triangles = {0, 1, 2, 0, 2, 3};
    Paint(drawn);
    if (image.drawOrder != 0) {
        PopDrawOrder();
    }

    // The texts belong to the picture itself, not to the page or grey copy that was painted for
    // it. The source is by now in texture pixels and kept inside the picture.
    if (IsImmediate() && !image.GetTasks().IsEmpty()) {
        ReplayTasks(image, source, {x, y, target.width, target.height});
    }
}

void Graphics::ReplayTasks(Image& image, const FloatRect& source, const FloatRect& target) {
    // The last two values are canvas units for one pixel of the picture: 50 pixels drawn 100 wide
    // give 2.
    const ImagePlacement placement{{source.x, source.y},
                                   {target.x, target.y},
                                   target.width / source.width,
                                   target.height / source.height};
    // The colour is put back by hand at the end, after the texts have set their own.
    const Argb savedColor = GetColor();
    const PushGuard guard(*this);
    PushFont();
    // Keeps texts from showing outside the drawn region, as the picture may hold texts for its
    // other regions too.
    ClipRect(true, target.x, target.y, target.width, target.height);
    PaintingRecord* const record = PaintingRecord::Current();
    // All parts from this index on were added by the replay and get the mark. An index is used
    // because the list can grow meanwhile and move its elements.
    const size_t first = record ? record->parts.size() : 0;
    image.GetTasks().Replay(*this, placement);
    for (size_t i = first; record && i < record->parts.size(); ++i) {
        record->parts[i].isInPicture = true;
    }
    SetColor(savedColor);
}

void Graphics::DrawTriangles(Image* image, std::span<const Corner> points,
                             std::span<const uint32_t> indices, std::optional<FloatPoint> pivot) {
    float w = 1;
    float h = 1;
    if (image) {
        image->EnsureLoaded();
        if (!image->GetTexture()) {
            return;
        }
        w = static_cast<float>(image->GetWidth());
        h = static_cast<float>(image->GetHeight());
    }
    // The least x and the least y are sought separately, so the pivot need not be near a corner:
    // 3, 9 and 8, 2 give 3.1, 2.1. Without points there is no least value to take, and the pivot
    // falls back to 0, 0.
    if (!pivot && !points.empty()) {
        const auto least = [&](float Corner::*side) {
            return std::ranges::min(points, {}, side).*side + 0.1f;
        };
        pivot = {least(&Corner::x), least(&Corner::y)};
    }
    const FloatPoint middle = pivot.value_or(FloatPoint());
    float x = middle.x;
    float y = middle.y;
    const Fold fold(*this, x, y);
    // What remains is the shift that Fold gave the pivot, and every corner moves by it.
    x -= middle.x;
    y -= middle.y;
    const Argb own = image ? White : GetColor();
    StartShape();
    for (const Corner& point : points) {
        AddCorner(x + point.x, y + point.y, point.color.value_or(own), point.u / w,
                  (h - point.v) / h);
    }
    triangles.assign(indices.begin(), indices.end());
    Paint(image);
}

void Graphics::DrawImageRegionTriangles(Image* image, int sx, int sy, int w, int h) {
    static constexpr std::array<uint32_t, 6> Quad{0, 1, 2, 0, 2, 3};
    const FloatRect part = ToFloat(IntRect{sx, sy, w, h});
    const std::array<Corner, 4> points{{{0, 0, part.x, part.y},
                                        {part.width, 0, part.Right(), part.y},
                                        {part.width, part.height, part.Right(), part.Bottom()},
                                        {0, part.height, part.x, part.Bottom()}}};
    if (Exists(image)) {
        DrawTriangles(image, points, Quad);
    }
}

void Graphics::DrawImageWedge(Image* image, float x, float y, float start, float sweep) {
    if (Exists(image)) {
        image->EnsureLoaded();
        const IntPoint size = image->GetDisplaySize();
        DrawImageRegionWedge(image, 0, 0, size.x, size.y, x, y, start, sweep);
    }
}

void Graphics::DrawImageRegionWedge(Image* image, int sx, int sy, int w, int h, float x, float y,
                                    float start, float sweep) {
    const float length = std::min(std::abs(sweep), 360.0f);
    if (!Exists(image) || length < 0.1f) {
        return;
    }
    if (length == 360) {
        DrawImageRegion(image, sx, sy, w, h, x, y);
        return;
    }
    // A negative sweep is turned into a positive one from its other end: start 30 with sweep -90
    // becomes 300 with length 90. The search for corners below relies on a start that is not
    // negative.
    start = std::fmod(sweep < 0 ? start - length : start, 360.0f);
    start += start < 0 ? 360.0f : 0.0f;

    image->EnsureLoaded();
    const IntPoint display = image->GetDisplaySize();
    const auto halfW = static_cast<float>(w) / 2;
    const auto halfH = static_cast<float>(h) / 2;
    std::array<Corner, 7> fan;  // the middle, both ends and up to four corners between them
    size_t count = 0;
    const auto add = [&](float dx, float dy) {
        const float px = halfW + dx;
        const float py = halfH + dy;
        // Every point gets its place and its texture point from the same offset, so the wedge
        // shows the picture unmoved and only cut.
        fan[count++] = {x + px, y + py,
                        (static_cast<float>(sx) + px) * static_cast<float>(image->GetWidth()) /
                            static_cast<float>(display.x),
                        (static_cast<float>(sy) + py) * static_cast<float>(image->GetHeight()) /
                            static_cast<float>(display.y)};
    };
    const auto addEdgePoint = [&](float angle) {
        const float cosine = DegMath::CosDeg(angle);
        const float sine = DegMath::SinDeg(angle);
        // The distance from the middle to the edge in this direction is the shorter of those to
        // the upright and the level side. With halves 40 and 30, angle 0 reaches 40 and angle 90
        // reaches 30. The lower limit prevents a division by 0.
        const float reach = std::min(halfW / std::max(std::abs(cosine), 1e-6f),
                                     halfH / std::max(std::abs(sine), 1e-6f));
        add(reach * cosine, reach * sine);
    };

    add(0, 0);
    addEdgePoint(start);
    // With halves 40 and 30 this is about 36.9 degrees, which puts the corners at 36.9, 143.1,
    // 216.9 and 323.1.
    const float diagonal = DegMath::AtanDeg(halfH / halfW);
    // The sector can run past 360, so the corners are tried a second time one turn later. From 300
    // to 420 it meets the corner at 323.1 and then the one at 396.9. Rising angles keep the fan in
    // order.
    for (int turn = 0; turn < 2; ++turn) {
        const float full = 360.0f * static_cast<float>(turn);
        const std::array<FloatVector, 4> rectangle{{{halfW, halfH, diagonal},
                                                    {-halfW, halfH, 180 - diagonal},
                                                    {-halfW, -halfH, 180 + diagonal},
                                                    {halfW, -halfH, 360 - diagonal}}};
        for (const FloatVector& point : rectangle) {
            // A corner exactly at either end is left out, for addEdgePoint already supplies it.
            if (point.z + full > start && point.z + full < start + length) {
                add(point.x, point.y);
            }
        }
    }
    addEdgePoint(start + length);

    // Seven points make at most five triangles, all sharing the middle: five points give 0 1 2, 0
    // 2 3 and 0 3 4.
    std::array<uint32_t, 15> indices{};
    for (uint32_t i = 0; i + 2 < count; ++i) {
        indices[i * 3] = 0;
        indices[i * 3 + 1] = i + 1;
        indices[i * 3 + 2] = i + 2;
    }
    // The pivot is given so that transforms act around the region's left top, as for a whole
    // region, and not around the left top of the wedge, which changes with its angles.
    DrawTriangles(image, std::span(fan).first(count), std::span(indices).first((count - 2) * 3),
                  FloatPoint{x, y});
}

}  // namespace heron
