#pragma once

#include <array>
#include <functional>
#include <memory>
#include <optional>
#include <vector>

#include "framework/core/maths/geometry_values.h"
#include "framework/input/record_pool.h"
#include "framework/input/touch_event.h"
#include "framework/input/touch_snapshot.h"
#include "framework/input/view_hooks.h"
#include "platform/engine/key_code.h"

namespace heron {

class Graphics;

// A layer of the screen that reacts to fingers. It has its own place and scale; whoever draws on it
// registers areas, and gets events for what the finger does there.
//
// The areas painted in one frame are tried in the next. A host (TouchInputHost) leads all layers
// through the frame together. Everything belongs to the main thread.
class TouchInput {
  public:
    TouchInput() = default;
    virtual ~TouchInput() = default;
    TouchInput(const TouchInput&) = delete;
    TouchInput& operator=(const TouchInput&) = delete;

    // --- Place: where the layer lies and how large its units are ---

    IntRect canvas;            // pixels of the screen
    float scalePercent = 100;  // pixels to 100 units

    // Touches count higher up by so many points, since fingertips cover what they point at.
    int touchOffsetY = -18;
    int TouchOffsetPixels() const;

    IntPoint ScreenToCanvas(int x, int y) const;
    IntPoint CanvasToScreen(int x, int y) const;

    IntRect LayerRect() const { return {0, 0, LayerSide(canvas.width), LayerSide(canvas.height)}; }
    // In units, as the one who is painting sees them.
    virtual int CanvasWidth() const { return CanvasSide(canvas.width); }
    virtual int CanvasHeight() const { return CanvasSide(canvas.height); }

    // What a notch and the like take away at the edges, in units. Zeros on all other devices.
    IntInsets GetSafeInsets() const;

    // --- Painting ---

    virtual void BeforePaint(Graphics&) {}
    virtual void Paint(Graphics&) {}
    virtual void AfterPaint(Graphics&) {}
    void PaintLayer(Graphics& g);  // Paint, with the fits taken back on every way out

    // Shrinks what follows so that the game's whole canvas fits into this layer.
    void BeginFit(Graphics& g);
    void EndFit();
    bool IsFitActive() const { return !fits.empty(); }

    // --- Areas ---

    // For the window's own drawing. An area that is drawn into a picture waits there, and is
    // registered when the picture comes to the screen. Null when nobody paints, unless the layer
    // keeps areas: then it takes each at once, whoever paints.
    std::shared_ptr<TouchArea> AddArea(int id, IntRect rect, int sub = 0,
                                       std::shared_ptr<TouchAreaOptions> options = nullptr);
    void SetKeepAreas(bool keep) { keepsAreas = keep; }
    bool AreasAccepted() const;
    void ClearAreas();                           // but for those that are kept
    void RetainAreas() { retainsAreas = true; }  // all of them, once
    const std::vector<std::shared_ptr<TouchArea>>& GetAreas() const { return areas; }
    std::shared_ptr<TouchArea> FindArea(int id, int sub) const;
    std::shared_ptr<TouchArea> FindAreaById(int id) const;

    // While one lives, nobody registers areas.
    class AreaBlock {
      public:
        AreaBlock() { ++count; }
        ~AreaBlock() { --count; }
        AreaBlock(const AreaBlock&) = delete;
        AreaBlock& operator=(const AreaBlock&) = delete;

      private:
        friend class TouchInput;
        static inline int count = 0;
    };

    // --- What the finger does ---

    static constexpr int TapRadius = 15;  // units that a finger may stray and still tap

    bool IsActive(int id, int sub) const;   // it is on this area
    bool IsActiveId(int id) const;          // on one of this kind, of the element now painted
    bool IsPressed(int id, int sub) const;  // and it went down there
    bool IsPressedId(int id) const;
    bool IsHeld() const { return held; }  // it is down, wherever

    // While `owner` is the top window, its filter sees each event first; false swallows it. The one
    // added last counts.
    using Filter = std::function<bool(const TouchEvent&)>;
    void AddListener(std::weak_ptr<const TouchOwner> owner, Filter filter);
    void RemoveListeners(const TouchOwner& owner);

    // --- For the host, once a frame and in this order ---

    virtual void OnRawTouch(const TouchSnapshot& snapshot);  // comes at any time
    // Tells it at once, with the area that lies highest there; it may be none.
    void OnWheel(IntPoint pixel, int notches);
    virtual void OnRawKey(engine::KeyCode) {}  // went down; also one that the game does not know
    virtual void OnKeyBits(uint32_t /*mask*/, bool /*areDown*/) {}  // keys of the game; see Keys
    virtual void BeginFrame();
    virtual bool ProcessArea(const std::shared_ptr<TouchArea>& area);  // true: took the touch
    virtual void Update();                                             // delivers the events
    void EndCycle();  // when the frame was broken off; Update does it by itself
    void SkipFrames() { skipFrames = 2; }  // ignores the finger for so many frames

