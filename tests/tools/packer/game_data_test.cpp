#include <gtest/gtest.h>

#include <filesystem>
#include <fstream>

#include "framework/core/text_util.h"
#include "framework/core/whole_file.h"
#include "tests/tools/packer/packed_set.h"
#include "tools/packer/art_list.h"
#include "tools/packer/game_data.h"
#include "tools/packer/term_packer.h"
#include "tools/packer/text_table.h"

// Looks through the data folder that the build has made.

namespace heron {
namespace {

const std::filesystem::path Data = BUILD_DIR "/data";
const std::filesystem::path Pictures = SOURCE_DIR "/assets/pictures";

std::map<std::string, PackedSet> ReadSets() {
    std::map<std::string, PackedSet> sets;
    const TextTable table = TextTable::Read(Pictures / "sets.tsv");
    for (size_t row = 0; row < table.rows.size(); row++) {
        const std::string& name = table.Text(row, "Set");
        const std::string number = name == "pages" || name == "season" ? "0" : "";
        sets.emplace(name, PackedSet(Data / table.Text(row, "File"), "images" + number,
                                     "animations" + (name == "pages" ? number : "")));
    }
    return sets;
}

TEST(GameData, HoldsEveryListedAnimation) {
    const std::map<std::string, PackedSet> sets = ReadSets();
    for (const ArtEntry& entry : ReadArtList(Pictures / "index.tsv")) {
        SCOPED_TRACE(entry.set + " " + entry.name);
        const PackedSet& set = sets.at(entry.set);
        ASSERT_TRUE(set.animations.contains(entry.number));
        const PackedSet::Animation& animation = set.animations.at(entry.number);
        EXPECT_GE(animation.frames, static_cast<int>(entry.frames.size()));
        EXPECT_GE(animation.layers.size(), static_cast<size_t>(entry.layers));
        bool shows = entry.IsEmpty();
        for (const auto& layer : animation.layers) {
            for (const PackedSet::State& state : layer) {
                shows = shows || state.kind >= 0 || state.kind == -5;
            }
        }
        EXPECT_TRUE(shows) << "nothing is to be seen in any frame";
    }
}

TEST(GameData, ShowsOnlyWhatLiesInsideItsImages) {
    for (const auto& [name, set] : ReadSets()) {
        for (const auto& [number, animation] : set.animations) {
            SCOPED_TRACE(name + " " + std::to_string(number));
            for (const auto& layer : animation.layers) {
                ASSERT_EQ(layer.size(), static_cast<size_t>(animation.frames));
                for (size_t frame = 0; frame < layer.size(); frame++) {
                    const PackedSet::State& state = layer[frame];
                    EXPECT_EQ(state.time, static_cast<int>(frame));
                    if (state.kind < 0 || (name == "poses" && state.kind <= 10)) {
                        continue;  // shows nothing, or a part that depends on the person
                    }
                    ASSERT_TRUE(set.images.contains(state.kind));
                    const auto& image = set.images.at(state.kind);
                    ASSERT_TRUE(image);
                    EXPECT_LE(state.sourceX + state.width, image->width);
                    EXPECT_LE(state.sourceY + state.height, image->height);
                }
            }
        }
    }
}

// Some code asks for a layer by its number.
TEST(GameData, HasTheLayersThatCodeReadsByNumber) {
    const std::map<std::string, PackedSet> sets = ReadSets();
    const PackedSet& furniture = sets.at("furniture");
    for (const auto& [lane, firstImage] : {std::pair{34, 0}, {35, 8}}) {
        const auto& layers = furniture.animations.at(lane).layers;
        for (int shape = 0; shape < 12; shape++) {
            EXPECT_EQ(layers[0][shape].kind, -9);
            EXPECT_EQ(layers[0][shape].y, 15);
            const PackedSet::State& belt = layers[1][shape];
            EXPECT_EQ(std::tuple(belt.kind, belt.x, belt.y, belt.width, belt.height, belt.sourceX),
                      std::tuple(firstImage, 0, -6, 60, 30, 60 * shape));
        }
        for (int phase = 0; phase < 8; phase++) {
            EXPECT_EQ(furniture.images.at(firstImage + phase)->width, 720);
        }
    }
    for (const int station : {17, 58}) {
        for (const PackedSet::State& state : furniture.animations.at(station).layers[0]) {
            EXPECT_EQ(state.kind, -5);  // where the dish is made
        }
    }
    for (const auto& [number, pose] : sets.at("poses").animations) {
        for (int frame = 0; number > 1 && frame < pose.frames; frame++) {
            EXPECT_EQ(pose.layers[0][frame].kind, 10) << "the clothes of pose " << number;
            EXPECT_EQ(pose.layers[1][frame].kind, 0) << "the head of pose " << number;
        }
    }
    EXPECT_EQ(sets.at("interface").animations.at(52).layers[0][0].kind, -5);
    EXPECT_EQ(sets.at("common").animations.at(14).layers.size(), 9u);
}

// The outlines of people are drawn with black as transparent.
TEST(GameData, HasNoBlackPixels) {
    for (const auto& [name, set] : ReadSets()) {
        for (const auto& [slot, image] : set.images) {
            for (int y = 0; y < image->height; y++) {
                for (int x = 0; x < image->width; x++) {
                    const engine::Color8 c = image->Row(y)[x];
                    ASSERT_FALSE(c.a > 0 && c.r == 0 && c.g == 0 && c.b == 0)
                        << name << " image " << slot << " at " << x << ", " << y;
                }
            }
        }
    }
}

TEST(GameData, HasAHeadClothesAndIconsForEveryRecord) {
    const std::map<std::string, PackedSet> sets = ReadSets();
    const TextTable people = TextTable::Read(SOURCE_DIR "/assets/tables/characters.tsv");
    for (size_t row = 0; row < people.rows.size(); row++) {
        SCOPED_TRACE(people.Text(row, "Name"));
        EXPECT_TRUE(sets.at("heads").images.contains(people.Number(row, "BodyImage")));
        EXPECT_TRUE(sets.at("poses").images.contains(people.Number(row, "Clothes") + 10));
    }
    EXPECT_EQ(sets.at("poses").animations.size(), 92u);

    const TextTable growth = TextTable::Read(SOURCE_DIR "/assets/tables/growth.tsv");
    for (size_t row = 0; row < growth.rows.size(); row++) {
        EXPECT_TRUE(sets.at("dishes").images.contains(growth.Number(row, "Icon")));
    }
    const TextTable things = TextTable::Read(SOURCE_DIR "/assets/tables/furniture.tsv");
    for (size_t row = 0; row < things.rows.size(); row++) {
        const int graphic = things.Number(row, "Graphic");
        EXPECT_TRUE(
            sets.at(graphic < 1000 ? "furniture" : "season").animations.contains(graphic % 1000))
            << things.Text(row, "Name");
    }
    const TextTable items = TextTable::Read(SOURCE_DIR "/assets/tables/items.tsv");
    for (size_t row = 0; row < items.rows.size(); row++) {
        EXPECT_LT(items.Number(row, "Picture"), sets.at("interface").animations.at(14).frames);
    }
}

// A language pack names texts by number, so a number stays with its text whatever is added before
// it.
TEST(Terms, KeepTheirNumbers) {
    const std::filesystem::path tables = BUILD_DIR "/terms-test";
    std::filesystem::remove_all(tables);
    std::filesystem::create_directories(tables / "ja");
    const auto write = [&](const std::string& name, const std::string& text) {
        std::ofstream(tables / name) << text;
    };
    for (const std::string name :
         {"conversations", "words", "pages", "characters", "furniture", "items", "contests",
          "containers", "arrangements", "growth", "campaigns", "events"}) {
        write(name + ".tsv", "Flags\n");
    }
    write("ja/main.tsv", "English\tJapanese\nPlay\t1\nRain\t2\n");
    write("terms.tsv", "Category\tText\n");
    write("messages.tsv", "Text\nRain\nSun\nRain\n");
    const auto file = [&](size_t index) {
        return std::string(AsText(PackTerms(tables)[index].second));
    };
    EXPECT_EQ(file(0), "0,messages,0-0&2-0,Rain\n1,messages,1-0,Sun\n2,builtin,0-0,Play\n");
    EXPECT_EQ(file(1), "2,builtin,0,Play\n");

    EXPECT_EQ(RecordTerms(tables), 3);
    write("messages.tsv", "Text\nFog, thick\nSun\n");
    EXPECT_EQ(
        file(0),
        "1,messages,1-0,Sun\n2,builtin,0-0,Play\n3,messages,0-0,Fog, thick\n4,builtin,0-0,Rain\n");
    EXPECT_EQ(RecordTerms(tables), 2);
    EXPECT_EQ(RecordTerms(tables), 0);
    std::filesystem::remove_all(tables);
}

TEST(GameData, IsWholeAndTheSameFromTheSameSources) {
    const std::filesystem::path again = BUILD_DIR "/data-again";
    std::filesystem::remove_all(again);
    for (const std::string& missing : PackGameData({SOURCE_DIR "/assets", again, {}, {}})) {
        ADD_FAILURE() << missing << " is not drawn or composed yet";
    }
    int files = 0;
    for (const auto& entry : std::filesystem::recursive_directory_iterator(again)) {
        if (entry.is_regular_file()) {
            const auto name = std::filesystem::relative(entry.path(), again);
            EXPECT_EQ(WholeFile::Read(entry.path()), WholeFile::Read(Data / name)) << name;
            files++;
        }
    }
    EXPECT_GT(files, 30);
    std::filesystem::remove_all(again);
}

}  // namespace
}  // namespace heron
