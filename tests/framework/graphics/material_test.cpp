#include <gtest/gtest.h>

#include <stdexcept>

#include "canvas.h"
#include "framework/graphics/mesh/material_cache.h"
#include "framework/graphics/mesh/shader.h"
#include "framework/render/storage/storage_backend.h"
#include "tests/framework/render/storage/home.h"

namespace heron {
namespace {

TEST(Shader, KeysNameWhatTheDeviceDoes) {
    ShaderState state;
    EXPECT_EQ(ShaderGenerator::Source(state.Key()), "pass over");
    state.hasTexture = true;
    state.transparency = Transparency::Opaque;
    EXPECT_EQ(state.Key(), 0x110);
    state.tinted = true;
    state.blend = {2, 128, 127};
    EXPECT_EQ(state.Key(), 0x20B0);
    state.blend = {2, 0, 0};
    EXPECT_EQ(state.Key(), 0x80B0);
    EXPECT_EQ(ShaderGenerator::Name(state.Key()), "k080b0");
    EXPECT_EQ(ShaderGenerator::Source(state.Key()), "pass tex tint darken");
    state.kind = engine::Pixels::Soft;
    state.mask = engine::Mask::Outside;
    EXPECT_EQ(ShaderGenerator::Source(state.Key()), "pass masktest outside tex tint darken");
    state.mask = engine::Mask::Write;
    EXPECT_EQ(ShaderGenerator::Source(state.Key()), "pass maskwrite tex over");
    state.fills = true;
    EXPECT_EQ(state.Key(), 0x20000);

    const Shader shader = Shader::FromSource("mine", "pass tex solid subtract");
    EXPECT_EQ(shader.pass.pixels, engine::Pixels::Solid);
    EXPECT_EQ(shader.pass.blend, engine::Blend::Subtract);
    EXPECT_THROW(Shader::FromSource("mine", "pass glow"), std::invalid_argument);

    const Home home;
    ShaderGenerator::DumpVariants();
    const auto file = StorageBackend::ReadFile(StorageKind::Files, "shader-variants.txt").value();
    for (const char* line : {"k00000 pass over\n", "k080b0 pass tex tint darken\n",
                             "k01010 pass tex soft over\n", "k20000 pass fill over\n"}) {
        EXPECT_NE(AsText(file).find(line), std::string_view::npos) << line;
    }
}

TEST(Graphics, PaintsWithAShaderOfTheCallers) {
    Canvas canvas(2, 1, Grey(200));
    canvas.g.SetCustomMaterial(
        std::make_shared<Shader>(Shader::FromSource("night", "pass tex subtract")));
    canvas.g.DrawImage(Plain(1, 1, Grey(60)).get(), 0, 0);
    canvas.g.SetCustomMaterial(nullptr);
    canvas.g.DrawImage(Plain(1, 1, Grey(60)).get(), 1, 0);
    EXPECT_EQ(canvas.Red(0, 0), 140);
    EXPECT_EQ(canvas.Red(1, 0), 60);
}

TEST(Graphics, HandsValuesToAShader) {
    const auto shader = std::make_shared<Shader>(Shader::FromSource("dusk", "pass tint over"));
    const auto sheet = Plain(2, 2, Grey(90));
    const struct {
        ShaderValues values;
        int picture, shape;  // what becomes of a grey picture and of a white shape
    } cases[] = {
        {{}, 60, 255},
        {{{"tint", Grey(200)}}, 200, 255},
        {{{"tint", Grey(200)}, {"amount", 128}}, 130, 255},
        {{{"tint", Grey(200)}, {"amount", 0.5f}}, 130, 255},
        {{{"texture", sheet->GetTexture()}}, 60, 90},
    };
    for (const auto& known : cases) {
        Canvas canvas(2, 1, Black);
        canvas.g.SetCustomMaterial(shader, known.values);
        canvas.g.DrawImage(Plain(1, 1, Grey(60)).get(), 0, 0);
        const Graphics::Corner corners[] = {{1, 0, 0, 0}, {2, 0, 1, 0}, {2, 1, 1, 1}, {1, 1, 0, 1}};
        canvas.g.SetColor(White);
        canvas.g.DrawTriangles(nullptr, corners, std::array<uint32_t, 6>{0, 1, 2, 0, 2, 3});
        EXPECT_EQ(canvas.Red(0, 0), known.picture);
        EXPECT_EQ(canvas.Red(1, 0), known.shape);
    }

    const auto get = [&](const ShaderValues& values) {
        return MaterialCache::Get().GetMaterialFromShader(shader, values, nullptr, 0);
    };
    const auto half = get({{"amount", 0.5f}});
    EXPECT_EQ(half, get({{"amount", 0.5f}}));
    EXPECT_NE(half, get({{"amount", 0.25f}}));
    EXPECT_EQ(half->GetName(), "dusk#amount=0.5");
    EXPECT_EQ(MaterialCache::Get().GetMaterialFor(*half, nullptr), half);
    EXPECT_THROW(get({{"glow", 1}}), std::invalid_argument);
    EXPECT_THROW(get({{"tint", 0.5f}}), std::invalid_argument);
}

TEST(MaterialCache, SharesAndForgetsMaterials) {
    MaterialCache& cache = MaterialCache::Get();
    cache.Clear();
    auto image = Plain(2, 2, White);
    ShaderState state;
    state.hasTexture = true;
    const auto get = [&](int offset) { return cache.GetMaterial(state, image.get(), 0, offset); };
    const auto material = get(0);
    EXPECT_EQ(get(0), material);
    EXPECT_NE(get(3), material);
    EXPECT_EQ(get(-3)->GetRenderQueue(), material->GetRenderQueue() - 3);
    const auto other = Plain(2, 2, Black);
    const auto same = cache.GetMaterialFor(*get(3), other.get());
    EXPECT_EQ(cache.GetMaterial(state, other.get(), 0, 3), same);
    EXPECT_EQ(cache.GetMaterialFor(*same, image.get()), get(3));

    for (int frame = 0; frame < 60; ++frame) {
        cache.Sweep();
        EXPECT_EQ(get(0), material);
    }
    for (int frame = 0; frame < 51; ++frame) {
        cache.Sweep();
    }
    EXPECT_NE(get(0), material);

    const auto last = get(0);
    image = nullptr;
    EXPECT_TRUE(last->IsMaterialMissing());
    const std::weak_ptr<MaterialEntry> gone = last;
    cache.Sweep();
    EXPECT_EQ(gone.use_count(), 1);

    // A picture that is no longer drawn leaves nothing behind, even while it lives.
    image = Plain(2, 2, White);
    get(0);
    EXPECT_EQ(cache.CountPictures(), 1u);
    for (int frame = 0; frame < 51; ++frame) {
        cache.Sweep();
    }
    EXPECT_EQ(cache.CountPictures(), 0u);
}

TEST(Graphics, TakesNoPictureForAnEarlierOne) {
    Canvas canvas(1, 1, White);
    Canvas other(1, 1, White);
    const auto first = Plain(1, 1, Grey(60));
    const void* const place = first->GetTexture().get();

    canvas.g.DrawImage(first.get(), 0, 0);
    other.g.DrawImage(first.get(), 0, 0);
    first->SetTexture(engine::Texture::Create(1, 1, engine::Texture::FormatAlpha, 0));
    other.g.DrawImage(first.get(), 0, 0);  // now nobody needs the old pixels any more

    // Later ones may come to lie where those were.
    std::vector<std::shared_ptr<Image>> later;
    do {
        later.push_back(Plain(1, 1, Grey(120)));
    } while (later.size() < 100 && later.back()->GetTexture().get() != place);
    canvas.g.DrawImage(later.back().get(), 0, 0);
    EXPECT_EQ(canvas.Red(0, 0), 120);
}

}  // namespace
}  // namespace heron
