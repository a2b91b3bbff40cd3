#include "tools/packer/sketch/solid.h"

#include <algorithm>
#include <cmath>
#include <utility>

namespace heron {

namespace {

constexpr double Pi = 3.14159265358979323846;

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

double& Axis(Point3& point, int axis) {
    return axis == 0 ? point.u : axis == 1 ? point.v : point.z;
}
double Axis(const Point3& point, int axis) {
    return axis == 0 ? point.u : axis == 1 ? point.v : point.z;
}

// Both roots of a x^2 + b x + c, or none.
int Roots(double a, double b, double c, std::array<double, 2>& roots) {
    if (std::abs(a) < 1e-9) {
        roots[0] = std::abs(b) < 1e-9 ? 0 : -c / b;
        return std::abs(b) < 1e-9 ? 0 : 1;
    }
    const double inner = b * b - 4 * a * c;
    if (inner < 0) {
        return 0;
    }
    roots = {(-b - std::sqrt(inner)) / (2 * a), (-b + std::sqrt(inner)) / (2 * a)};
    return 2;
}

Color8 Tone(const Material& material, Point3 normal) {
    const double length = std::sqrt(Dot(normal, normal));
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
    turn.offset = pivot - turn.Apply(pivot);
    return turn;
}

Placement Placement::Tilt(double degrees, Point3 about, bool alongU) {
    Placement tilt;
    const double c = std::cos(degrees * Pi / 180);
    const double s = std::sin(degrees * Pi / 180);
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
    return rows[0] * d.u + rows[1] * d.v + rows[2] * d.z;
}
Point3 Placement::Undo(Point3 point) const {
    return UndoRotation(point - offset);
}

void SolidModel::AddBlock(Point3 corner, Point3 size) {
    pieces.push_back({Piece::Shape::Block, placement, material, corner, size, {}, {}, 2});
}

void SolidModel::AddTurned(Point3 foot, std::vector<Ring> rings) {
    pieces.push_back(
        {Piece::Shape::Turned, placement, material, foot, {}, std::move(rings), {}, 2});
}

void SolidModel::AddEgg(Point3 centre, Point3 radii) {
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

// Every point where the line from + depth * along goes through the piece's surface.
void SolidModel::Cross(const Piece& piece, Point3 from, Point3 along, std::vector<Hit>& hits) {
    const Point3 p = from - piece.at;
    std::array<double, 2> roots{};
    const auto normalOf = [](int axis, double way) {
        Point3 normal;
        Axis(normal, axis) = way;
        return normal;
    };

    if (piece.shape == Piece::Shape::Block) {
        for (int axis = 0; axis < 3; axis++) {
            const double speed = Axis(along, axis);
            for (const double side : {0.0, Axis(piece.size, axis)}) {
                const double depth = (side - Axis(p, axis)) / speed;
                const Point3 at = p + along * depth;
                bool inside = std::abs(speed) > 1e-9;
                for (int other = 0; other < 3; other++) {
                    inside = inside &&
                             (other == axis ||
                              (Axis(at, other) >= 0 && Axis(at, other) <= Axis(piece.size, other)));
                }
                if (inside) {
                    hits.push_back({depth, normalOf(axis, side == 0 ? -1 : 1)});
                }
            }
        }
    } else if (piece.shape == Piece::Shape::Egg) {
        const Point3 scale{1 / piece.size.u, 1 / piece.size.v, 1 / piece.size.z};
        const Point3 q{p.u * scale.u, p.v * scale.v, p.z * scale.z};
        const Point3 d{along.u * scale.u, along.v * scale.v, along.z * scale.z};
        const int count = Roots(Dot(d, d), 2 * Dot(q, d), Dot(q, q) - 1, roots);
        for (int i = 0; i < count; i++) {
            const Point3 at = q + d * roots[i];
            hits.push_back({roots[i], {at.u * scale.u, at.v * scale.v, at.z * scale.z}});
        }
    } else if (piece.shape == Piece::Shape::Turned) {
        for (size_t i = 0; i < piece.rings.size(); i++) {
            const Ring& ring = piece.rings[i];
            const bool ends = i == 0 || i + 1 == piece.rings.size();
            if (ends && std::abs(along.z) > 1e-9) {
                const double depth = (ring.height - p.z) / along.z;
                const Point3 at = p + along * depth;
                if (at.u * at.u + at.v * at.v <= ring.radius * ring.radius) {
                    hits.push_back({depth, {0, 0, i == 0 ? -1.0 : 1.0}});
                }
            }
            if (i + 1 == piece.rings.size()) {
                break;
            }
            const Ring& next = piece.rings[i + 1];
            const double height = next.height - ring.height;
            if (height < 1e-9) {  // a step: a level ring between two radii
                const double depth = (ring.height - p.z) / along.z;
                const Point3 at = p + along * depth;
                const double distance = std::hypot(at.u, at.v);
                if (distance <= std::max(ring.radius, next.radius) &&
                    distance >= std::min(ring.radius, next.radius)) {
                    hits.push_back({depth, {0, 0, ring.radius > next.radius ? 1.0 : -1.0}});
                }
                continue;
            }
            const double slope = (next.radius - ring.radius) / height;
            const double start = ring.radius + slope * (p.z - ring.height);
            const double grow = slope * along.z;
            const int count = Roots(along.u * along.u + along.v * along.v - grow * grow,
                                    2 * (p.u * along.u + p.v * along.v - start * grow),
                                    p.u * p.u + p.v * p.v - start * start, roots);
            for (int k = 0; k < count; k++) {
                const Point3 at = p + along * roots[k];
                if (at.z >= ring.height && at.z <= next.height && start + grow * roots[k] >= 0) {
                    const double around = std::max(std::hypot(at.u, at.v), 1e-9);
                    hits.push_back({roots[k], {at.u / around, at.v / around, -slope}});
                }
            }
        }
    } else {
        const int third = piece.axis;
        const int first = third == 0 ? 1 : 0;
        const int second = third == 2 ? 1 : 2;
        const auto& outline = piece.outline;
        const auto inside = [&](double a, double b) {
            bool odd = false;
            for (size_t i = 0, j = outline.size() - 1; i < outline.size(); j = i++) {
                if ((outline[i].second > b) != (outline[j].second > b) &&
                    a < outline[i].first + (b - outline[i].second) *
                                               (outline[j].first - outline[i].first) /
                                               (outline[j].second - outline[i].second)) {
                    odd = !odd;
                }
            }
            return odd;
        };
        for (const double side : {0.0, piece.size.u}) {
            const double depth = (side - Axis(p, third)) / Axis(along, third);
            const Point3 at = p + along * depth;
            if (std::abs(Axis(along, third)) > 1e-9 && inside(Axis(at, first), Axis(at, second))) {
                hits.push_back({depth, normalOf(third, side == 0 ? -1 : 1)});
            }
        }
        double area = 0;
        for (size_t i = 0, j = outline.size() - 1; i < outline.size(); j = i++) {
            area += outline[j].first * outline[i].second - outline[i].first * outline[j].second;
        }
        for (size_t i = 0, j = outline.size() - 1; i < outline.size(); j = i++) {
            const double da = outline[i].first - outline[j].first;
            const double db = outline[i].second - outline[j].second;
            const double speed = Axis(along, first) * db - Axis(along, second) * da;
            if (std::abs(speed) < 1e-9) {
                continue;
            }
            const double a = Axis(p, first) - outline[j].first;
            const double b = Axis(p, second) - outline[j].second;
            const double depth = -(a * db - b * da) / speed;
            const Point3 at = p + along * depth;
            const double part = ((Axis(at, first) - outline[j].first) * da +
                                 (Axis(at, second) - outline[j].second) * db) /
                                (da * da + db * db);
            if (part >= 0 && part <= 1 && Axis(at, third) >= 0 && Axis(at, third) <= piece.size.u) {
                Point3 normal;
                Axis(normal, first) = area > 0 ? db : -db;
                Axis(normal, second) = area > 0 ? -da : da;
                hits.push_back({depth, normal});
            }
        }
    }
}

void SolidModel::Paint(Bitmap& target, double x, double y, Edges edges) const {
    struct Seen {
        double depth = -1e9;
        const Piece* piece = nullptr;
    };
    const int width = target.Width() + 2;  // with a rim, so that outlines at the border are right
    const int height = target.Height() + 2;
    std::vector<Seen> seen(static_cast<size_t>(width) * height);
    const auto at = [&](int column, int row) -> Seen& {
        return seen[static_cast<size_t>(row + 1) * width + column + 1];
    };
    const auto nearness = [&](int column, int row) { return 3 * at(column, row).depth + 2 * row; };

    std::vector<Hit> hits;
    const Point3 toEye{1, 1, 1};
    for (int row = -1; row <= target.Height(); row++) {
        for (int column = -1; column <= target.Width(); column++) {
            const double across = column + 0.5 - x;
            const double down = row + 0.5 - y;
            const Point3 from{down + across / 2, down - across / 2, 0};
            Seen& pixel = at(column, row);
            Point3 normal;
            for (const Piece& piece : pieces) {
                hits.clear();
                Cross(piece, piece.placement.Undo(from), piece.placement.UndoRotation(toEye), hits);
                for (const Hit& hit : hits) {
                    if (hit.depth > pixel.depth) {
                        pixel = {hit.depth, &piece};
                        normal = piece.placement.Rotate(hit.normal);
                    }
                }
            }
            if (pixel.piece) {
                Put(target, column, row, Tone(pixel.piece->material, normal));
            }
        }
    }
    if (edges == Edges::None) {
        return;
    }
    for (int row = 0; row < target.Height(); row++) {
        for (int column = 0; column < target.Width(); column++) {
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
