#include "platform/uikit/scroll_view.h"

#include <algorithm>

namespace uikit {

namespace {

constexpr float BarWidth = 4;

}  // namespace

void ScrollView::ScrollTo(float wanted) {
    offset = std::clamp(wanted, 0.0f, std::max(ContentHeight() - frame.height, 0.0f));
}

void ScrollView::Draw(Painter& painter) {
    ScrollTo(offset);
    painter.PushOrigin({0, -offset});
    DrawContent(painter);
    painter.PopOrigin();

    const float content = ContentHeight();
    if (content > frame.height) {
        const float length = std::max(frame.height * frame.height / content, 16.0f);
        const float top = (frame.height - length) * offset / (content - frame.height);
        const float left = frame.width - BarWidth - 2 * borderWidth;
        painter.FillRound({left, top, BarWidth, length}, BarWidth / 2, LightWood);
    }
}

bool ScrollView::Pointer(const Touch& touch) {
    constexpr float Notch = 40;  // points
    using engine::PointerAction;
    if (touch.action == PointerAction::Wheel) {
        ScrollTo(offset - touch.wheel * Notch);
    } else if (touch.action != PointerAction::Up) {
        ScrollTo(offset - drag.Follow(touch));
    } else if (drag.IsTap()) {
        Tap({touch.at.x, touch.at.y + offset});
    }
    return true;
}

Rect TextView::Place() const {
    const float left = align == Align::Center ? 2 * BarWidth : 0;
    return {left, 0, frame.width - left - 2 * BarWidth, 0};
}

float TextView::ContentHeight() const {
    return Painter::TextHeight(text, font, Place().width);
}

void TextView::DrawContent(Painter& painter) const {
    painter.Text(Place(), text, font, color, align);
}

}  // namespace uikit
