/*
 * Wraps a text at the width of a rectangle in the context's current font and hands the finished
 * lines to the context, which draws them by the anchor.
 */
#include "framework/graphics/text_box.h"

#include "framework/graphics/graphics.h"
#include "framework/graphics/text_source.h"

namespace heron {

void TextBox::Draw(Graphics& g, float x, float y, float w, float h, std::string_view text,
                   Argb color, int gap, Anchor anchor) {
    // The lookup comes first, so that the lines break by the words that are shown.
    const auto layout = DrawSystem::Layout(TextSource::Get().lookup(text), g.GetFont(), w, gap);
    Graphics::TextBlock block;
    block.area = {x, y, w, h};
    block.anchor = anchor.Has(Anchor::Vertical) ? anchor : anchor.Or(Anchor::Middle);
    block.color = color;
    block.staysBelowTop = true;
    g.DrawLayout(*layout, block);
}

}  // namespace heron
