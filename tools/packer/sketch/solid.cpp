/*
 * Paints solid models by sending a line towards the eye through the centre of each pixel. The Add
 * methods store pieces with a copy of the current placement and material, so both must be set
 * before a piece is added. Paint carries the line back into each piece's own coordinates, where
 * Cross collects the hits with the surface, and keeps the one nearest to the eye. Its normal
 * chooses the tone. A second pass compares the stored depths of neighbouring pixels and draws the
 * outlines.
 */
#include "tools/packer/sketch/solid.h"

#include <algorithm>
#include <cmath>
#include <utility>

namespace heron {

namespace {

constexpr double Pi = 3.14159265358979323846;
// What is smaller counts as zero, mostly before a division: speeds, the height between two rings,
// the leading factor of an equation.
constexpr double Nothing = 1e-9;

// Neighbouring pixels whose distances to the eye differ by less are not parted by an outline. Along
// a level face it differs by 2 from row to row, behind a step of height h by 3h.
constexpr double OutlineStep = 8;

Point3 operator+(Point3 a, Point3 b) {
    return {a.u + b.u, a.v + b.v, a.z + b.z};
}
Point3 operator-(Point3 a, Point3 b) {
    return {a.u - b.u, a.v - b.v, a.z - b.z};
}
Point3 operator*(Point3 a, double by) {
    return {a.u * by, a.v * by, a.z * by};
}
double Dot(Point3 a, Point3 b) {
    return a.u * b.u + a.v * b.v + a.z * b.z;
}

// Axes by number let the Cross methods treat u, v and z alike. This overload is for writing a
// coordinate, the next one for reading.
double& Axis(Point3& point, int axis) {
    return axis == 0 ? point.u : axis == 1 ? point.v : point.z;
}
double Axis(const Point3& point, int axis) {
    return axis == 0 ? point.u : axis == 1 ? point.v : point.z;
}

// Both roots of a x^2 + b x + c, or none.
int Roots(double a, double b, double c, std::array<double, 2>& roots) {
    // Without the square term the equation is a straight one with a single root, or with none if b
    // vanishes too. A line parallel to the side of a cone leads here.
    if (std::abs(a) < Nothing) {
        roots[0] = std::abs(b) < Nothing ? 0 : -c / b;
        return std::abs(b) < Nothing ? 0 : 1;
    }
    const double inner = b * b - 4 * a * c;
    if (inner < 0) {
        return 0;
    }
    // The first root is the larger one when a is negative, so callers must not count on their
    // order. A line that just touches gives the same root twice.
    roots = {(-b - std::sqrt(inner)) / (2 * a), (-b + std::sqrt(inner)) / (2 * a)};
    return 2;
}

Color8 Tone(const Material& material, Point3 normal) {
    const double length = std::sqrt(Dot(normal, normal));
    // Dividing by the length lets normals have any length but zero. A face that looks up gets 1
    // and is light, one towards v gets 0.55 and is middle, one towards u gets 0.1 and is dark.
    const double light = (normal.z + 0.55 * normal.v + 0.1 * normal.u) / length;
    return light > 0.82 ? material.light : light > 0.3 ? material.middle : material.dark;
}

}  // namespace

Placement Placement::Move(Point3 by) {
    Placement placement;
    placement.offset = by;
    return placement;
}

Placement Placement::Turn(double degrees, double u, double v) {
    Placement turn;
    const double c = std::cos(degrees * Pi / 180);
    const double s = std::sin(degrees * Pi / 180);
    turn.rows = {Point3{c, -s, 0}, Point3{s, c, 0}, Point3{0, 0, 1}};
    const Point3 pivot{u, v, 0};
    // The offset is still zero while Apply runs, so this is exactly what brings the pivot back to
    // its place. Turning by 90 degrees about (10, 0) takes the pivot to (0, 10), and the offset
    // (10, -10) returns it.
    turn.offset = pivot - turn.Apply(pivot);
    return turn;
}

Placement Placement::Tilt(double degrees, Point3 about, bool alongU) {
    Placement tilt;
    const double c = std::cos(degrees * Pi / 180);
    const double s = std::sin(degrees * Pi / 180);
    // With positive degrees the side towards +v rises if the axis runs along u, otherwise the side
    // towards +u.
    if (alongU) {
        tilt.rows = {Point3{1, 0, 0}, Point3{0, c, -s}, Point3{0, s, c}};
    } else {
        tilt.rows = {Point3{c, 0, -s}, Point3{0, 1, 0}, Point3{s, 0, c}};
    }
    tilt.offset = about - tilt.Apply(about);
    return tilt;
}

Placement Placement::Inside(const Placement& outer) const {
    Placement both;
    // The product of both rotations: each entry is a row of the outer one times a column of this
    // one. Swapping them would apply the outer placement first.
    const std::array<Point3, 3> columns = {Point3{rows[0].u, rows[1].u, rows[2].u},
                                           Point3{rows[0].v, rows[1].v, rows[2].v},
                                           Point3{rows[0].z, rows[1].z, rows[2].z}};
    for (int i = 0; i < 3; i++) {
        both.rows[i] = {Dot(outer.rows[i], columns[0]), Dot(outer.rows[i], columns[1]),
                        Dot(outer.rows[i], columns[2])};
    }
    both.offset = outer.Apply(offset);
    return both;
}

Point3 Placement::Rotate(Point3 d) const {
    return {Dot(rows[0], d), Dot(rows[1], d), Dot(rows[2], d)};
}
Point3 Placement::Apply(Point3 point) const {
    return Rotate(point) + offset;
}
Point3 Placement::UndoRotation(Point3 d) const {
    // For a rotation the transposed matrix is the inverse. This holds only while the rows are at
    // right angles and of length 1, so a placement that scales would need another way back.
    return rows[0] * d.u + rows[1] * d.v + rows[2] * d.z;
}
Point3 Placement::Undo(Point3 point) const {
    // The offset was added last and has to come off first.
    return UndoRotation(point - offset);
}

void SolidModel::AddBlock(Point3 corner, Point3 size) {
    // The final 2 only fills the axis, which boards alone use.
    pieces.push_back({Piece::Shape::Block, placement, material, corner, size, {}, {}, 2});
}

void SolidModel::AddTurned(Point3 foot, std::vector<Ring> rings) {
    // There must be at least one ring, as CrossTurned reads the first and the last unasked.
    // Heights should not fall from one ring to the next.
    pieces.push_back(
        {Piece::Shape::Turned, placement, material, foot, {}, std::move(rings), {}, 2});
}

void SolidModel::AddEgg(Point3 centre, Point3 radii) {
    // The radii travel in the size field, and none may be 0 because CrossEgg divides by them.
    pieces.push_back({Piece::Shape::Egg, placement, material, centre, radii, {}, {}, 2});
}

void SolidModel::AddBoard(Point3 corner, int thicknessAxis, double thickness,
                          std::vector<OutlinePoint> outline) {
    pieces.push_back({Piece::Shape::Board,
                      placement,
                      material,
                      corner,
                      {thickness, 0, 0},
                      {},
                      std::move(outline),
                      thicknessAxis});
}

namespace {

Point3 Facing(int axis, double way) {
    Point3 normal;
    Axis(normal, axis) = way;
    return normal;
}

}  // namespace

// Each of these finds where the line p + depth * along, counted from the piece's corner, foot or
// centre, goes through its surface.

void SolidModel::CrossBlock(const Piece& piece, Point3 p, Point3 along, std::vector<Hit>& hits) {
    const auto within = [&](Point3 at, int axis) {
        return Axis(at, axis) >= 0 && Axis(at, axis) <= Axis(piece.size, axis);
    };
    for (int axis = 0; axis < 3; axis++) {
        const double speed = Axis(along, axis);
        if (std::abs(speed) < Nothing) {
            continue;
        }
        for (const double side : {0.0, Axis(piece.size, axis)}) {
            const double depth = (side - Axis(p, axis)) / speed;
            const Point3 at = p + along * depth;
            // Only the two other axes are tested, as rounding could push the point just off the
            // face it was computed for. In a block of 10 x 10 x 10 a line from (2, 3, 0) along (1,
            // 1, 1) reaches u = 10 at (10, 11, 8), which is outside, but v = 10 at (9, 10, 7),
            // which is a hit.
            if (within(at, (axis + 1) % 3) && within(at, (axis + 2) % 3)) {
                hits.push_back({depth, Facing(axis, side == 0 ? -1 : 1)});
            }
        }
    }
}

void SolidModel::CrossEgg(const Piece& piece, Point3 p, Point3 along, std::vector<Hit>& hits) {
    // Dividing by the radii turns the egg into a ball of radius 1. The line is scaled with it, so
    // the depths remain those of the unscaled line.
    const Point3 scale{1 / piece.size.u, 1 / piece.size.v, 1 / piece.size.z};
    const Point3 q{p.u * scale.u, p.v * scale.v, p.z * scale.z};
    const Point3 d{along.u * scale.u, along.v * scale.v, along.z * scale.z};
    std::array<double, 2> roots{};
    const int count = Roots(Dot(d, d), 2 * Dot(q, d), Dot(q, q) - 1, roots);
    for (int i = 0; i < count; i++) {
        const Point3 at = q + d * roots[i];
        // The normal needs the scale a second time. With radii 4, 4, 2 the ball's point (0.6, 0,
        // 0.8) gives (0.15, 0, 0.4), which looks more upwards, as a flattened egg does.
        hits.push_back({roots[i], {at.u * scale.u, at.v * scale.v, at.z * scale.z}});
    }
}

void SolidModel::CrossTurned(const Piece& piece, Point3 p, Point3 along, std::vector<Hit>& hits) {
    // Level faces: the ends, and steps between two radii at one height.
    const auto level = [&](double height, double inner, double outer, double way) {
        const double depth = (height - p.z) / along.z;
        const Point3 at = p + along * depth;
        const double distance = std::hypot(at.u, at.v);
        // A level line has no usable depth after the division above, and the first condition drops
        // it.
        if (std::abs(along.z) > Nothing && distance >= inner && distance <= outer) {
            hits.push_back({depth, {0, 0, way}});
        }
    };
    const std::vector<Ring>& rings = piece.rings;
    level(rings.front().height, 0, rings.front().radius, -1);
    level(rings.back().height, 0, rings.back().radius, 1);

    for (size_t i = 0; i + 1 < rings.size(); i++) {
        const Ring& low = rings[i];
        const Ring& high = rings[i + 1];
        const double height = high.height - low.height;
        // Two rings at one height make a ledge between their radii. Going from radius 10 to 6 it
        // looks up, from 6 to 10 down.
        if (height < Nothing) {
            level(low.height, std::min(low.radius, high.radius), std::max(low.radius, high.radius),
                  low.radius > high.radius ? 1 : -1);
            continue;
        }
        // Along the line the cone's radius is start + grow * depth.
        const double slope = (high.radius - low.radius) / height;
        const double start = low.radius + slope * (p.z - low.height);
        const double grow = slope * along.z;
        std::array<double, 2> roots{};
        // Sets the squared distance from the axis equal to the squared radius of the cone, both at
        // the same depth, and sorts by powers of depth.
        const int count = Roots(along.u * along.u + along.v * along.v - grow * grow,
                                2 * (p.u * along.u + p.v * along.v - start * grow),
                                p.u * p.u + p.v * p.v - start * start, roots);
        for (int k = 0; k < count; k++) {
            const Point3 at = p + along * roots[k];
            // Squaring also lets in the mirrored cone beyond the tip, where the radius is
            // negative. The height keeps the hit between the two rings.
            if (at.z >= low.height && at.z <= high.height && start + grow * roots[k] >= 0) {
                const double around = std::max(std::hypot(at.u, at.v), Nothing);
                // A piece that narrows upwards has a negative slope, so its side looks partly up:
                // from radius 10 to 5 over a height of 10 the z part is 0.5.
                hits.push_back({roots[k], {at.u / around, at.v / around, -slope}});
            }
        }
    }
}

void SolidModel::CrossBoard(const Piece& piece, Point3 p, Point3 along, std::vector<Hit>& hits) {
    const int third = piece.axis;
    const int first = third == 0 ? 1 : 0;
    const int second = third == 2 ? 1 : 2;
    const double thickness = piece.size.u;
    const std::vector<OutlinePoint>& outline = piece.outline;
    double area = 0;
    for (size_t i = 0, j = outline.size() - 1; i < outline.size(); j = i++) {
        // Twice the area of the outline, of which only the sign matters below. It is positive when
        // the corners run from the first axis towards the second, and it lets them be listed
        // either way round.
        area += outline[j].first * outline[i].second - outline[i].first * outline[j].second;
    }

    const auto inside = [&](Point3 at) {
        const double a = Axis(at, first);
        const double b = Axis(at, second);
        bool odd = false;
        for (size_t i = 0, j = outline.size() - 1; i < outline.size(); j = i++) {
            const OutlinePoint& one = outline[i];
            const OutlinePoint& other = outline[j];
            // Counts the edges to one side of the point, and an odd count means inside, so hollow
            // outlines work too. Level edges never reach the division.
            if ((one.second > b) != (other.second > b) &&
                a < one.first + (b - one.second) * (other.first - one.first) /
                                    (other.second - one.second)) {
                odd = !odd;
            }
        }
        return odd;
    };
    for (const double side : {0.0, thickness}) {
        const double depth = (side - Axis(p, third)) / Axis(along, third);
        if (std::abs(Axis(along, third)) > Nothing && inside(p + along * depth)) {
            hits.push_back({depth, Facing(third, side == 0 ? -1 : 1)});
        }
    }

    for (size_t i = 0, j = outline.size() - 1; i < outline.size(); j = i++) {
        const double da = outline[i].first - outline[j].first;
        const double db = outline[i].second - outline[j].second;
        // Zero when the line runs along this edge's wall. Two equal corners in a row also give
        // zero and are skipped here, before the division by the squared length of the edge.
        const double speed = Axis(along, first) * db - Axis(along, second) * da;
        if (std::abs(speed) < Nothing) {
            continue;
        }
        const double depth = ((Axis(p, second) - outline[j].second) * da -
                              (Axis(p, first) - outline[j].first) * db) /
                             speed;
        const Point3 at = p + along * depth;
        // How far along the edge the hit lies, from 0 at corner j to 1 at corner i.
        const double part = ((Axis(at, first) - outline[j].first) * da +
                             (Axis(at, second) - outline[j].second) * db) /
                            (da * da + db * db);
        if (part >= 0 && part <= 1 && Axis(at, third) >= 0 && Axis(at, third) <= thickness) {
            // The edge turned by a right angle, pointing outwards. An edge from (0, 0) to (4, 0)
            // in an outline of positive area gives (0, -4), away from the inside.
            Point3 normal = Facing(first, area > 0 ? db : -db);
            Axis(normal, second) = area > 0 ? -da : da;
            hits.push_back({depth, normal});
        }
    }
}

void SolidModel::Cross(const Piece& piece, Point3 from, Point3 along, std::vector<Hit>& hits) {
    const Point3 p = from - piece.at;
    switch (piece.shape) {
        case Piece::Shape::Block:
            return CrossBlock(piece, p, along, hits);
        case Piece::Shape::Egg:
            return CrossEgg(piece, p, along, hits);
        case Piece::Shape::Turned:
            return CrossTurned(piece, p, along, hits);
        case Piece::Shape::Board:
            return CrossBoard(piece, p, along, hits);
    }
}

void SolidModel::Paint(Bitmap& target, double x, double y, Edges edges) const {
    struct Seen {
        // Far behind any model of sensible size, so the first hit replaces it and a pixel without
        // a piece is outlined next to any piece.
        double depth = -1e9;
        const Piece* piece = nullptr;
    };
    const int width = target.Width() + 2;  // with a rim, so that outlines at the border are right
    const int height = target.Height() + 2;
    std::vector<Seen> seen(static_cast<size_t>(width) * height);
    const auto at = [&](int column, int row) -> Seen& {
        return seen[static_cast<size_t>(row + 1) * width + column + 1];
    };
    // The seen point has u + v + z = 3 * depth + 2 * down. The row stands in for down, as the
    // difference is the same for all pixels and drops out when two are compared.
    const auto nearness = [&](int column, int row) { return 3 * at(column, row).depth + 2 * row; };

    std::vector<Hit> hits;
    // A step along this direction doesn't move a point on the picture: 1 - 1 to the side and (1 +
    // 1) / 2 - 1 down.
    const Point3 toEye{1, 1, 1};
    for (int row = -1; row <= target.Height(); row++) {
        for (int column = -1; column <= target.Width(); column++) {
            const double across = column + 0.5 - x;
            const double down = row + 0.5 - y;
            // The point at height 0 that is seen at this pixel. For 4 across and 3 down it is (5,
            // 1, 0): 5 - 1 = 4 and (5 + 1) / 2 = 3.
            const Point3 from{down + across / 2, down - across / 2, 0};
            Seen& pixel = at(column, row);
            Point3 normal;
            for (const Piece& piece : pieces) {
                hits.clear();
                // Start and direction are taken back by the same placement, so a depth means the
                // same for every piece and can be compared.
                Cross(piece, piece.placement.Undo(from), piece.placement.UndoRotation(toEye), hits);
                for (const Hit& hit : hits) {
                    // At equal depth the piece that was added first stays.
                    if (hit.depth > pixel.depth) {
                        pixel = {hit.depth, &piece};
                        normal = piece.placement.Rotate(hit.normal);
                    }
                }
            }
            if (pixel.piece) {
                // The rim's pixels come through here as well, so Put must be able to take
                // positions outside of the bitmap.
                Put(target, column, row, Tone(pixel.piece->material, normal));
            }
        }
    }
    if (edges == Edges::None) {
        return;
    }
    // Needs the depths of all neighbours and therefore a pass of its own. It reads only them, not
    // the bitmap, so outlines don't cause further outlines.
    for (int row = 0; row < target.Height(); row++) {
        for (int column = 0; column < target.Width(); column++) {
            // The farther pixel takes the outline, in the colour of its nearest neighbour, as each
            // find raises the limit. Beside a level top 3 units above level ground the difference
            // is 9, enough for an outline; at 2 units it is 6.
            double limit = nearness(column, row) + OutlineStep;
            const Piece* nearest = nullptr;
            for (const auto& [dx, dy] : {std::pair{-1, 0}, {1, 0}, {0, -1}, {0, 1}}) {
                const double next = nearness(column + dx, row + dy);
                if (next > limit) {
                    limit = next;
                    nearest = at(column + dx, row + dy).piece;
                }
            }
            if (nearest) {
                Put(target, column, row, nearest->material.outline);
            }
        }
    }
}

}  // namespace heron
