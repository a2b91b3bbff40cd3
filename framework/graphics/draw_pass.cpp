/*
 * Turns a requested blend into one or two passes and works out the colours for each. PlanPasses
 * expresses the blend's factors as a colour scale and an alpha scale. ShapeColor mixes in a tint
 * of mode 1 and hands over to ImageColor, which applies the scales and then a tint of mode 2.
 */
#include "framework/graphics/draw_pass.h"

#include <algorithm>

namespace heron {

namespace {

uint8_t MixChannel(int color, int tint, int amount) {
    // Adding 127 rounds to the nearest value: 100 mixed with 200 by 128 gives 38427 / 255, which
    // is 150.
    return static_cast<uint8_t>((color * (255 - amount) + tint * amount + 127) / 255);
}

engine::Color8 Scaled(engine::Color8 color, const DrawPass& pass) {
    return {MultiplyChannel(color.r, pass.colorScale), MultiplyChannel(color.g, pass.colorScale),
            MultiplyChannel(color.b, pass.colorScale), MultiplyChannel(color.a, pass.alphaScale)};
}

engine::Color8 Multiplied(engine::Color8 color, engine::Color8 tint) {
    const auto channel = [&](int value, int factor) {
        // Two factors of 255 are divided out, and 255 * 127 does the rounding. A value of 200 with
        // factor 255 and tint alpha 128 becomes 100.
        return static_cast<uint8_t>((value * factor * tint.a + 255 * 127) / (255 * 255));
    };
    return {channel(color.r, tint.r), channel(color.g, tint.g), channel(color.b, tint.b), color.a};
}

}  // namespace

engine::Color8 DrawPass::ShapeColor(engine::Color8 color, const TintSettings& tint) const {
    if (tint.mode == 1 && !darkensOnly) {
        const engine::Color8 target = ToColor8(tint.color);
        color = {MixChannel(color.r, target.r, target.a), MixChannel(color.g, target.g, target.a),
                 MixChannel(color.b, target.b, target.a), color.a};
    }
    // The scales come after the tint, so a low colorScale darkens the tint as well.
    return ImageColor(color, tint);
}

engine::Color8 DrawPass::ImageColor(engine::Color8 color, const TintSettings& tint) const {
    const engine::Color8 scaled = Scaled(color, *this);
    return tint.mode == 2 ? Multiplied(scaled, ToColor8(tint.color)) : scaled;
}

DrawPasses PlanPasses(const BlendSettings& blend, bool writesMask) {
    DrawPasses passes;
    const auto add = [&](const BlendSettings& used, int colorScale, int alphaScale) {
        DrawPass& pass = passes.items[passes.count++];
        pass.blend = used;
        pass.colorScale = std::clamp(colorScale, 0, 255);
        pass.alphaScale = std::clamp(alphaScale, 0, 255);
        pass.darkensOnly = used.source == 0 && used.destination < 255;
    };

    const int source = blend.source;
    const int destination = blend.destination;
    if (blend.IsOpaque() || writesMask || (blend.mode != 1 && blend.mode != 2)) {
        add(blend, source, 255);
        // With source 0 the lambda has set this flag; cleared, it lets ShapeColor still apply a
        // tint of mode 1.
        passes.items[0].darkensOnly = false;
    } else if (source + destination == 255) {
        // Here 1 - destination equals source, so one factor serves both parts of the formula and
        // can move into the alpha.
        add(blend, 255, source);
    } else {
        // The target is dimmed first, since dimming it afterwards would also weaken what the
        // second pass brings. Source 255 with destination 128 gives a pass with alpha scale 127,
        // then one with 255.
        if (destination < 255) {
            add(BlendSettings::Make(blend.mode, 0, destination), 255, 255 - destination);
        }
        if (source > 0) {
            add(BlendSettings::Make(blend.mode, source, 255), 255, source);
        }
    }
    return passes;
}

}  // namespace heron
