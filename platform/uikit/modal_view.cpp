#include "platform/uikit/modal_view.h"

#include <utility>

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
    switch (press.key) {
        case engine::KeyCode::Escape:
            PressSafe();
            break;
        case engine::KeyCode::Return:
        case engine::KeyCode::KeypadEnter:
            if (const auto buttons = Buttons(); chosen < buttons.size()) {
                buttons[buttons.size() - 1 - chosen]->Press();
            }
            break;
        case engine::KeyCode::LeftArrow:
        case engine::KeyCode::UpArrow:
            ChooseButton(1);
            break;
        case engine::KeyCode::RightArrow:
        case engine::KeyCode::DownArrow:
            ChooseButton(-1);
            break;
        default:
            break;
    }
    return true;
}

// The chosen one shines, and the one before looks like all others again.
void ModalView::ChooseButton(int step) {
    const std::vector<std::shared_ptr<Button>> buttons = Buttons();
    const size_t next = chosen + static_cast<size_t>(step);  // before the first: a huge number
    if (next >= buttons.size()) {
        return;
    }
    Color& color = buttons[buttons.size() - 1 - next]->backgroundColor;
    buttons[buttons.size() - 1 - chosen]->backgroundColor = std::exchange(color, Sun);
    chosen = next;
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
