#pragma once

#include "game/screens/play/map_picture.h"

namespace heron {

// The part of the shop that the player sees: where he looks, how large it is, and the picture of
// it. It lies below the status bar and fills the rest of the canvas.
//
// Three kinds of places meet here: points of the canvas, where the finger is; points of the map, in
// pixels of its pictures; and cells.
class MapView {
  public:
    explicit MapView(const ScreenContext& itsContext);

    static constexpr int Top = 24;  // the status bar's height
    IntRect Frame() const;          // on the canvas
    // Of it, what no panel covers while the player builds. Then the map's lowest cells come there.
    IntRect FreeFrame() const;
    void SetBuilding(bool builds);  // afterwards he has the cursor where he looks

    // In percent: at 100 a pixel of the map is one unit of the canvas. A new zoom keeps the middle.
    int MinZoom() const;
    static constexpr int MaxZoom = 200;
    int Zoom() const { return zoom; }
    void SetZoom(int percent);
    // The nearest zoom at which a pixel of the map is a whole number of pixels of the window. At
    // others digits and faces crumble; for when the fingers lift.
    int SharpZoom() const;
    // So many of these larger; what is at this place stays there.
    void ZoomAbout(IntPoint canvasPoint, int steps);

    // What is seen, in pixels of the map. It does not leave what there is to see. Scrolling puts
    // the cursor into the middle.
    IntRect Visible() const;
    void ScrollTo(IntPoint corner);
    IntPoint Middle() const;
    // Looks at a point and puts the cursor there. Near the map's edge that is not the middle.
    void CenterView(IntPoint point);

    // What the player points at, in pixels of the map; see StateWord::ViewX. A save keeps it.
    IntPoint Cursor() const;
    void SetCursor(IntPoint point);
    IntPoint OnMap(IntPoint point) const;  // the nearest point where it may stand
    bool IsSeen(IntPoint point) const;     // in the free frame
    CellPos CursorCell() const { return context.world.map.cells.SeenAt(Cursor()); }
    IntPoint PointOf(CellPos cell) const;  // its middle, where it is seen

    CellPos TouchedAt(IntPoint point) { return picture.TouchedAt(point); }  // see FindTouched

    IntPoint ToMap(IntPoint canvasPoint) const;
    FloatRect ToPicture(const IntRect& canvasArea) const;  // see MapMarks::panels
    IntPoint ToCanvas(IntPoint mapPoint) const;

    // The play screen tells at the end of each of its updates what to mark. While it does not,
    // since another window lies over it, the picture stays as it is.
    void Update(MapMarks marks);
    void Draw(Graphics& g) const;
    void FollowWindow();  // it has another size: the middle stays

  private:
    float UnitsPerPixel() const;
    int ZoomNear(int pixels) const;
    void ScrollAtNewZoom(IntPoint corner);

    const ScreenContext context;
    bool isBuilding = false;
    int chosenZoom = 100;  // by the player
    int zoom = 100;        // in this window
    IntPoint scroll;       // left top of what is seen
    IntPoint seenMiddle;   // of it, at the last update
    MapPicture picture{context};
};

}  // namespace heron
