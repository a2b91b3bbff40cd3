#include "framework/animation/spare/depth/layer_groups.h"

#include <gtest/gtest.h>

#include <functional>
#include <memory>

#include "framework/animation/spare/depth/draw_item.h"
#include "framework/graphics/mesh/draw_target.h"
#include "tests/framework/graphics/canvas.h"
#include "tools/packer/animation_file.h"
#include "tools/packer/archive_file.h"

namespace heron {
namespace {

Bytes Text(std::string_view text) {
    return {text.begin(), text.end()};
}

constexpr KeyState Picture(int x, int y) {
    return {0, x, y, 8, 4};
}
constexpr KeyState Nothing{KeyState::Nothing};
constexpr KeyState Marker{KeyState::DepthMarker, 3, 40, 0, 1};

const Bytes TwoGroups = WriteAnimation(
    {1, {{Picture(0, 0)}, {Marker}, {Nothing}, {Picture(0, 0)}, {Picture(4, 0)}}, {}});

TEST(LayerGroups, BeginBehindMarkers) {
    const Animation animation(TwoGroups);
    const auto depths = [&](int scale, int unsaid) {
        std::vector<std::pair<int, bool>> all;
        for (const LayerGroup& group : GetGroups(animation, 0, scale, unsaid)) {
            all.emplace_back(group.depth, group.isFixed);
        }
        return all;
    };
    using Depths = std::vector<std::pair<int, bool>>;
    EXPECT_EQ(depths(1, -1), (Depths{{0, true}, {40, false}}));
    EXPECT_EQ(depths(-2, -1), (Depths{{0, true}, {-80, false}}));
    LayerGroup::defaultDepth = 7;
    EXPECT_EQ(depths(2, 40), (Depths{{14, true}, {14, true}}));
    LayerGroup::defaultDepth = 0;

    const LayerGroup second = GetGroups(animation, 0).at(1);
    EXPECT_EQ(std::pair(second.firstLayer, second.layerCount), std::pair(3, 2));
    EXPECT_EQ(second.reference, (IntPoint{3, 40}));
    EXPECT_EQ(second.area, (IntRect{0, 0, 13, 5}));
    EXPECT_TRUE(GetGroups(animation, 1).empty());
    EXPECT_TRUE(GetGroups(animation, -1).empty());
}

// What is farther away is painted first, whatever the order of the calls.
TEST(LayerGroups, AreDrawnAtTheirDistance) {
    AnimationSet set;
    set.LoadFromBytes(WriteArchive({{"images", Text("p.png")},
                                    {"animations", Text("a")},
                                    {"p.png", Plain(8, 4, White)->GetTexture()->EncodePng()},
                                    {"a", TwoGroups}}),
                      "test");
    const auto picture = Image::CreateBlank(40, 40, engine::Texture::FormatAlpha);
    Graphics g(*picture, Graphics::Road::Collect);
    const auto depthAfter = [&](const std::function<void()>& draw) {
        draw();
        return g.GetDepth();
    };
    const Animation& animation = set.GetAnimation(0);
    const struct {
        float depth;
        std::function<void()> draw;
    } cases[] = {
        {45, [&] { DrawGroupedAt(g, set, 0, 0, 1, 2, 5); }},
        {46, [&] { DrawGroupedAnchoredAt(g, set, 0, 0, Anchor(), 1, 2, 6); }},
        {47, [&] { DrawGrouped(g, set, 0, 1, 2, 7); }},
        {48, [&] { DrawGroupedAnchored(g, set, 0, Anchor(), 1, 2, 8); }},
        {9, [&] { DrawLayerAtDepth(g, set, 0, 0, 0, 1, 2, 9); }},
        {10, [&] { DrawLayerAnchoredAtDepth(g, set, 0, 0, 0, Anchor(), 1, 2, 10); }},
        {42,
         [&] {
             DrawDepthSorted(g, animation, 0, {1, 2, 3});
         }},  // its y and the marker's depth
        {2,
         [&] {
             DrawGroup(g, animation, 0, GetGroups(animation, 0)[0], {1, 2, 3});
         }},
        {143,
         [&] {
             const auto depthOf = [](float x, float y) { return x + y; };
             DrawDepthSorted(g, animation, 0, {1, 2, 3}, 100, Anchor(0), depthOf);
         }},
    };
    for (const auto& known : cases) {
        EXPECT_EQ(depthAfter(known.draw), known.depth);
    }
}

TEST(AnimationDrawItem, DrawsATintedFrameOrWhatItsOwnerSays) {
    const auto images = std::make_shared<ImageList>();
    images->own.Set(0, Plain(8, 4, White));
    const Animation animation(TwoGroups, images);
    EXPECT_EQ((AnimationFrameRef{&animation, 0, 5, 6}.bounds), (IntRect{0, 0, 12, 4}));

    Canvas canvas(20, 8, Black);
    AnimationDrawItem item{&animation, 0, {2, GetColorOfRGB(255, 0, 0)}, {}, {}};
    item.Draw(canvas.g, 1, 0);
    EXPECT_EQ(canvas.At(1, 0), GetColorOfRGB(255, 0, 0));
    EXPECT_EQ(canvas.g.GetTintMode(), 0);
    item.callback = [](Graphics& g, float x, float y) { g.Fill(White, x, y, 1, 1); };
    item.Draw(canvas.g, 15, 6);
    EXPECT_EQ(canvas.At(15, 6), GetColorOfRGB(255, 0, 0));
}

}  // namespace
}  // namespace heron
