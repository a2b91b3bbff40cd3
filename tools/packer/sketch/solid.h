#pragma once

#include <array>
#include <vector>

#include "tools/packer/sketch/bitmap.h"
#include "tools/packer/sketch/palette.h"

namespace heron {

// Things made of turned and sawn wood, seen as on the map: u runs down right, v down left, z up.
// One unit is one pixel to the side on the ground and one pixel in height, so a cell of the map is
// 30 x 30 units. A point (u, v, z) lies at (u - v, (u + v) / 2 - z) on the picture.
struct Point3 {
    double u = 0;
    double v = 0;
    double z = 0;
};

// Turns, tilts and moves what is built: applied to a point, then to the next outer placement.
class Placement {
  public:
    static Placement Move(Point3 by);
    static Placement Turn(double degrees, double u, double v);         // about an upright axis
    static Placement Tilt(double degrees, Point3 about, bool alongU);  // about a level axis

    Placement Inside(const Placement& outer) const;  // this one first, then the outer one
    Point3 Apply(Point3 point) const;
    Point3 Rotate(Point3 direction) const;
    Point3 Undo(Point3 point) const;
    Point3 UndoRotation(Point3 direction) const;

  private:
    std::array<Point3, 3> rows = {Point3{1, 0, 0}, Point3{0, 1, 0}, Point3{0, 0, 1}};
    Point3 offset;
};

// A turned piece: rings from the bottom up, each with its height above the piece's foot.
struct Ring {
    double height;
    double radius;
};

// A model is built piece by piece and then painted once. Nearer pieces hide what is behind them,
// whatever the order in which they were added.
class SolidModel {
  public:
    Placement placement;  // for all pieces that are added next
    Material material{};

    void AddBlock(Point3 corner, Point3 size);
    void AddTurned(Point3 foot, std::vector<Ring> rings);
    void AddEgg(Point3 centre, Point3 radii);

    // A board sawn along the outline, which lies in the plane of `first` and `second`, and grows by
    // `thickness` along the axis that is left. Axes: 0 u, 1 v, 2 z.
    struct OutlinePoint {
        double first;
        double second;
    };
    void AddBoard(Point3 corner, int thicknessAxis, double thickness,
                  std::vector<OutlinePoint> outline);

    enum class Edges { None, Outside };

    // Paints the model with its origin at (x, y). Outlines run outside of each piece's shape, where
    // it stands before nothing or before something well behind it.
    void Paint(Bitmap& target, double x, double y, Edges edges) const;

  private:
    struct Hit {
        double depth = 0;  // larger is nearer
        Point3 normal;
    };
    struct Piece {
        enum class Shape { Block, Turned, Egg, Board } shape;
        Placement placement;
        Material material;
        Point3 at;
        Point3 size;
        std::vector<Ring> rings;
        std::vector<OutlinePoint> outline;
        int axis = 2;
    };
    static void Cross(const Piece& piece, Point3 from, Point3 along, std::vector<Hit>& hits);
    static void CrossBlock(const Piece& piece, Point3 from, Point3 along, std::vector<Hit>& hits);
    static void CrossTurned(const Piece& piece, Point3 from, Point3 along, std::vector<Hit>& hits);
    static void CrossEgg(const Piece& piece, Point3 from, Point3 along, std::vector<Hit>& hits);
    static void CrossBoard(const Piece& piece, Point3 from, Point3 along, std::vector<Hit>& hits);

    std::vector<Piece> pieces;
};

}  // namespace heron
