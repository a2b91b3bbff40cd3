#include "platform/uikit/view.h"

#include <algorithm>

namespace uikit {

namespace {

// Lets the views take something, topmost first. They may come and go meanwhile.
template <class Offer>
bool OfferToAll(std::vector<std::shared_ptr<View>> views, Offer offer) {
    return std::any_of(views.rbegin(), views.rend(), [&](const std::shared_ptr<View>& view) {
        return !view->hidden && offer(*view);
    });
}

}  // namespace

void View::SetCenter(Point center) {
    frame.x = center.x - frame.width / 2;
    frame.y = center.y - frame.height / 2;
}

Point View::Origin() const {
    const std::shared_ptr<View> outer = Superview();
    const Point origin = outer ? outer->Origin() : Point{};
    return {origin.x + frame.x, origin.y + frame.y};
}

void View::AddSubview(const std::shared_ptr<View>& view) {
    view->RemoveFromSuperview();
    const auto above = std::find_if(subviews.begin(), subviews.end(), [&](const auto& other) {
        return other->GetLevel() > view->GetLevel();
    });
    subviews.insert(above, view);
    view->superview = shared_from_this();
}

void View::RemoveFromSuperview() {
    const std::shared_ptr<View> self = shared_from_this();
    if (const std::shared_ptr<View> outer = Superview()) {
        std::erase(outer->subviews, self);
    }
    superview.reset();
}

std::shared_ptr<View> View::ViewWithTag(int wanted) {
    if (tag == wanted) {
        return shared_from_this();
    }
    for (const std::shared_ptr<View>& view : subviews) {
        if (auto found = view->ViewWithTag(wanted)) {
            return found;
        }
    }
    return nullptr;
}

std::shared_ptr<View> View::HitTest(Point at) {
    if (hidden || !Bounds().Contains(at)) {
        return nullptr;
    }
    for (auto view = subviews.rbegin(); view != subviews.rend(); ++view) {
        const Rect& place = (*view)->frame;
        if (auto found = (*view)->HitTest({at.x - place.x, at.y - place.y})) {
            return found;
        }
    }
    return shared_from_this();
}

void View::Paint(Painter& painter) {
    if (hidden) {
        return;
    }
    painter.PushOrigin({frame.x, frame.y});
    if (backgroundColor.a > 0) {
        painter.FillRound(Bounds(), cornerRadius, backgroundColor);
    }
    if (clipsToBounds) {
        painter.PushClip(Bounds(), cornerRadius);
    }
    Draw(painter);
    for (const std::shared_ptr<View>& view : subviews) {
        view->Paint(painter);
    }
    if (clipsToBounds) {
        painter.PopClip();
    }
    if (borderWidth > 0) {
        painter.StrokeRound(Bounds(), cornerRadius, borderWidth, borderColor);
    }
    painter.PopOrigin();
}

bool View::Key(const engine::KeyPress& press) {
    return OfferToAll(subviews, [&](View& view) { return view.Key(press); });
}

bool View::Text(const engine::TypedText& typed) {
    return OfferToAll(subviews, [&](View& view) { return view.Text(typed); });
}

}  // namespace uikit
