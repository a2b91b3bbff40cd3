/*
 * Loads the sets from the built data folder as the game does and holds them against the tables and
 * pictures they come from. The fixture reads every archive once before its first test and keeps
 * the sets in a static map, which its tests only read. Some of those tests follow numbers from the
 * tables to images and animations, others draw frames or look at single pixels. The tests without
 * the fixture write small inputs to temporary folders, or pack everything anew and compare the
 * result with the first folder. The data folder must therefore be built before the tests run.
 */
#include <gtest/gtest.h>

#include <filesystem>
#include <fstream>
#include <functional>
#include <map>
#include <numeric>
#include <span>

#include "assets/art_ids.h"
#include "framework/animation/animation_set.h"
#include "framework/core/bytes/whole_file.h"
#include "framework/data/codec/checksum.h"
#include "game/data/notices.h"
#include "platform/engine/application.h"
#include "tests/folders.h"
#include "tests/support/temp_folder.h"
#include "tools/packer/art_list.h"
#include "tools/packer/game_data.h"
#include "tools/packer/table_packer.h"
#include "tools/packer/term_packer.h"
#include "tools/packer/text_table.h"

// Looks through the data folder that the build has made.

namespace heron {
namespace {

const std::filesystem::path Data = BUILD_DIR "/data";
const std::filesystem::path Pictures = SOURCE_DIR "/assets/pictures";

// All sets, as the game loads them.
class GameData : public testing::Test {
  protected:
    // Some archives hold several sets, each with lists of its own.
    static void SetUpTestSuite() {
        const TextTable table = TextTable::Read(Pictures / "sets.tsv");
        for (size_t row = 0; row < table.rows.size(); ++row) {
            const std::string& name = table.Text(row, "Set");
            const Bytes archive = WholeFile::Read(Data / table.Text(row, "File")).value();
            // The archive of pages holds nine sets and that of season four, so each of their
            // variants is loaded from the same bytes with other list names.
            const int count = name == "pages" ? 9 : name == "season" ? 4 : 1;
            for (int i = 0; i < count; ++i) {
                SetLists lists;
                // A digit from 0 on, added to the name of a list, picks the variant. For pages
                // both lists carry it. The four sets of season have image lists of their own but
                // share one list of animations, so a season changes the pictures and not how they
                // move.
                lists.images += count > 1 ? std::to_string(i) : "";
                lists.animations += name == "pages" ? std::to_string(i) : "";
                sets[name].push_back(std::make_unique<AnimationSet>(lists));
                sets[name].back()->LoadFromBytes(archive, name);
            }
        }
    }
    // The map is static, so without this the sets would live on until the program exits.
    static void TearDownTestSuite() { sets.clear(); }

    // Gives the first variant, so a test that uses this sees number 0 of pages and of season. An
    // unknown name throws instead of adding an empty entry to the map.
    static const AnimationSet& Get(const std::string& name) { return *sets.at(name).front(); }
    static bool HasImage(const std::string& name, int number) {
        return Get(name).GetImages().Find(number) != nullptr;
    }

