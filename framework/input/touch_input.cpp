/*
 * Converts between screen pixels and a layer's own units, gathers the touch areas that painting
 * announces, and answers which areas the finger is on and which events wait. An area enters the
 * list through Register: at once from AddArea, or later from a TouchAreaTask, when the picture it
 * was drawn into is replayed. PaintLayer sets paintGraphics and empties the fits around Paint, and
 * the canvas sizes depend on both. The queries at the end only read the hits and dispatchEvents.
 */
#include "framework/input/touch_input.h"

#include <algorithm>
#include <utility>

#include "framework/core/maths/math_util.h"
#include "framework/graphics/graphics.h"
#include "framework/input/view_manager.h"
#include "platform/bridge/platform_hooks.h"
#include "platform/bridge/platform_service.h"
#include "platform/engine/screen.h"

namespace heron {

namespace {

// The game's whole canvas, which a layer may have to fit in.
constexpr int FullCanvasWidth = 240;
constexpr int FullCanvasHeight = 280;

}  // namespace

// --- Place ---

int TouchInput::TouchOffsetPixels() const {
    // The display scale is a percentage and divides: with a dpi of 320, the default of -18 gives
    // -18 pixels at 100 and -36 at 50.
    const float percent = PlatformHooks::Get().displayScale();
    constexpr float Dpi = engine::Screen::dpi;
    if (percent == 0) {
        return 0;
    }
    return Truncate(static_cast<float>(touchOffsetY) * 320 / Dpi * 100 / percent);
}

IntPoint TouchInput::ToCanvas(float x, float y) const {
    const double scale = static_cast<double>(scalePercent) / 100;
    if (scale == 0) {
        return {};
    }
    // The corner comes off before the division: with canvas.x at 40 and 200 percent, pixel 100
    // becomes unit 30.
    return {Truncate((x - static_cast<float>(canvas.x)) / scale),
            Truncate((y - static_cast<float>(canvas.y)) / scale)};
}

IntPoint TouchInput::ScreenToCanvas(int x, int y) const {
    return ToCanvas(static_cast<float>(x), static_cast<float>(y + TouchOffsetPixels()));
}

IntPoint TouchInput::CanvasToScreen(int x, int y) const {
    const double scale = static_cast<double>(scalePercent) / 100;
    // ScreenToCanvas adds the touch offset, so it is subtracted here; change both together.
    // Truncation may still lose a fraction on the way there and back.
    return {Truncate(x * scale + canvas.x), Truncate(y * scale + canvas.y) - TouchOffsetPixels()};
}

int TouchInput::LayerSide(int pixels) const {
    // The added hundredth keeps a quotient that float arithmetic leaves just below a whole number,
    // such as 239.9999, from being cut to 239.
    return scalePercent == 0 ? 0
                             : Truncate(static_cast<float>(pixels) * 100 / scalePercent + 0.01f);
}

int TouchInput::CanvasSide(int pixels) const {
    const int side = LayerSide(pixels);
    const float painted = paintGraphics ? paintGraphics->GetFontScale() : scalePercent;
    if (painted == scalePercent || painted == 0) {
        return side;
    }
    // Inside a fit the painter sees more units. A canvas 360 pixels wide at 200 percent has 180
    // units; a fit of 75 sets the font scale to 150, and 180 * 100 / 75 gives 240.
    return Truncate(static_cast<float>(side) * 100 / (painted * 100 / scalePercent));
}

IntInsets TouchInput::GetSafeInsets() const {
    IntInsets insets;
    // Only a canvas that reaches the bottom of the view gets insets.
    if (!PlatformService::IsIPhoneX() ||
        canvas.Bottom() < ViewManager::GetCurrent().GetViewHeight()) {
        return insets;
    }
    const auto edges = PlatformService::GetSafeAreaInsets(0);  // points: left, top, right, bottom
    if (!edges || scalePercent == 0) {
        return insets;
    }
    const auto toUnits = [&](int points) {
        // Negative lengths count as zero. At 200 percent, a left edge of 44 less the margin gives
        // 30 * 300 / 200 = 45 units, while an edge of 10 gives 0.
        return Truncate(static_cast<float>(std::max(points, 0)) * 300 / scalePercent);
    };
    constexpr int Margin = 14;  // what every screen keeps free anyhow
    const int side = PlatformService::GetNotchSide();
    if (side == 3) {
        insets.right = toUnits((*edges)[2] - Margin);
    } else if (side == 1) {
        insets.left = toUnits((*edges)[0] - Margin);
    }
    // The bottom counts only when the screen is wider than high, and in full, without taking off
    // Margin.
    if (engine::Screen::Height() < engine::Screen::Width()) {
        insets.bottom = toUnits((*edges)[3]);
    }
    return insets;
}

// --- Painting ---

void TouchInput::PaintLayer(Graphics& g) {
    struct Painting {
        TouchInput& layer;
        // Tied to a scope so that an error in Paint also resets paintGraphics; CanvasSide would
        // otherwise go on asking a Graphics that may be gone.
        Painting(TouchInput& painted, Graphics& on) : layer(painted) {
            layer.fits.clear();
            layer.paintGraphics = &on;
        }
        ~Painting() {
            layer.fits.clear();
            layer.paintGraphics = nullptr;
        }
    } painting(*this, g);
    Paint(g);
}

void TouchInput::BeginFit(Graphics& g) {
    const int fit = std::min(
        {CanvasWidth() * 100 / FullCanvasWidth, CanvasHeight() * 100 / FullCanvasHeight, 100});
    // Only a real shrinking is stored, together with the scale to go back to. A canvas of 180 by
    // 280 units gives min(75, 100, 100) = 75.
    if (fit < 100) {
        fits.push_back({&g, g.GetFontScale()});
        g.SetFontScale(static_cast<float>(fit) * scalePercent / 100);
    }
}

void TouchInput::EndFit() {
    // With no fit open this does nothing, so it may follow a BeginFit that had no need to shrink.
    if (!fits.empty()) {
        fits.back().graphics->SetFontScale(fits.back().scale);
        fits.pop_back();
    }
}

// --- Areas ---

// An area that was drawn into a picture. It is registered where the player sees it.
class TouchAreaTask : public DrawTask {
  public:
    // The size is read here, so the area's rect must already be measured in the picture; AddArea
    // sets the position afterwards.
    TouchAreaTask(TouchInput& layer, std::shared_ptr<TouchArea> waiting)
        : owner(layer), area(std::move(waiting)), size{area->rect.width, area->rect.height} {}

