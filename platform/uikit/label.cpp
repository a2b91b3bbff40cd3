#include "platform/uikit/label.h"

namespace uikit {

void Label::Draw(Painter& painter) {
    const auto fits = [&](const Font& tried) {
        if (lines == 1) {
            return tried.TextWidth(text) <= frame.width;
        }
        const float height = Painter::TextHeight(text, tried, frame.width);
        return height <= frame.height &&
               (lines == 0 ||
                height < (static_cast<float>(lines) + 0.5f) * Painter::LineHeight(tried));
    };
    Font fitting = font;
    while (!fits(fitting) && fitting.size > font.size / 2) {
        fitting.size -= 0.5f;
    }
    const float height =
        lines == 1 ? Painter::LineHeight(fitting) : Painter::TextHeight(text, fitting, frame.width);
    painter.Text({0, (frame.height - height) / 2, frame.width, height}, text, fitting, color, align,
                 lines);
}

}  // namespace uikit
