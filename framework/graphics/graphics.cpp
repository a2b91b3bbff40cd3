#include "framework/graphics/graphics.h"

#include <algorithm>

namespace heron {

Graphics::Graphics() : picture(nullptr) {
    ResetState();
}

Graphics::Graphics(Image& target) : picture(&target) {
    ResetState();
}

Graphics::~Graphics() = default;

int Graphics::GetWidth() const {
    return picture ? picture->GetWidth() : engine::Device::Get().Window().width;
}

int Graphics::GetHeight() const {
    return picture ? picture->GetHeight() : engine::Device::Get().Window().height;
}

void Graphics::ResetState() {
    savedStacks.clear();
    ResetTransform();
    ResetClips({0, 0, static_cast<float>(GetWidth()), static_cast<float>(GetHeight())});
    ResetPaint();
    flipMode = 0;
    mask = engine::Mask::Off;
    customShader = nullptr;
    isActive = true;
}

void Graphics::SaveStacks() {
    savedStacks.push_back({GetPlaceDepths(), GetPaintDepths()});
}

void Graphics::RestoreStacks() {
    if (!savedStacks.empty()) {
        PopPlaceTo(savedStacks.back().place);
        PopPaintTo(savedStacks.back().paint);
        savedStacks.pop_back();
    }
}

void Graphics::SetViewport(float x, float y, float w, float h) {
    const auto pixels = [&](float units) { return Truncate(units * GetFontScale() / 100 + 0.01f); };
    SetViewportPixels(pixels(x), pixels(y));
    SetClip(static_cast<float>(pixels(x)), static_cast<float>(pixels(y)),
            static_cast<float>(pixels(w)), static_cast<float>(pixels(h)));
}

void Graphics::ResetViewport() {
    SetViewportPixels(0, 0);
    ResetClip();
}

void Graphics::CenterViewport(float w, float h) {
    ClearTarget();
    const float scale = GetFontScale() / 100;
    SetViewport((static_cast<float>(GetWidth()) / scale - w) / 2,
                (static_cast<float>(GetHeight()) / scale - h) / 2, w, h);
}

void Graphics::ClearTarget(Argb newColor) {
    if (picture) {
        picture->GetTasks().Clear();
    }
    ShaderState state;
    state.fills = true;
    Wipe(state, newColor);
}

void Graphics::ClearRect(float x, float y, float w, float h) {
    const Argb saved = GetColor();
    SetColor(background);
    FillRect(x, y, w, h);
    SetColor(saved);
}

void Graphics::BeginMask(bool skipClip) {
    if (isActive) {
        ShaderState state;
        state.clearsMask = true;
        Wipe(state, 0);
        mask = engine::Mask::Write;
        maskIgnoresClip = skipClip;
    }
}

void Graphics::EndMask() {
    if (isActive) {
        mask = engine::Mask::Inside;
    }
}

void Graphics::SetMaskInside(bool inside) {
    if (mask == engine::Mask::Inside || mask == engine::Mask::Outside) {
        mask = inside ? engine::Mask::Inside : engine::Mask::Outside;
    }
}

void Graphics::ClearMask() {
    if (isActive) {
        mask = engine::Mask::Off;
    }
}

}  // namespace heron