    static inline std::map<std::string, std::vector<std::unique_ptr<AnimationSet>>> sets;
};

// Draws every frame and tells whether any of them shows something.
bool IsSeen(const AnimationSet& set, int number) {
    const Animation& animation = set.GetAnimation(number);
    const IntRect bounds = animation.GetBounds();
    // Any pixel that differs from this colour afterwards has been drawn. Something painted in
    // exactly this colour would pass for nothing.
    constexpr Argb Ground = GetColorOfRGB(1, 2, 3);
    // Bounds without any extent have a width or height of 0, and the image still needs one pixel
    // to be created and filled.
    const auto image = Image::CreateBlank(std::max(bounds.width, 1), std::max(bounds.height, 1));
    image->Fill(Ground);
    // The frames are drawn on top of one another without clearing in between, since one visible
    // frame is enough for the answer.
    for (int frame = 0; frame < animation.GetFrameCount(); ++frame) {
        // Moves the upper left corner of the bounds to 0, 0. With bounds that begin at -22, -4 the
        // drawing goes to 22, 4, and nothing is cut off at the left or the top.
        set.DrawAt(*image->GetGraphics(), number, frame, static_cast<float>(-bounds.x),
                   static_cast<float>(-bounds.y));
    }
    const std::vector<Argb> pixels = image->GetPixels(0, 0, image->GetWidth(), image->GetHeight());
    return std::ranges::any_of(pixels, [](Argb pixel) { return pixel != Ground; });
}

TEST_F(GameData, ShowsEveryListedAnimation) {
    for (const ArtEntry& entry : ReadArtList(Pictures / "index.tsv")) {
        // Each variant has to show the entry, not just the first, because their images differ.
        for (const auto& set : sets.at(entry.set)) {
            SCOPED_TRACE(entry.set + " " + entry.name);
            const Animation& animation = set->GetAnimation(entry.number);
            // The list gives the least that must be there. An animation may have more frames or
            // layers than its entry names.
            EXPECT_GE(animation.GetFrameCount(), static_cast<int>(entry.frames.size()));
            EXPECT_GE(animation.GetLayerCount(), entry.layers);
            if (entry.set != "poses") {  // their parts depend on the person
                // A box as the sole layer marks a place and draws nothing, so such an animation
                // has to stay unseen although its entry isn't empty. The count is compared first,
                // so that the state is read only where a layer exists.
                const bool isBox = animation.GetLayerCount() == 1 &&
                                   animation.GetLayerState(0, 0).kind == LayerState::Box;
                EXPECT_EQ(IsSeen(*set, entry.number), !entry.IsEmpty() && !isBox);
            }
        }
    }
}

TEST_F(GameData, ShowsOnlyWhatLiesInsideItsImages) {
    for (const auto& [name, variants] : sets) {
        const AnimationSet& set = *variants.front();
        for (int number = 0; number < set.GetAnimationCount(); ++number) {
            // Numbers may have gaps. Find gives null for them, and the condition of the next loop
            // then skips the number.
            const Animation* animation = set.FindAnimation(number);
            for (int t = 0; animation && t < animation->GetFrameCount(); ++t) {
                SCOPED_TRACE(name + " " + std::to_string(number));
                for (const LayerState& state : animation->GetFrameStates(t)) {
                    // In poses the kinds 0 to 10 are places for parts that are filled in for each
                    // person, and the set's own pictures are looked up from 11 on here. In the
                    // other sets a kind from 0 on is the number of an image.
                    if (state.kind < 0 || (name == "poses" && state.kind <= 10)) {
                        continue;  // shows nothing, or a part that depends on the person
                    }
                    // Ends the test when the image is missing, because the lines below need it to
                    // measure against.
                    ASSERT_TRUE(HasImage(name, state.kind));
                    const Image& image = set.GetImages().Get(state.kind);
                    // A part may end exactly at the edge: one that starts at 660 and is 60 wide
                    // just fits into an image of 720.
                    EXPECT_LE(state.sourceX + state.width, image.GetWidth());
                    EXPECT_LE(state.sourceY + state.height, image.GetHeight());
                }
            }
        }
    }
}

// Some code asks for a layer by its number.
TEST_F(GameData, HasTheLayersThatCodeReadsByNumber) {
    // The name is a template parameter because the art of each set has an enumeration of its own.
    // The cast turns either of them into the number of the animation.
    const auto find = [](const std::string& set, auto name) -> const Animation& {
        return Get(set).GetAnimation(static_cast<int>(name));
    };
    const auto rect = [&](const std::string& set, auto name, int layer) {
        return find(set, name).GetLayerRect(0, layer);
    };
    EXPECT_EQ(rect("interface", InterfaceArt::HeldCellMark, 0), (IntRect{0, 0, 60, 30}));
    EXPECT_EQ(rect("interface", InterfaceArt::MapCursor, 0), (IntRect{0, 0, 60, 30}));
    EXPECT_EQ(rect("interface", InterfaceArt::OverheadBox, 0), (IntRect{-22, -4, 44, 18}));
    EXPECT_EQ(rect("interface", InterfaceArt::SpendingGauge, 0).width, 40);
    EXPECT_EQ(rect("common", CommonArt::NoticePlate, 0), (IntRect{0, 0, 310, 170}));
    EXPECT_EQ(rect("common", CommonArt::NoticePlate, 1).width, 48);
    EXPECT_EQ(rect("common", CommonArt::NoticePlate, 2).width, 24);
    EXPECT_EQ(find("common", CommonArt::WindowParts).GetLayerCount(), 9);
    // The kind of this layer is the number of the image it shows, which leads to the picture whose
    // width is checked next.
    const LayerState close = find("common", CommonArt::CloseButton).GetLayerState(0, 0);
    EXPECT_EQ(Get("common").GetImages().Get(close.kind).GetWidth(), 32) << "a picture of its own";

    const AnimationSet& furniture = Get("furniture");
    // The two lanes are built alike and differ in where their images begin: lane 34 uses images 0
    // to 7 and lane 35 uses 8 to 15, one for each phase.
    for (const auto& [lane, firstImage] : {std::pair{34, 0}, {35, 8}}) {
        // The shape is the number of the frame. Each takes a column of 60 pixels from the image,
        // so shape 3 begins at 180 and shape 11 ends at 720, the width that is checked for each
        // phase below.
        for (int shape = 0; shape < 12; ++shape) {
            const LayerState marker = furniture.GetAnimation(lane).GetLayerState(shape, 0);
            EXPECT_EQ(std::pair(marker.kind, marker.y), std::pair(+LayerState::DepthMarker, 15));
            // The whole state is compared, so the fields that aren't named here must have their
            // default values too.
            EXPECT_EQ(furniture.GetAnimation(lane).GetLayerState(shape, 1),
                      (LayerState{.time = shape,
                                  .kind = firstImage,
                                  .sourceX = 60 * shape,
                                  .width = 60,
                                  .height = 30,
                                  .y = -6}));
            // The stool is left out while nobody can be served there.
            EXPECT_EQ(furniture.GetAnimation(lane).GetLayerState(shape, 3).kind >= 0, shape < 2);
        }
        for (int phase = 0; phase < 8; ++phase) {
            EXPECT_EQ(furniture.GetImages().Get(firstImage + phase).GetWidth(), 720);
        }
    }
    for (const int station : {17, 58}) {
        for (int facing = 0; facing < 4; ++facing) {  // where the dish is made
            EXPECT_EQ(furniture.GetAnimation(station).GetLayerState(facing, 0).kind,
                      +LayerState::Box);
        }
    }
    const AnimationSet& poses = Get("poses");
    EXPECT_EQ(poses.GetAnimationCount(), 92);
    for (int facing = 0; facing < 4; ++facing) {  // from behind no bite is seen
        // Poses 22 to 25 are the same pose in the four facings, and the bite is layer 2 of their
        // second frame. A kind below 0 means that the layer shows nothing.
        const LayerState bite = poses.GetAnimation(22 + facing).GetLayerState(1, 2);
        EXPECT_EQ(bite.kind >= 0, facing == 1 || facing == 2) << facing;
    }
    const auto biteOf = [&poses](int pose) {
        return poses.GetAnimation(pose).GetLayerState(1, 2).y;
    };
    // Pose 24 is the one with facing 2 from the block above. As y grows downwards, 2 more means
    // two pixels lower.
    EXPECT_EQ(biteOf(64), biteOf(24) + 2) << "the mouth of those who stoop lies lower";
    // Poses 0 and 1 are left out of this rule. From 2 on, each frame needs the clothes in layer 0
    // and the head in layer 1, whatever else it shows.
    for (int number = 2; number < poses.GetAnimationCount(); ++number) {
        const Animation& pose = poses.GetAnimation(number);
        for (int frame = 0; frame < pose.GetFrameCount(); ++frame) {
            EXPECT_EQ(pose.GetLayerState(frame, 0).kind, 10) << "the clothes of pose " << number;
            EXPECT_EQ(pose.GetLayerState(frame, 1).kind, 0) << "the head of pose " << number;
        }
    }
}

// The outlines of people are drawn with black as transparent.
TEST_F(GameData, HasNoBlackPixels) {
    for (const auto& [name, variants] : sets) {
        for (const auto& set : variants) {
            for (int number = 0; number < set->GetImages().own.GetCount(); ++number) {
                const Image* image = set->GetImages().Find(number);
                for (int y = 0; image && y < image->GetHeight(); ++y) {
                    for (const engine::Color8& c :
                         std::span(image->GetTexture()->Row(y), image->GetWidth())) {
                        // Just the exact black 0, 0, 0 is forbidden, so an outline of 1, 0, 0
                        // passes. A pixel with alpha 0 may have any colour, as it isn't seen
                        // anyway. The test ends at the first find, which keeps a wrong image from
                        // reporting thousands of pixels.
                        ASSERT_FALSE(c.a > 0 && c.r == 0 && c.g == 0 && c.b == 0)
                            << name << " image " << number << " in row " << y;
                    }
                }
            }
        }
    }
}

// Sums up the light of a cell's pixels in the columns from..to, over those that are seen.
double Brightness(const Image& sheet, int row, int from, int to) {
    constexpr int Cell = 32;
    double light = 0;
    int count = 0;
    for (int y = row * Cell; y < (row + 1) * Cell; ++y) {
        for (int x = from; x <= to; ++x) {
            const engine::Color8 c = sheet.GetTexture()->Row(y)[x];
            light += c.a > 0 ? c.r + c.g + c.b : 0;
            count += c.a > 0;
        }
    }
    // The mean makes areas with different numbers of seen pixels comparable. Where no pixel is
    // seen this is 0 / 0, which is not a number, and the comparison in the test below then fails.
    return light / count;
}

// Those who look right are drawn from the same pictures as those who look left, turned over.
TEST_F(GameData, LightsEverybodyFromTheLeftWhereverTheyLook) {
    const TextTable clothes = TextTable::Read(Pictures / "poses" / "clothes.tsv");
    for (size_t row = 0; row < clothes.rows.size(); ++row) {
        // The images of clothes begin at 10, so clothes 3 are image 13. The same step of 10 is
        // used wherever this file looks up clothes.
        const Image& sheet = Get("poses").GetImages().Get(clothes.Number(row, "Number") + 10);
        for (int facing = 0; facing < 4; ++facing) {
            // The two strips mirror each other in a cell of 32 pixels: 31 - 7 = 24 and 31 - 9 =
            // 22. A picture that was merely turned over would have its light on the right and
            // fail.
            EXPECT_GT(Brightness(sheet, facing, 7, 9), Brightness(sheet, facing, 22, 24))
                << clothes.Text(row, "Name") << ", facing " << facing;
        }
    }
}

// Of everybody in the tables, as they stand before us: their heads, and their clothes below.
TEST_F(GameData, NobodyLooksLikeSomebodyElse) {
    constexpr int Cell = 32, LooksAtUs = 2 * Cell, Least = 40;  // pixels of some 500
    const TextTable people = ReadTables(SOURCE_DIR "/assets").at("characters");
    std::vector<std::vector<Argb>> looks;
    for (size_t row = 0; row < people.rows.size(); ++row) {
        const Image& head = Get("heads").GetImages().Get(people.Number(row, "BodyImage"));
        const Image& worn = Get("poses").GetImages().Get(people.Number(row, "Clothes") + 10);
        // Each look is one list of 2048 pixels, the 1024 of the head followed by the 1024 of the
        // clothes. The order must be the same for everybody, because the lists are compared place
        // by place.
        looks.push_back(head.GetPixels(0, LooksAtUs, Cell, Cell));
        const std::vector<Argb> clothes = worn.GetPixels(0, LooksAtUs, Cell, Cell);
        looks.back().insert(looks.back().end(), clothes.begin(), clothes.end());
        // Comparing with the earlier rows alone takes each pair once and nobody with themselves.
        for (size_t other = 0; other < row; ++other) {
            // Counts the places where both have the same pixel: equal_to gives 1 or 0, and plus
            // adds them up. With 2008 alike, 40 differ, which is just enough; with 2009 the test
            // fails. Transparent places that agree count as alike.
            const int alike =
                std::inner_product(looks[row].begin(), looks[row].end(), looks[other].begin(), 0,
                                   std::plus(), std::equal_to());
            EXPECT_GE(2 * Cell * Cell - alike, Least)
                << people.Text(row, "Title") << " and " << people.Text(other, "Title");
        }
    }
}

// The colour that most of a picture's part has, without its outline.
engine::Color8 MainColour(const Image& image, const IntRect& part, int darkest = 230) {
    std::map<Argb, int> counts;
    for (const Argb pixel : image.GetPixels(part.x, part.y, part.width, part.height)) {
        const engine::Color8 c = ToColor8(pixel);
        // Dark pixels still get an entry, but with a count of 0. So the map has something to
        // choose from even if the whole part is dark. With the usual limit, 76, 77, 77 adds up to
        // 230 and is left out, while 77, 77, 77 counts.
        counts[pixel] += c.a > 0 && c.r + c.g + c.b > darkest;
    }
    // When two colours are equally frequent, the one with the smaller value wins, since the map is
    // sorted and the first maximum is taken.
    return ToColor8(
        std::ranges::max_element(counts, {}, &std::pair<const Argb, int>::second)->first);
}

// Judges sit before the cloth of their table, entrants stand before the back wall.
TEST_F(GameData, ContestsShowEverybodyBeforeAnotherColour) {
    constexpr int Cell = 32, Least = 100;
    // Adds up the distances of the three channels, from 0 for the same colour to 765 between black
    // and white. Alpha plays no part.
    const auto difference = [](const engine::Color8& a, const engine::Color8& b) {
        return std::abs(a.r - b.r) + std::abs(a.g - b.g) + std::abs(a.b - b.b);
    };
    // Takes a strip as wide as the layer, `top` pixels below its upper edge, from the image that
    // the layer shows. The limit of 0 lets dark colours count as well, because a cloth or wall may
    // be dark all over.
    const auto stage = [](StageArt art, int top, int height) {
        const Animation& picture = Get("stage").GetAnimation(static_cast<int>(art));
        const LayerState layer = picture.GetLayerState(0, 0);
        return MainColour(picture.GetImages().Get(layer.kind),
                          {layer.sourceX, layer.sourceY + top, layer.width, height}, 0);
    };
    const engine::Color8 cloth = stage(StageArt::JudgeTable, 19, 15);
    const engine::Color8 wall = stage(StageArt::Backdrop, 5, 100);
    const TextTable people = ReadTables(SOURCE_DIR "/assets").at("characters");
    for (size_t row = 0; row < people.rows.size(); ++row) {
        SCOPED_TRACE(people.Text(row, "Name"));
        const Image& head = Get("heads").GetImages().Get(people.Number(row, "BodyImage"));
        const Image& clothes = Get("poses").GetImages().Get(people.Number(row, "Clothes") + 10);
        // The head is taken from row 3 against the cloth and from row 2 against the wall, as the
        // two roles face different ways.
        EXPECT_GE(difference(MainColour(head, {0, 3 * Cell, Cell, Cell}), cloth), Least);
        EXPECT_GE(difference(MainColour(head, {0, 2 * Cell, Cell, Cell}), wall), Least);
        EXPECT_GE(difference(MainColour(clothes, {0, 2 * Cell, Cell, Cell}), wall), Least);
    }
}

TEST_F(GameData, HasAHeadClothesAndIconsForEveryRecord) {
    const TextTable people = ReadTables(SOURCE_DIR "/assets").at("characters");
    for (size_t row = 0; row < people.rows.size(); ++row) {
        SCOPED_TRACE(people.Text(row, "Name"));
        EXPECT_TRUE(HasImage("heads", people.Number(row, "BodyImage")));
        EXPECT_TRUE(HasImage("poses", people.Number(row, "Clothes") + 10));
    }
    const TextTable growth = TextTable::Read(SOURCE_DIR "/assets/tables/growth.tsv");
    for (size_t row = 0; row < growth.rows.size(); ++row) {
        EXPECT_TRUE(HasImage("dishes", growth.Number(row, "Icon")));
    }
    const TextTable things = TextTable::Read(SOURCE_DIR "/assets/tables/furniture.tsv");
    for (size_t row = 0; row < things.rows.size(); ++row) {
        const int graphic = things.Number(row, "Graphic");
        // Numbers from 1000 on belong to season: 1003 is its animation 3, while 14 is animation 14
        // of furniture. Looking at the first variant is enough, as all four load the same list of
        // animations.
        EXPECT_TRUE(Get(graphic < 1000 ? "furniture" : "season").FindAnimation(graphic % 1000))
            << things.Text(row, "Name");
    }
    const TextTable items = TextTable::Read(SOURCE_DIR "/assets/tables/items.tsv");
    const Animation& pictures =
        Get("interface").GetAnimation(static_cast<int>(InterfaceArt::MarketItem));
    for (size_t row = 0; row < items.rows.size(); ++row) {
        // The picture of an item is a frame of one animation. Frames count from 0, so the number
        // must stay below their count.
        EXPECT_LT(items.Number(row, "Picture"), pictures.GetFrameCount());
    }
}

TEST_F(GameData, HasEverySound) {
    engine::ApplicationSettings settings;
    settings.headless = true;
    // The archive of sounds is named without a folder below, so the application has to be started
    // with the built folder before the set is loaded.
    settings.folders.shipped = Data;
    engine::Application::Start(settings);
    AnimationSet set;
    set.LoadFromArchiveEntry("sounds.dat");
    // Has to hold before the loop, which takes a sound from each slot up to this count.
    ASSERT_EQ(set.GetSounds().GetCount(), +Notices::SoundCount);
    for (int slot = 0; slot < Notices::SoundCount; ++slot) {
        const std::shared_ptr<Sound> sound = set.GetSounds()[slot];
        ASSERT_TRUE(sound) << slot;
        EXPECT_TRUE(sound->clip) << slot;
    }
    engine::Application::Stop();
}

// A language pack names texts by number, so a number stays with its text whatever is added before
// it.
TEST(Terms, KeepTheirNumbers) {
    const TempFolder folder;
    const std::filesystem::path file = folder.path / "terms.tsv";
    // The list of recorded terms starts with its header alone, so that no text has a number yet.
    std::ofstream(file) << "Category\tText\n";
    Tables tables;
    // These tables have no rows and so add no texts, which leaves the two tables below as the
    // source of all that is packed.
    for (const std::string name :
         {"conversations", "words", "pages", "characters", "furniture", "items", "contests",
          "containers", "arrangements", "growth", "campaigns", "events"}) {
        tables[name] = {name, {"Flags"}, {}};
    }
    tables["ja/main"] = {"main", {"English", "Japanese"}, {{"Play", "1"}, {"Rain", "2"}}};
    tables["messages"] = {"messages", {"Text"}, {{"Rain"}, {"Sun"}, {"Rain"}}};
    // Both helpers read the file anew each time, so packing sees what recording has written in
    // between.
    const auto packed = [&] {
        tables["terms"] = TextTable::Read(file);
        return std::string(AsText(PackTerms(tables)[0].second));
    };
    const auto record = [&] {
        tables["terms"] = TextTable::Read(file);
        return RecordTerms(tables, file);
    };
    // Unrecorded texts are numbered in the order they are met. Rain stands in rows 0 and 2 of the
    // messages and gets one line with both places. The Rain of the main table has no line of its
    // own as long as the messages have that text.
    EXPECT_EQ(packed(), "0,messages,0-0&2-0,Rain\n1,messages,1-0,Sun\n2,builtin,0-0,Play\n");

    EXPECT_EQ(record(), 3);
    tables["messages"].rows = {{"Fog, thick"}, {"Sun"}};
    // Number 0 belongs to the Rain of the messages, which is gone, and it isn't given to another
    // text. Sun and Play keep 1 and 2, and the new texts follow with 3 and 4. Rain counts as new
    // here because it now comes from another category.
    EXPECT_EQ(
        packed(),
        "1,messages,1-0,Sun\n2,builtin,0-0,Play\n3,messages,0-0,Fog, thick\n4,builtin,0-0,Rain\n");
    // The result is the number of terms added, so recording once more without a change gives 0.
    EXPECT_EQ(record(), 2);
    EXPECT_EQ(record(), 0);
}

// The packs of players name the texts of the first version by these numbers. Whoever changes a text
// adds a new one and leaves the old line alone.
TEST(Terms, OfTheFirstVersionStayForEver) {
    constexpr size_t FirstVersion = 2608;
    const TextTable recorded = TextTable::Read(SOURCE_DIR "/assets/tables/terms.tsv");
    // The loop below reads this many rows by index, so a shorter table must end the test here.
    ASSERT_GE(recorded.rows.size(), FirstVersion);
    std::string texts;
    for (size_t number = 0; number < FirstVersion; number++) {
        texts += recorded.rows[number][0] + "\t" + recorded.rows[number][1] + "\n";
    }
    // One sum covers category and text of these rows in their order, so changing, removing or
    // swapping any of them shows. Rows added behind them don't matter.
    EXPECT_EQ(Checksum::Compute(AsBytes(texts)), 0x911A2D70u);
}

TEST(Packer, NamesAThingThatHasNoPicture) {
    const TempFolder assets;
    std::filesystem::create_directories(assets.path / "tables");
    // The real pictures are linked in, so that the table of furniture written below is what makes
    // the packing fail.
    std::filesystem::create_directory_symlink(Pictures, assets.path / "pictures");
    std::ofstream(assets.path / "tables/furniture.tsv")
        << "Name\tGraphic\nBench\t14\nPiano\t9999\n";
    try {
        PackGameData({assets.path, assets.path / "data", {}, {}});
        // Reached only if packing went through without an exception.
        ADD_FAILURE() << "the game would not start";
    } catch (const std::invalid_argument& error) {
        // Bench comes first and has a picture, so the message must name Piano. What follows this
        // beginning is left open.
        EXPECT_TRUE(std::string(error.what()).starts_with("furniture.tsv: Piano has no picture"));
    }
}

TEST(Packer, NamesARowWithOtherColumns) {
    const TempFolder folder;
    const std::filesystem::path file = folder.path / "items.tsv";
    const auto read = [&](const char* text) -> std::string {
        // The stream is a temporary, closed at the end of this statement, so the text is in the
        // file before it is read. Each call replaces the text of the one before.
        std::ofstream(file) << text;
        try {
            TextTable::Read(file);
        } catch (const std::invalid_argument& error) {
            return error.what();
        }
        return "";
    };
    EXPECT_EQ(read("# Goods\nName\tPrice\nRice\t20\nSalt\n"),
              "items.tsv:4: 1 columns instead of 2");
    // A tab at the end of a row begins one more column, even if nothing stands in it.
    EXPECT_EQ(read("Name\tPrice\nRice\t20\t\n"), "items.tsv:2: 3 columns instead of 2");
    // A last heading that ends in dots takes any further values, so three columns under two
    // headings are accepted.
    EXPECT_EQ(read("Order\tNumbers...\nsize\t24\t24\n"), "");
}

TEST(Packer, GivesTheSameFromTheSameSourcesAndLacksNothing) {
    const std::filesystem::path again = BUILD_DIR "/data-again";
    // An earlier run that was broken off may have left files here, and they would be compared as
    // if they were new.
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
    // Without this, the test would also pass if the loop had found no files to compare.
    EXPECT_GT(files, 30);
    std::filesystem::remove_all(again);
}

}  // namespace
}  // namespace heron
