#include "framework/graphics/draw_system.h"

#include "framework/graphics/graphics.h"

namespace heron {

namespace {

TextLayoutCache& Cache() {
    static TextLayoutCache cache;
    return cache;
}

}  // namespace

TextSettings& DrawSystem::Settings() {
    static TextSettings settings;
    return settings;
}

std::shared_ptr<const TextLayout> DrawSystem::Layout(std::string_view text, const Font& font,
                                                     float width, int gap) {
    return Cache().Get(text, {font.Shown(), width, gap, Settings().richText});
}

float DrawSystem::Width(std::string_view text, const Font& font) {
    if (text.find_first_of("<\n") != std::string_view::npos) {
        return Layout(text, font, 0, 0)->width;
    }
    const Font shown = font.Shown();
    return FontFamily::Current().Width(text, shown.GetStyle()) *
           static_cast<float>(shown.GetPixelSize());
}

void DrawSystem::DrawLayout(Graphics& g, std::string_view text, Argb color, Anchor anchor, float x,
                            float y, float width, int gap) {
    const auto layout = Layout(text, g.GetFont(), width, gap);
    g.DrawLayout(*layout, {{x, y, width, 0}, anchor, color});
}

void DrawSystem::ClearCache() {
    Cache().Clear();
}

}  // namespace heron