    void Replay(Graphics& screen, const ImagePlacement& placement) override {
        if (!owner.AreasAccepted()) {
            return;
        }
        const FloatPoint corner = placement.Map(position);
        const float scale = placement.Scale();
        // Each replay registers its own record, since a picture may be shown at several places.
        // The waiting one keeps its values for the next replay.
        const auto copy = owner.areaPool.Obtain();
        *copy = *area;
        // The corner is mapped, while the size is only scaled: a width of 40 at scale 1.5 becomes
        // 60.
        copy->rect = {Truncate(corner.x) + screen.GetOriginX(),
                      Truncate(corner.y) + screen.GetOriginY(),
                      Truncate(static_cast<float>(size.x) * scale),
                      Truncate(static_cast<float>(size.y) * scale)};
        owner.Register(copy);
    }

  private:
    TouchInput& owner;
    const std::shared_ptr<TouchArea> area;
    const IntPoint size;  // in pixels of the picture
};

bool TouchInput::AreasAccepted() const {
    const Graphics* current = Graphics::GetCurrent();
    return keepsAreas || (current && current->IsImmediate() && AreaBlock::count == 0);
}

std::shared_ptr<TouchArea> TouchInput::AddArea(int id, IntRect rect, int sub,
                                               std::shared_ptr<TouchAreaOptions> options) {
    Graphics* current = Graphics::GetCurrent();
    // A layer that keeps areas passes even without a Graphics or during an AreaBlock.
    if (!keepsAreas && (!current || AreaBlock::count > 0)) {
        return nullptr;
    }
    std::shared_ptr<TouchArea> area = areaPool.Obtain();
    area->owner = this;
    area->id = id;
    area->sub = sub;
    area->rect = rect;
    area->options = std::move(options);
    area->ownerNode = ViewHooks::Get().currentNode;
    if (AreasAccepted()) {
        Register(area);
        return area;
    }
    // Here the layer does not keep areas, so the check above has proved that current is set; it
    // just does not paint immediately.
    const FloatRect units = ToFloat(rect);
    const FloatRect placed = current->TransformRect(
        units.x - static_cast<float>(current->GetOriginX()),
        units.y - static_cast<float>(current->GetOriginY()), units.width, units.height);
    // Must come before the task is made, because its constructor copies this size.
    area->rect.width = Truncate(placed.width);
    area->rect.height = Truncate(placed.height);
    auto task = std::make_unique<TouchAreaTask>(*this, area);
    task->position = {placed.x, placed.y};
    current->GetTasks().Add(std::move(task));
    return area;
}

void TouchInput::Register(const std::shared_ptr<TouchArea>& area) {
    // A refused area is left out of the list, yet AddArea still returns it.
    if (AcceptArea(*area)) {
        areas.push_back(area);
    }
}

void TouchInput::ClearAreas() {
    // A request to retain holds for one call and is used up here.
    if (std::exchange(retainsAreas, false)) {
        return;
    }
    constexpr int OnlyHere = 2;  // the pool and the list
    // Taken by reference, since a copy would raise the use count and the test for OnlyHere would
    // fail.
    for (const std::shared_ptr<TouchArea>& area : areas) {
        // An area that somebody else still holds keeps its options, though it leaves the list
        // below.
        if (!area->isKept && area.use_count() == OnlyHere && area->options) {
            if (area->options.use_count() == OnlyHere) {
                area->options->Reset();  // a handler may hold a window
            }
            area->options = nullptr;
        }
    }
    std::erase_if(areas, [](const auto& area) { return !area->isKept; });
}

std::shared_ptr<TouchArea> TouchInput::FindArea(int id, int sub) const {
    // With duplicates, the one registered first is found.
    const auto found = std::ranges::find_if(
        areas, [&](const auto& area) { return area->id == id && area->sub == sub; });
    return found == areas.end() ? nullptr : *found;
}

std::shared_ptr<TouchArea> TouchInput::FindAreaById(int id) const {
    const auto found =
        std::ranges::find_if(areas, [&](const auto& area) { return area->id == id; });
    return found == areas.end() ? nullptr : *found;
}

// --- What the finger does ---

TouchInput::Hit* TouchInput::FindHit(Hits& hits, int64_t key) {
    // The pointer leads into the vector and is good only until hits are added or removed.
    const auto found = std::ranges::find(hits, key, &Hit::key);
    return found == hits.end() ? nullptr : &*found;
}

bool TouchInput::HasKey(const Hits& hits, int64_t key) {
    return std::ranges::find(hits, key, &Hit::key) != hits.end();
}

bool TouchInput::HasId(const Hits& hits, int id) {
    return std::ranges::any_of(hits, [&](const Hit& hit) {
        // Elements may use the same id, so the node stored by AddArea must also be the current
        // one.
        return hit.area->id == id && hit.area->ownerNode == ViewHooks::Get().currentNode;
    });
}

bool TouchInput::IsActive(int id, int sub) const {
    return HasKey(activeHits, TouchArea::Key(id, sub));
}

bool TouchInput::IsActiveId(int id) const {
    return HasId(activeHits, id);
}

bool TouchInput::IsPressed(int id, int sub) const {
    return HasKey(pressedHits, TouchArea::Key(id, sub));
}

bool TouchInput::IsPressedId(int id) const {
    return HasId(pressedHits, id);
}

namespace {

template <class Matches>
std::vector<TouchEvent> Select(const std::vector<TouchEvent>& events, std::optional<TouchCode> code,
                               Matches matches) {
    std::vector<TouchEvent> selected;
    std::ranges::copy_if(events, std::back_inserter(selected), [&](const TouchEvent& event) {
        // Events without an area are passed over, and an empty code lets every code through. The
        // order stays as it was.
        return event.area && (!code || event.code == code) && matches(*event.area);
    });
    return selected;
}

}  // namespace

std::vector<TouchEvent> TouchInput::EventsForId(int id, std::optional<TouchCode> code) const {
    return Select(dispatchEvents, code, [&](const TouchArea& area) { return area.id == id; });
}

std::vector<TouchEvent> TouchInput::EventsForKey(int id, int sub,
                                                 std::optional<TouchCode> code) const {
    return Select(dispatchEvents, code,
                  [&](const TouchArea& area) { return area.id == id && area.sub == sub; });
}

std::vector<TouchEvent> TouchInput::EventsForFlags(uint32_t flags,
                                                   std::optional<TouchCode> code) const {
    return Select(dispatchEvents, code, [&](const TouchArea& area) { return area.HasFlag(flags); });
}

std::optional<TouchEvent> TouchInput::First(const std::vector<TouchEvent>& events) {
    return events.empty() ? std::nullopt : std::optional(events.front());
}

void TouchInput::AddListener(std::weak_ptr<const TouchOwner> owner, Filter filter) {
    // The weak pointer does not keep the owner alive.
    listeners.push_back({std::move(owner), std::move(filter)});
}

void TouchInput::RemoveListeners(const TouchOwner& owner) {
    // Call this while a shared pointer still holds the owner: after that lock() gives null, which
    // matches no object.
    std::erase_if(listeners,
                  [&](const Listener& listener) { return listener.owner.lock().get() == &owner; });
}

}  // namespace heron
