#include <gtest/gtest.h>

#include <map>

#include "assets/art_ids.h"
#include "framework/animation/animation_set.h"
#include "framework/core/whole_file.h"
#include "tests/framework/graphics/canvas.h"
#include "tools/packer/art_list.h"
#include "tools/packer/text_table.h"

// Reads and draws all sets of pictures that the build has packed.

namespace heron {
namespace {

const std::string Pictures = SOURCE_DIR "/assets/pictures/";

class PackedSets : public testing::Test {
  protected:
    static void SetUpTestSuite() {
        const TextTable table = TextTable::Read(Pictures + "sets.tsv");
        for (size_t row = 0; row < table.rows.size(); ++row) {
            const std::string& name = table.Text(row, "Set");
            const Bytes archive =
                WholeFile::Read(BUILD_DIR "/data/" + table.Text(row, "File")).value();
            const int count = name == "pages" ? 5 : name == "season" ? 4 : 1;
            for (int i = 0; i < count; ++i) {
                SetLists lists;
                const std::string number = std::to_string(i);
                lists.images += count > 1 ? number : "";
                lists.animations += name == "pages" ? number : "";
                auto set = std::make_unique<AnimationSet>(lists);
                set->LoadFromBytes(archive, name);
                sets[name].push_back(std::move(set));
            }
        }
    }
    static void TearDownTestSuite() { sets.clear(); }

    static const AnimationSet& Get(const std::string& name) { return *sets.at(name).front(); }

    static inline std::map<std::string, std::vector<std::unique_ptr<AnimationSet>>> sets;
};

// How many frames of an animation show anything.
int CountVisibleFrames(const AnimationSet& set, int number) {
    const Animation& animation = set.GetAnimation(number);
    const IntRect bounds = animation.GetBounds();
    constexpr Argb Ground = GetColorOfRGB(1, 2, 3);
    Canvas canvas(std::max(bounds.width, 1), std::max(bounds.height, 1), Ground);
    int visible = 0;
    for (int frame = 0; frame < animation.GetFrameCount(); ++frame) {
        canvas.image->Fill(Ground);
        set.DrawAt(canvas.g, number, frame, static_cast<float>(-bounds.x),
                   static_cast<float>(-bounds.y));
        const std::vector<Argb> pixels =
            canvas.image->GetPixels(0, 0, canvas.image->GetWidth(), canvas.image->GetHeight());
        visible += std::ranges::any_of(pixels, [](Argb pixel) { return pixel != Ground; }) ? 1 : 0;
    }
    return visible;
}

TEST_F(PackedSets, ShowEveryListedAnimation) {
    for (const ArtEntry& entry : ReadArtList(Pictures + "index.tsv")) {
        if (entry.set == "poses") {
            continue;  // their parts depend on the person
        }
        for (const auto& set : sets.at(entry.set)) {
            SCOPED_TRACE(entry.set + " " + entry.name);
            const Animation& animation = set->GetAnimation(entry.number);
            EXPECT_GE(animation.GetFrameCount(), static_cast<int>(entry.frames.size()));
            EXPECT_GE(animation.GetLayerCount(), entry.layers);
            const bool isShown = !entry.IsEmpty() && entry.name != "OverheadBox";
            EXPECT_EQ(CountVisibleFrames(*set, entry.number) > 0, isShown);
        }
    }
}

// What the game reads from a layer by its number.
TEST_F(PackedSets, KeepTheLayersThatTheGameAsksFor) {
    const auto rect = [](const std::string& set, int number, int t, int layer) {
        return Get(set).GetAnimation(number).GetLayerRect(t, layer);
    };
    for (const int mark : {+InterfaceArt::HeldCellMark, +InterfaceArt::MapCursor}) {
        EXPECT_EQ(rect("interface", mark, 0, 0), (IntRect{0, 0, 60, 30}));
    }
    EXPECT_EQ(rect("interface", InterfaceArt::SpendingGauge, 0, 0).width, 40);
    EXPECT_EQ(rect("interface", InterfaceArt::OverheadBox, 0, 0), (IntRect{-22, -4, 44, 18}));
    EXPECT_EQ(rect("common", CommonArt::NoticePlate, 0, 0), (IntRect{0, 0, 310, 170}));
    EXPECT_EQ(rect("common", CommonArt::NoticePlate, 0, 1).width, 48);
    EXPECT_EQ(rect("common", CommonArt::NoticePlate, 0, 2).width, 24);

    const AnimationSet& common = Get("common");
    const LayerState close = common.GetAnimation(CommonArt::CloseButton).GetLayerState(0, 0);
    EXPECT_EQ(common.GetImages().Get(close.kind).GetWidth(), 32) << "a picture of its own";

    const AnimationSet& furniture = Get("furniture");
    for (const auto& [lane, firstPhase] : {std::pair(34, 0), std::pair(35, 8)}) {
        for (int shape = 0; shape < 12; ++shape) {
            const Animation& animation = furniture.GetAnimation(lane);
            const LayerState marker = animation.GetLayerState(shape, 0);
            EXPECT_EQ(std::pair(marker.kind, marker.y), std::pair(+LayerState::DepthMarker, 15));
            const LayerState belt = animation.GetLayerState(shape, 1);
            EXPECT_EQ(belt, (LayerState{.time = shape,
                                        .kind = firstPhase,
                                        .sourceX = 60 * shape,
                                        .width = 60,
                                        .height = 30,
                                        .y = -6}));
        }
    }
    for (const int station : {17, 58}) {
        EXPECT_EQ(furniture.GetAnimation(station).GetLayerState(0, 0).kind, +LayerState::Box);
    }

    const AnimationSet& poses = Get("poses");
    EXPECT_EQ(poses.GetAnimationCount(), 92);
    EXPECT_EQ(poses.GetAnimation(2).GetLayerState(0, 0).kind, 10) << "clothes";
    EXPECT_EQ(poses.GetAnimation(2).GetLayerState(0, 1).kind, 0) << "the head";
}

}  // namespace
}  // namespace heron
