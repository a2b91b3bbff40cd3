#include "platform/uikit/picker_view.h"

#include <algorithm>
#include <cmath>

namespace uikit {

void PickerView::SelectRow(int row) {
    place = row >= 0 && row < static_cast<int>(rows.size()) ? static_cast<float>(row) : -1;
}

int PickerView::SelectedRow() const {
    return static_cast<int>(std::floor(place + 0.5f));
}

// A person who turns the list always ends on a row.
void PickerView::Turn(float toPlace) {
    if (!rows.empty()) {
        place = std::clamp(toPlace, 0.0f, static_cast<float>(rows.size() - 1));
    }
}

void PickerView::Draw(Painter& painter) {
    const float middle = (frame.height - rowHeight) / 2;
    painter.FillRound({8, middle, frame.width - 16, rowHeight}, 8, PaleWood);
    painter.StrokeRound({8, middle, frame.width - 16, rowHeight}, 8, 1.5f, LightWood);
    for (size_t i = 0; i < rows.size(); ++i) {
        const float away = static_cast<float>(i) - place;
        const float top = middle + away * rowHeight;
        if (top <= -rowHeight || top >= frame.height) {
            continue;
        }
        const bool isSelected = static_cast<int>(i) == SelectedRow();
        const Font font = isSelected ? Font::BoldSystem(20) : Font::System(17);
        const float line = Painter::LineHeight(font);
        painter.Text({20, top + (rowHeight - line) / 2, frame.width - 40, line}, rows[i], font,
                     isSelected ? Ink : Wood, Align::Center, 1);
    }
}

bool PickerView::Pointer(const Touch& touch) {
    using engine::PointerAction;
    const auto nearest = [](float row) { return std::floor(row + 0.5f); };
    if (touch.action == PointerAction::Wheel) {
        Turn(nearest(place) - (touch.wheel > 0 ? 1.0f : -1.0f));
    } else if (touch.action == PointerAction::Up) {
        const float rowsAway = (touch.at.y - frame.height / 2) / rowHeight;
        Turn(nearest(drag.IsTap() ? place + rowsAway : place));
    } else if (const float way = drag.Follow(touch); way != 0) {
        Turn(place - way / rowHeight);
    }
    return true;
}

bool PickerView::Key(const engine::KeyPress& press) {
    const bool isUp = press.key == engine::KeyCode::UpArrow;
    if (!isUp && press.key != engine::KeyCode::DownArrow) {
        return false;
    }
    if (press.down) {
        Turn(place + (isUp ? -1.0f : 1.0f));
    }
    return true;
}

}  // namespace uikit
