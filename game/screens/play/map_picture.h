#pragma once

#include "framework/graphics/mesh/offscreen_layer.h"
#include "game/screens/play/map_painter.h"
#include "game/screens/play/map_scene.h"
#include "game/screens/play/people_order.h"

namespace heron {

// The picture of the part of the shop that is seen, a pixel of the map being a pixel of it. It is
// painted before the window is, at most once for each Show.
class MapPicture {
  public:
    explicit MapPicture(const ScreenContext& itsContext);

    void Show(const IntRect& newView, MapMarks newMarks);
    void Show(const IntRect& newView) { Show(newView, MapMarks(marks)); }

    CellPos TouchedAt(IntPoint point) { return FindTouched(Scene(view), buckets, point); }

    // Its left top corner is that of the view. Texts and balloons wait in it and are painted sharp
    // wherever it is drawn.
    Image& GetImage() const { return *layer.GetImage(); }

  private:
    MapScene Scene(const IntRect& area) const {
        return {context.world, context.pictures, marks, area};
    }
    void KeepGround();
    void PaintGround(Graphics& g);
    bool Paint(Graphics& g);
    void PaintThings(Graphics& g);
    void PaintPeopleThrough(Graphics& g) const;

    const ScreenContext context;
    MapPainter painter{context};
    MapBuckets buckets;
    MapMarks marks;
    IntRect view;
    bool isShown = true;  // nothing has changed since it was painted
    uint32_t updates = 0;

    // The ground stays as it is for a while. It reaches farther than the view.
    struct GroundLook {
        int32_t season = -1;
        int32_t revision = -1;  // of the map
        int32_t lightOutside = 0;
        int32_t lightInside = 0;

        bool operator==(const GroundLook&) const = default;
    };
    IntRect groundArea;
    GroundLook groundLook;

    // Emptied and filled anew for each picture; they keep their memory.
    MapLayer ground;
    MapLayer things;
    MapLayer overheads;
    PeopleOrder order;

    OffscreenLayer layer;  // last: it calls the others
};

}  // namespace heron
