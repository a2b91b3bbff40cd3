// How a Graphics hands its shapes on: to the device, or to the batches of its draw targets.

#include <algorithm>

#include "framework/core/program/debug_log.h"
#include "framework/graphics/graphics.h"
#include "framework/graphics/mesh/draw_target.h"

namespace heron {

namespace {

// Shapes reach the device with corners that AddCorner has already put through MapPoint, so one
// matrix serves them all.
constexpr engine::Matrix4x4 AsTheyAre;
constexpr std::array<uint32_t, 6> QuadIndices{0, 1, 2, 0, 2, 3};
constexpr int BeforeOthers = -1000;  // in the order of materials

// Works out the shader state of one pass. Tint counts in mode 1 alone, and neither for passes that
// only darken nor while the mask is written.
ShaderState StateFor(const DrawPass& pass, const TintSettings& tint, engine::Mask mask,
                     Transparency transparency, bool hasTexture, bool isWhite, int alpha) {
    ShaderState state;
    state.blend = pass.blend;
    state.mask = mask;
    state.hasTexture = hasTexture;
    state.tinted = tint.mode == 1 && !pass.darkensOnly && mask != engine::Mask::Write;
    state.transparency = transparency;
    // Transparency of the colour overrules that of the picture. Alpha 128 makes an opaque picture
    // Soft, and so does a blend mode other than 0. Alpha 2 makes an opaque picture Cutout, but
    // leaves a Soft one Soft.
    if (pass.blend.mode != 0 || (alpha < 255 && alpha >= 3)) {
        state.transparency = Transparency::Soft;
    } else if (alpha < 3 && transparency == Transparency::Opaque) {
        state.transparency = Transparency::Cutout;
    }
    // Needs a white colour at full alpha as well as an opaque blend, so nothing in the settings
    // changes the texture's own colours.
    state.isSolid = hasTexture && isWhite && alpha == 255 && pass.blend.IsOpaque() &&
                    tint.mode != 1 && mask != engine::Mask::Write;
    return state;
}

bool IsWhite(const engine::Vertex& corner) {
    return corner.color.r == 255 && corner.color.g == 255 && corner.color.b == 255;
}

}  // namespace

// The lists are members that one shape after another reuses. Without this call the corners of the
// shape before would be painted again.
void Graphics::StartShape() {
    corners.clear();
    triangles.clear();
}

void Graphics::AddCorner(float x, float y, Argb cornerColor, float u, float v) {
    // MapPoint changes x and y in place, so the corners hold mapped positions from here on.
    MapPoint(x, y);
    corners.push_back({x, y, 0, u, v, ToColor8(cornerColor)});
}

void Graphics::AddRect(float x, float y, float w, float h) {
    // Indices count from the corners that are already there: a second rectangle starts at 4 and
    // adds 4, 5, 6 and 4, 6, 7.
    const auto first = static_cast<uint32_t>(corners.size());
    AddCorner(x, y, GetColor());
    AddCorner(x + w, y, GetColor());
    AddCorner(x + w, y + h, GetColor());
    AddCorner(x, y + h, GetColor());
    for (const uint32_t index : QuadIndices) {
        triangles.push_back(first + index);
    }
}

void Graphics::SetCustomMaterial(std::shared_ptr<const Shader> shader, ShaderValues values) {
    customShader = std::move(shader);
    shaderValues = std::move(values);
    // Paint compares this number instead of the shader and its values, so without the step it
    // would go on using the passes prepared before.
    ++lookVersion;
}

// An empty result means no limit, which happens while the mask is written and told to ignore the
// clip.
std::optional<IntRect> Graphics::GetShapeClip() const {
    return mask == engine::Mask::Write && maskIgnoresClip ? std::nullopt : GetClipPixels();
}

// Must succeed before anything is drawn directly. It fails when the picture has no texture to draw
// into; with no picture, the device gets a null target. EditTexture also gives up the picture's
// loader, because drawing changes its pixels.
bool Graphics::BindTarget() {
    engine::Texture* target = picture ? picture->EditTexture() : nullptr;
    if (picture && !target) {
        return false;
    }
    engine::Device& device = engine::Device::Get();
    device.Begin(target);
    if (const auto limits = GetShapeClip()) {
        device.SetClip(limits->x, limits->y, limits->Right(), limits->Bottom());
    } else {
        // The whole area is set explicitly, or the clip of an earlier drawing would still hold.
        device.SetClip(0, 0, GetWidth(), GetHeight());
    }
    return true;
}

void Graphics::Wipe(const ShaderState& state, Argb newColor) {
    // The four corners share the point 0, 0, so the quad carries the colour but no area of its
    // own.
    const engine::Vertex corner{0, 0, 0, 0, 0, ToColor8(newColor)};
    const std::array<engine::Vertex, 4> quad{corner, corner, corner, corner};
    const auto& material = MaterialCache::Get().GetMaterial(state, nullptr, 0, BeforeOthers);
    if (road == Road::Collect) {
        GetMesh().GetBatcher(material).Add(quad, QuadIndices);
    } else if (BindTarget()) {
        material->SetPass();
        engine::Device::Get().Triangles(quad, QuadIndices, AsTheyAre);
    }
}

// Fills the cache that Paint reads, from its first slot on. When shapes are collected, each pass
// also keeps the batcher of its material, so that later shapes of the same look need no search.
void Graphics::PreparePasses(const Look& look, Image* image) {
    MaterialCache& materials = MaterialCache::Get();
    cache.look = look;
    cache.texture = image ? image->GetTexture() : nullptr;
    cache.count = 0;
    const auto add = [&](const DrawPass& pass, const std::shared_ptr<MaterialEntry>& material) {
        MeshBatcher* batcher = road == Road::Collect ? &GetMesh().GetBatcher(material) : nullptr;
        cache.passes[cache.count++] = {pass, material, batcher};
    };
    // A custom shader takes the place of the planned passes: one default pass, whatever the blend
    // and tint settings are.
    if (customShader) {
        add({}, materials.GetMaterialFromShader(customShader, shaderValues, image, GetDrawOrder()));
        return;
    }
    for (const DrawPass& pass : PlanPasses(GetBlend(), mask == engine::Mask::Write)) {
        const ShaderState state = StateFor(pass, GetTint(), mask, look.transparency,
                                           image != nullptr, look.isWhite, look.alpha);
        add(pass, materials.GetMaterial(state, image, GetTint().color, GetDrawOrder()));
    }
}

// Ends each shape: cuts it to the clip if it is collected, prepares its passes if the look has
// changed, then hands over a recoloured copy for each pass.
void Graphics::Paint(Image* image) {
    // Batches get no clip of their own here, so the triangles themselves are cut. Direct painting
    // leaves this to the device, through BindTarget.
    if (road == Road::Collect) {
        if (const auto limits = GetShapeClip()) {
            clipper.Clip(*limits, corners, triangles);
        }
    }
    // Leaving here when clipping left nothing also protects the reading of corners[0] below.
    if (triangles.empty() || (road == Road::Paint && !BindTarget())) {
        return;
    }
    const DrawTarget* mesh = road == Road::Collect ? &GetMesh() : nullptr;
    // The mesh generation is part of the look because the cache holds pointers to batchers of that
    // mesh. Transparency is asked for collected pictures alone, since finding it may mean reading
    // every pixel.
    const Look look{image ? image->GetTexture().get() : nullptr,
                    image && mesh ? image->GetTransparency() : Transparency::Unknown,
                    mask,
                    mesh,
                    mesh ? mesh->GetGeneration() : 0,
                    lookVersion,
                    corners[0].color.a,
                    std::all_of(corners.begin(), corners.end(), IsWhite)};
    if (cache.count == 0 || !(cache.look == look)) {
        PreparePasses(look, image);
    }
    if (DebugLog::IsCounting()) {
        DebugLog::CountImage(image ? std::optional<std::string_view>(image->name) : std::nullopt);
    }
    // Turns y upwards: in a target 240 high, y 10 becomes 230; in a mesh it becomes -10.
    const float bottom = mesh ? 0 : static_cast<float>(GetHeight());
    for (int i = 0; i < cache.count; ++i) {
        const PreparedPass& prepared = cache.passes[i];
        if (DebugLog::IsCounting()) {
            DebugLog::CountMaterial(
                prepared.material->GetRenderQueue(), prepared.material->GetName(),
                image ? std::optional<std::string_view>(image->name) : std::nullopt);
        }
        // Each pass starts from a fresh copy, since the loop below overwrites both y and colour.
        painted = corners;
        for (engine::Vertex& corner : painted) {
            corner.y = bottom - corner.y;
            corner.color = image ? prepared.pass.ImageColor(corner.color, GetTint())
                                 : prepared.pass.ShapeColor(corner.color, GetTint());
        }
        if (prepared.batcher) {
            prepared.batcher->Add(painted, triangles);
        } else {
            prepared.material->SetPass();
            engine::Device::Get().Triangles(painted, triangles, AsTheyAre);
        }
    }
}

}  // namespace heron
