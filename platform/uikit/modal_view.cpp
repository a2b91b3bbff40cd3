#include "platform/uikit/modal_view.h"

#include <algorithm>

#include "platform/uikit/button.h"

namespace uikit {

void ModalView::DrawFrame(Painter& painter) const {
    constexpr float Board = 7;
    const auto board = [&](float width, Color color) {
        painter.FillRound(frame.Inset(-width), cornerRadius + width, color);
    };
    board(Board + 1.5f, Ink);
    board(Board, DarkWood);
    painter.StrokeRound(frame.Inset(1 - Board), cornerRadius + Board - 1, 1.5f, Wood);
    board(1.5f, Ink);
}

bool ModalView::Key(const engine::KeyPress& press) {
    if (View::Key(press) || !press.down || press.repeat) {
        return true;
    }
    const std::vector<std::shared_ptr<Button>> buttons = Buttons();
    if (press.key == engine::KeyCode::Escape) {
        PressSafe();
    } else if (!buttons.empty() && (press.key == engine::KeyCode::Return ||
                                    press.key == engine::KeyCode::KeypadEnter)) {
        buttons.back()->Press();
    }
    return true;
}

std::vector<std::shared_ptr<Button>> ModalView::Buttons() {
    std::vector<std::shared_ptr<Button>> buttons;
    Collect(shared_from_this(), buttons);
    return buttons;
}

void ModalView::PressSafe() {
    for (const std::shared_ptr<Button>& button : Buttons()) {
        if (button->tag == safeTag) {
            button->Press();
            return;
        }
    }
}

}  // namespace uikit
