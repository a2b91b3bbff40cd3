/*
 * Holds the state of a drawing context and the frame around its painting. The constructors and
 * BeginPaint go through ResetState, which also permits masks until Flush forbids them again.
 * BeginPaint and EndPaint link contexts through outer, so paintings can nest and must end in
 * reverse order. When a context collects, mask steps and depth changes also reach the DrawTarget
 * that GetMesh selects, as layer keys and levels.
 */
#include "framework/graphics/graphics.h"

#include "framework/core/program/debug_log.h"
#include "framework/graphics/mesh/draw_target.h"

namespace heron {

namespace {

// Layers draw in the pixels of a map, which reach far beyond the picture.
constexpr FloatRect Everywhere{-32768, -32768, 65536, 65536};

}  // namespace

Graphics::Graphics(Road itsRoad) : picture(nullptr), road(itsRoad) {
    ResetState();
}

Graphics::Graphics(Image& target, Road itsRoad) : picture(&target), road(itsRoad) {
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
    ResetClips(road == Road::Collect ? Everywhere
                                     : FloatRect{0, 0, static_cast<float>(GetWidth()),
                                                 static_cast<float>(GetHeight())});
    ResetPaint();
    flipMode = 0;
    mask = engine::Mask::Off;
    customShader = nullptr;
    shaderValues.clear();
    meshLayer = 0;
    depth = 0;
    depthScale = 1;
    depthBase = 0;
    savedDepths.Clear();
    isActive = true;
}

void Graphics::BeginPaint(bool keep) {
    ResetState();
    SetFont(Font());
    collectedTasks.Clear();
    for (const auto& mesh : meshes) {
        if (!keep) {
            mesh->Clear();
        }
    }
    outer = current;
    current = this;
}

void Graphics::EndPaint() {
    for (const auto& mesh : meshes) {
        mesh->SweepAndPrepare();
    }
    Flush();
    current = outer;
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
    // The small addition keeps a product that rounding left just below a whole number from losing
    // a pixel. At scale 150, 3 units give 4.51 and so 4 pixels.
    const auto pixels = [&](float units) { return Truncate(units * GetFontScale() / 100 + 0.01f); };
    SetViewportPixels(pixels(x), pixels(y));
    SetClip(static_cast<float>(pixels(x)), static_cast<float>(pixels(y)),
            static_cast<float>(pixels(w)), static_cast<float>(pixels(h)));
}

void Graphics::ResetViewport() {
    SetViewportPixels(0, 0);
    ResetClip();
}

// With 800 pixels at scale 200 the target is 400 units wide, so a canvas of 300 units starts at
// 50, which is pixel 100.
void Graphics::CenterViewport(float w, float h) {
    ClearTarget();
    const float scale = GetFontScale() / 100;
    SetViewport((static_cast<float>(GetWidth()) / scale - w) / 2,
                (static_cast<float>(GetHeight()) / scale - h) / 2, w, h);
}

void Graphics::ClearTarget(Argb newColor) {
    // What was drawn before must not come back over the wiped target, so waiting texts and
    // collected shapes go first.
    if (!IsImmediate()) {
        GetTasks().Clear();
    }
    if (road == Road::Collect) {
        GetMesh().Clear();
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

// Developers hear of the first refusal only.
bool Graphics::CheckActive() const {
    if (!isActive && refusedMasks++ == 0) {
        DebugLog::Log("A mask is refused, for nothing is being painted");
    }
    return isActive;
}

void Graphics::BeginMask(bool skipClip) {
    if (CheckActive()) {
        ShaderState state;
        state.clearsMask = true;
        // The wipe shares its new layer key with the shapes of the mask, and EndMask then moves
        // on: after key 5 the mask gets 6 and what it cuts gets 7.
        StartMaskStep();
        Wipe(state, 0);
        mask = engine::Mask::Write;
        maskIgnoresClip = skipClip;
    }
}

void Graphics::EndMask() {
    if (CheckActive()) {
        StartMaskStep();
        mask = engine::Mask::Inside;
    }
}

void Graphics::SetMaskInside(bool inside) {
    // Works only between EndMask and ClearMask; while a mask is being written, or when there is
    // none, the call is ignored.
    if (mask == engine::Mask::Inside || mask == engine::Mask::Outside) {
        mask = inside ? engine::Mask::Inside : engine::Mask::Outside;
    }
}

void Graphics::ClearMask() {
    if (CheckActive()) {
        StartMaskStep();
        mask = engine::Mask::Off;
    }
}

// What is collected is painted in another order than it was drawn; only layer keys keep the steps
// apart.
void Graphics::StartMaskStep() {
    if (road == Road::Collect) {
        GetMesh().SetLayerKey(GetMesh().LayerKey() + 1);
    }
}

void Graphics::SetDepth(float level) {
    depth = level;
    if (road == Road::Collect) {
        // Only the whole part arrives: level 1.25 becomes 1 at scale 1 and 12 at scale 10. The
        // field keeps the unscaled level, from which SetDepthScale works out the new one.
        GetMesh().SetDepth(Truncate(level * depthScale));
    }
}

void Graphics::SetDepthScale(float scale) {
    depthScale = scale;
    SetDepth(depth);
}

void Graphics::AddDepth(float nearer) {
    savedDepths.Push(depth);
    SetDepth(depth + nearer);
}

void Graphics::PopDepth() {
    if (const auto saved = savedDepths.Pop()) {
        SetDepth(*saved);
    }
}

DrawTarget& Graphics::GetMesh() {
    if (meshes.size() <= meshLayer) {
        meshes.resize(meshLayer + 1);
    }
    if (!meshes[meshLayer]) {
        meshes[meshLayer] = std::make_unique<DrawTarget>();
    }
    // The targets are held by pointer, so this reference stays good when the list grows for a
    // higher layer.
    return *meshes[meshLayer];
}

}  // namespace heron
