#include "platform/uikit/button.h"

#include <algorithm>

#include "platform/uikit/modal_view.h"

namespace uikit {

void Button::Press() {
    const std::shared_ptr<View> self = shared_from_this();  // the action may remove it
    for (std::shared_ptr<View> view = Superview(); view; view = view->Superview()) {
        const auto asking = std::dynamic_pointer_cast<ModalView>(view);
        if (asking && asking->question) {
            asking->question->answer = title;
        }
    }
    if (action) {
        const std::function<void()> run = action;
        run();
    }
}

void Button::Draw(Painter& painter) {
    if (image) {
        painter.Image(Bounds(), *image);
    } else {
        constexpr float Margin = 4;
        const std::string& shown = caption.empty() ? title : caption;
        const float room = frame.width - 2 * Margin;
        Font fitting = font;
        fitting.size =
            std::min(font.size, font.size * room / std::max(font.TextWidth(shown), 1.0f));
        const float top = (frame.height - Painter::LineHeight(fitting)) / 2;
        painter.Text({Margin, top, room, frame.height}, shown, fitting, titleColor, Align::Center,
                     1);
    }
    if (isHeld) {
        painter.FillRound(Bounds(), cornerRadius, {Ink.r, Ink.g, Ink.b, 60});
    }
}

bool Button::Pointer(const Touch& touch) {
    using engine::PointerAction;
    if (touch.action == PointerAction::Wheel || touch.action == PointerAction::Hover) {
        return false;
    }
    const bool isInside = Bounds().Contains(touch.at);
    const bool isPressed = touch.action == PointerAction::Up && isHeld && isInside;
    isHeld = touch.action != PointerAction::Up && isInside;
    if (isPressed) {
        Press();
    }
    return true;
}

std::shared_ptr<Button> MakePlaque(const std::string& title, int tag) {
    auto plaque = std::make_shared<Button>();
    plaque->title = title;
    plaque->tag = tag;
    plaque->frame.height = 44;
    plaque->cornerRadius = 8;
    plaque->borderWidth = 1.5f;
    plaque->borderColor = Ink;
    plaque->backgroundColor = PaleWood;
    return plaque;
}

}  // namespace uikit