    // --- Events of this frame that wait for their turn ---

    std::vector<TouchEvent> EventsForId(int id, std::optional<TouchCode> code = {}) const;
    std::vector<TouchEvent> EventsForKey(int id, int sub, std::optional<TouchCode> code = {}) const;
    std::vector<TouchEvent> EventsForFlags(uint32_t flags,
                                           std::optional<TouchCode> code = {}) const;
    // Only the first of them.
    std::optional<TouchEvent> FirstEventForId(int id, std::optional<TouchCode> code = {}) const {
        return First(EventsForId(id, code));
    }
    std::optional<TouchEvent> FirstEventForKey(int id, int sub,
                                               std::optional<TouchCode> code = {}) const {
        return First(EventsForKey(id, sub, code));
    }
    std::optional<TouchEvent> FirstEventForFlags(uint32_t flags,
                                                 std::optional<TouchCode> code = {}) const {
        return First(EventsForFlags(flags, code));
    }

  protected:
    virtual void OnEvent(const TouchEvent&) {}
    virtual bool AcceptArea(const TouchArea&) const { return true; }

  private:
    friend class TouchAreaTask;

    // An area that the finger is on, or was pressed on.
    struct Hit {
        int64_t key;
        float pressX, pressY;
        float originX, originY;  // from where whole cells are counted
        std::shared_ptr<TouchArea> area;
    };
    using Hits = std::vector<Hit>;

    struct Finger {
        int x = 0, y = 0;
        int id = -1;
    };

    int LayerSide(int pixels) const;
    int CanvasSide(int pixels) const;
    IntPoint ToCanvas(float x, float y) const;
    IntPoint ToCanvas(const TouchFrame& frame) const {
        return ToCanvas(frame.first.x, frame.first.y);
    }
    void Register(const std::shared_ptr<TouchArea>& area);

    void FeedFrame(const TouchFrame& frame);
    void FollowFingers(const TouchFrame& frame);
    int FingerDistance() const;

    void CancelLostHits(Hits& hits);
    void AddEvent(TouchCode code, const std::shared_ptr<TouchArea>& area, int dx = 0, int dy = 0);
    void Press(const std::shared_ptr<TouchArea>& area);
    void TouchDown(const std::shared_ptr<TouchArea>& area, IntPoint at);
    void TouchUp(const std::shared_ptr<TouchArea>& area, IntPoint at);
    void TouchMove(const std::shared_ptr<TouchArea>& area, IntPoint at);
    void MovePressed(const std::shared_ptr<TouchArea>& area, Hit& hit, IntPoint at);
    void AddPinch(const std::shared_ptr<TouchArea>& area, size_t firstEvent);
    bool StartsIn(const TouchArea& area) const;

    void CompleteEvents();
    void AddActiveEvents(size_t firstEvent);
    void StampEvents();
    Filter FindFilter();
    void DeliverEvents();
    void ReleaseCapture();

    static std::optional<TouchEvent> First(const std::vector<TouchEvent>& events);
    static Hit* FindHit(Hits& hits, int64_t key);
    static bool HasKey(const Hits& hits, int64_t key);
    static bool HasId(const Hits& hits, int id);

    RecordPool<TouchArea> areaPool;
    std::vector<std::shared_ptr<TouchArea>> areas;  // of the last painting
    bool retainsAreas = false;
    bool keepsAreas = false;

    TouchFrame startFrame, currentFrame;  // the first and the last one since the cycle before
    TouchFrame previousFrame;             // of the cycle before
    std::vector<TouchFrame> queue;        // came during a cycle
    size_t queued = 0;
    bool queueing = false;

    Hits pressedHits, activeHits;
    std::vector<TouchEvent> dispatchEvents;  // to deliver in this cycle
    std::vector<TouchEvent> frameEvents;     // made by the areas of this cycle
    std::optional<int> capturedId;           // of the area that took the press
    bool releaseCapture = false;
    bool held = false;
    int skipFrames = 0;

    std::array<Finger, 2> fingers;
    std::array<IntPoint, 2> pinchStart{};
    bool pinchStarted = false;  // and no area has heard of it yet
    int pinchDelta = 0;         // pixels by which the fingers went apart

    struct Listener {
        std::weak_ptr<const TouchOwner> owner;
        Filter filter;
    };
    std::vector<Listener> listeners;

    struct Fit {
        Graphics* graphics;
        float scale;
    };
    std::vector<Fit> fits;
    Graphics* paintGraphics = nullptr;  // during Paint
};

}  // namespace heron
