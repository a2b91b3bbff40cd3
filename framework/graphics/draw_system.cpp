/*
 * Measures and draws texts through one shared cache of layouts. The cache key holds the text, the
 * font as shown, the width, the gap and whether tags count, so a change in one of these leads to
 * another layout.
 */
#include "framework/graphics/draw_system.h"

#include <vector>

#include "framework/graphics/graphics.h"

namespace heron {

namespace {

TextLayoutCache& Cache() {
    static TextLayoutCache cache;
    return cache;
}

// Each thread has its own stack, so a push on one does not change how another reads tags.
thread_local std::vector<bool> pushedRichText;

}  // namespace

TextSettings& DrawSystem::Settings() {
    static TextSettings settings;
    return settings;
}

bool DrawSystem::IsRichText() {
    return pushedRichText.empty() ? Settings().richText : pushedRichText.back();
}

void DrawSystem::PushRichText(bool on) {
    pushedRichText.push_back(on);
}

bool DrawSystem::PopRichText() {
    // Read before the pop; with an empty stack this is the general setting and nothing is removed.
    const bool before = IsRichText();
    if (!pushedRichText.empty()) {
        pushedRichText.pop_back();
    }
    return before;
}

std::shared_ptr<const TextLayout> DrawSystem::Layout(std::string_view text, const Font& font,
                                                     float width, int gap) {
    return Cache().Get(text, {font.Shown(), width, gap, IsRichText()});
}

float DrawSystem::Width(std::string_view text, const Font& font) {
    // Without "<" or a line feed there is neither a tag nor a second line, so the line is measured
    // directly and the cache stays out of it.
    if (text.find_first_of("<\n") != std::string_view::npos) {
        return Layout(text, font, 0, 0)->width;
    }
    return font.Shown().LineWidth(text);
}

void DrawSystem::DrawLayout(Graphics& g, std::string_view text, Argb color, Anchor anchor, float x,
                            float y, float width, int gap) {
    // Holding the shared pointer keeps the layout alive while it is drawn, even if the cache lets
    // go of it.
    const auto layout = Layout(text, g.GetFont(), width, gap);
    g.DrawLayout(*layout, {{x, y, width, 0}, anchor, color});
}

void DrawSystem::ClearCache() {
    Cache().Clear();
}

}  // namespace heron
