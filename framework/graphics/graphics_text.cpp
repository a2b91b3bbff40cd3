/*
 * Draws texts, either as one line or as a layout of runs. Both ways place the text by its anchor
 * and end in PaintText, which applies the matrix and the blend settings and then paints at once or
 * records a task. ReplayText sends such a task through PaintText again with a new placement. Edges
 * are painted before letters throughout, so that letters stay on top. Single lines in native fonts
 * are drawn as pictures from TextImageCache instead.
 */
#include <algorithm>
#include <charconv>
#include <cmath>

#include "framework/core/program/debug_log.h"
#include "framework/core/text/string_util.h"
#include "framework/graphics/graphics.h"
#include "framework/graphics/painting_record.h"
#include "framework/graphics/text_image_cache.h"
#include "framework/graphics/text_source.h"

namespace heron {

namespace {

// Tags count only while rich text is on, and line breaks only when a line spacing is set. Other
// texts take the shorter way of one line.
bool NeedsLayout(std::string_view text) {
    const TextSettings& settings = DrawSystem::Settings();
    return (DrawSystem::IsRichText() && text.find('<') != std::string_view::npos) ||
           (settings.lineSpacing != 0 && text.find('\n') != std::string_view::npos);
}

// Moves a text as its style says. Smaller letters stay in the middle of the line that is placed by
// its top.
void Place(const TextStyle& style, const Font& font, const Font& shown, Anchor& anchor, float& x,
           float& y) {
    // The moves and the anchor of a style apply for languages other than index 0; an anchor of -1
    // keeps the caller's.
    if (TextSource::Get().languageIndex() != 0) {
        x = style.x.Apply(x);
        y = style.y.Apply(y);
        anchor = style.anchor == -1 ? anchor : anchor.Merge(Anchor(style.anchor));
    }
    if (style.size == -1 && !anchor.Has(Anchor::Middle | Anchor::Bottom)) {
        // A font of 20 shown at 16 moves down by 2.
        y += static_cast<float>(font.GetPixelSize() - shown.GetPixelSize()) * 0.5f;
    }
}

// 0 at the start of a group of anchor bits, 1 at its end.
float Part(Anchor anchor, int half, int whole) {
    // The whole bit wins if both are set.
    return anchor.Has(whole) ? 1.0f : anchor.Has(half) ? 0.5f : 0.0f;
}

// The look of a text before the canvas scale; an outline colour of 0 is none.
TextLook MakeLook(FontStyle style, int size, Argb color, Argb outline) {
    const TextSettings& settings = DrawSystem::Settings();
    TextLook look;
    look.style = style;
    look.size = static_cast<float>(size);
    look.color = color;
    look.edge = {outline == 0 ? TextEdge::Kind::None : TextEdge::Kind::Outline, outline};
    look.edgeWidth = settings.outlineWidth;
    look.edgeRings = settings.outlinePasses + 1;
    return look;
}

}  // namespace

void Graphics::DrawString(const TextStyle& style, int64_t value, Anchor anchor, float x, float y) {
    // The longest value, the lowest int64_t, takes 20 characters with its sign, so to_chars always
    // has room. It writes no closing zero; the view ends where the digits end.
    std::array<char, 24> digits{};
    const auto end = std::to_chars(digits.data(), digits.data() + digits.size(), value).ptr;
    DrawString(style, std::string_view(digits.data(), end), anchor, x, y);
}

void Graphics::DrawStringColored(const TextStyle& style, std::string_view text, Anchor anchor,
                                 Argb textColor, float x, float y) {
    // DrawString takes its colour from the current setting, so that is changed for the call and
    // put back.
    const Argb saved = GetColor();
    SetColor(textColor);
    DrawString(style, text, anchor, x, y);
    SetColor(saved);
}

// The style is a copy, so the caller's own keeps its outline colour.
void Graphics::DrawStringOutlined(TextStyle style, std::string_view text, Anchor anchor,
                                  Argb outline, float x, float y) {
    style.outlineColor = outline;
    DrawString(style, text, anchor, x, y);
}

void Graphics::DrawString(const TextStyle& style, std::string_view text, Anchor anchor, float x,
                          float y) {
    text = TextSource::Get().lookup(text);
    anchor = anchor.bits == 0 ? Anchor() : anchor;
    // Decided after the lookup, because the text found there may have tags or line breaks that the
    // given one has not.
    if (NeedsLayout(text)) {
        const int gap = DrawSystem::Settings().lineSpacing;
        const auto layout = DrawSystem::Layout(text, GetFont(), 0, gap);
        DrawLayout(*layout, {{x, y}, anchor, GetColor(), style.outlineColor});
        return;
    }

    const Font shown = GetFont().Shown(style);
    // Has to come before the lines below, which read the position and the anchor it may change.
    Place(style, GetFont(), shown, anchor, x, y);

    const Fold fold(*this, x, y);
    if (anchor.Has(Anchor::Centre | Anchor::Right)) {
        x -= shown.LineWidth(text) * Part(anchor, Anchor::Centre, Anchor::Right);
    }
    const bool isPlacedByTop = !anchor.Has(Anchor::Middle | Anchor::Bottom);
    // Placed by its top, the line moves down by the font's offset. A font of 20 pixels moves up by
    // 10 for the middle and by 20 for the bottom.
    y -= isPlacedByTop ? -shown.GetLineOffset()
                       : static_cast<float>(shown.GetPixelSize()) *
                             Part(anchor, Anchor::Middle, Anchor::Bottom);

    const TextLook look =
        MakeLook(shown.GetStyle(), shown.GetPixelSize(), GetColor(), style.outlineColor);
    // Native text paints edge and letters in one call. It is left to immediate drawing; otherwise
    // PaintText records the text.
    if (shown.IsNativeText() && IsImmediate()) {
        PaintNativeText(text, look, {x, y});
    } else {
        PaintText(text, look, {x, y}, true);
        PaintText(text, look, {x, y}, false);
    }
}

void Graphics::DrawLayoutStringOutlined(TextStyle style, std::string_view text, Anchor anchor,
                                        Argb outline, float x, float y, float width) {
    style.outlineColor = outline;
    DrawLayoutString(style, text, anchor, x, y, width);
}

void Graphics::DrawLayoutString(const TextStyle& style, std::string_view text, Anchor anchor,
                                float x, float y, float width) {
    // Without a vertical part in the anchor, the block is centred on y.
    anchor = anchor.Has(Anchor::Vertical) ? anchor : anchor.Or(Anchor::Middle);
    const Font shown = GetFont().Shown(style);
    Place(style, GetFont(), shown, anchor, x, y);
    const auto layout = DrawSystem::Layout(TextSource::Get().lookup(text), shown, width,
                                           DrawSystem::Settings().lineSpacing);
    // The area has height 0, so y is the line the block is placed by: a layout 60 high with a
    // middle anchor starts 30 above it.
    DrawLayout(*layout, {{x, y, width, 0}, anchor, GetColor(), style.outlineColor});
}

void Graphics::DrawLayout(const TextLayout& layout, const TextBlock& block) {
    float x = block.area.x;
    float y = block.area.y;
    const Fold fold(*this, x, y);
    const float room = block.area.height - static_cast<float>(layout.height);
    const float down = Part(block.anchor, Anchor::Middle, Anchor::Bottom);
    // An area 100 high with a layout of 60 leaves 40, so a middle anchor moves the text down by
    // 20. A layout that is too high gets negative room and rises above the area, unless the block
    // is to stay below its top.
    y += (block.staysBelowTop ? std::max(room, 0.0f) : room) * down;

    const float across = Part(block.anchor, Anchor::Centre, Anchor::Right);
    const bool useTags = DrawSystem::Settings().useTagColors;
    // All edges lie under all letters.
    for (const bool edges : {true, false}) {
        for (const TextLayout::Run& run : layout.runs) {
            // A negative count shows the whole text. With 10 letters to show, a run that starts at
            // letter 8 shows its first 2. Stopping at the first run beyond the count relies on
            // runs being in the order of their letters.
            const int letters = block.letters < 0 ? INT32_MAX : block.letters - run.firstLetter;
            if (letters <= 0) {
                break;
            }
            TextLook look = MakeLook(layout.fontStyle, run.pixelSize, block.color, block.outline);
            if (useTags) {
                look.color = run.style.color.value_or(block.color);
                // An outline given for the whole block goes before the edge from a tag.
                look.edge = block.outline == 0 && run.style.edge ? *run.style.edge : look.edge;
            }
            // Each line is aligned by its own width, not by that of the widest line.
            const float left = (block.area.width - layout.lineWidths[run.line]) * across;
            PaintText(StringUtil::First(run.style.text, letters), look,
                      {x + left + run.x, y + run.y}, edges);
        }
    }
}

// Takes look and place as they are before the current matrix, and paints either the edge or the
// letters. Callers call it for the edge first; without an edge that call does nothing.
void Graphics::PaintText(std::string_view text, TextLook look, FloatPoint place, bool edgeOnly) {
    if (text.empty() || (edgeOnly && look.edge.kind == TextEdge::Kind::None)) {
        return;
    }
    // Letters are as large as the smaller scale allows, in the middle of their line.
    const std::array<float, 9>& m = GetCurrentMatrix().m;
    const float scaleY = std::hypot(m[3], m[4]);
    const float scale = std::min(std::hypot(m[0], m[1]), scaleY);
    // Still in units before the matrix, so it must precede MapPoint. With scales 1 across and 2
    // down, size 20 moves by 5, which is 10 pixels: half of what a line of 40 leaves around
    // letters of 20.
    place.y += scaleY > 0 ? look.size * (1 - scale / scaleY) * 0.5f : 0;
    MapPoint(place.x, place.y);
    look.size *= scale;
    look.edgeWidth *= scale;
    look.color = Blended(look.color);
    look.edge.color = Blended(look.edge.color);

    if (!IsImmediate()) {
        // Recorded once, in the call for the letters. The look contains the edge, and ReplayText
        // paints both from it.
        if (!edgeOnly) {
            RecordText(text, look, place);
        }
    } else if (BindTarget()) {
        if (DebugLog::IsCounting()) {
            DebugLog::Count("text");
        }
        engine::PassState pass;
        pass.mask = mask;
        // Sets the mask on the device, after BindTarget has chosen the target.
        engine::Device::Get().SetPass(pass);
        if (edgeOnly) {
            PaintEdge(text, look, place);
        } else {
            PaintLetters(text, look, place);
            // Noted with the letters alone, so an outlined text does not appear twice in the
            // record.
            if (PaintingRecord* record = PaintingRecord::Current()) {
                const float width = FontFamily::Current().Width(text, look.style) * look.size;
                record->parts.push_back(
                    {std::string(text), {place.x, place.y, width, look.size}, GetClip()});
            }
        }
    }
}

void Graphics::PaintNativeText(std::string_view text, const TextLook& look, FloatPoint place) {
    // The font scale is a percentage. At 200 the pictures are made twice as large and drawn at
    // half their size, which gives finer letters in the same place.
    const float scale = GetFontScale() / 100;
    const int size = Font::NativeSize(look.size * scale);
    const int alpha = ToColor8(look.color).a;
    const auto draw = [&](const TextImageCache::Request& request, float x, float y) {
        if (const std::shared_ptr<Image> image = TextImageCache::Get().Find(request)) {
            DrawImageScaled(image.get(), 0, 0, image->GetWidth(), image->GetHeight(), x, y,
                            static_cast<float>(image->GetWidth()) / scale,
                            static_cast<float>(image->GetHeight()) / scale);
        }
    };
    // The opacity covers edge and letters alike. The pop at the end has the same condition, so
    // pushes and pops stay paired.
    if (alpha < 255) {
        PushOpacity(alpha);
    }
    if (look.edge.kind != TextEdge::Kind::None) {
        draw({std::string(text), look.edge.color, size, static_cast<int>(look.edgeWidth * scale),
              look.edgeRings},
             place.x - look.edgeWidth, place.y - look.edgeWidth);
    }
    draw({std::string(text), look.color, size}, place.x, place.y);
    if (alpha < 255) {
        PopBlend();
    }
}

// Letters have no passes; what the blend settings do to them goes into their colour.
Argb Graphics::Blended(Argb textColor) const {
    const engine::Color8 c = ToColor8(textColor);
    const int amount = std::clamp(GetBlendAlpha(), 0, 255);
    const int light = GetBlendMode() == 0 ? amount : 255;
    const int alpha = GetBlendMode() == 1 ? amount : 255;
    return GetColorOfARGB(MultiplyChannel(c.r, light), MultiplyChannel(c.g, light),
                          MultiplyChannel(c.b, light), MultiplyChannel(c.a, alpha));
}

// Position and sizes are already mapped by PaintText. The clip is stored too, as it may be another
// one by the time of the replay.
void Graphics::RecordText(std::string_view text, const TextLook& look, FloatPoint place) {
    TextTask& task = GetTasks().AddText();
    task.text = text;
    task.look = look;
    task.position = place;
    task.clip = GetTaskClip();
}

// PaintText applies the matrix and blend settings of the moment of replay, on top of those already
// worked into the task.
void Graphics::ReplayText(const TextTask& task, const ImagePlacement& placement) {
    TextLook look = task.look;
    look.size *= placement.Scale();
    look.edgeWidth *= placement.Scale();
    PaintText(task.text, look, placement.Map(task.position), true);
    PaintText(task.text, look, placement.Map(task.position), false);
}

}  // namespace heron
