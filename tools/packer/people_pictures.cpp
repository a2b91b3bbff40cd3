/*
 * Draws sheets of heads and clothes, a row for each facing, and turns the rows of poses.tsv into
 * animations that combine them. PackPeople reads the tables, DrawSheets maps each number to its
 * drawn bitmap, and PackSheets stores the bitmaps in the set. PoseWriter draws nothing: its keys
 * name a kind, Head or Clothes, and a place on the 32 pixel grid, so one pose fits different
 * people. Model puts two sheets into such a pose for the contact sheet. The columns and rows used
 * in poses must therefore agree with what the art scripts draw.
 */
#include "tools/packer/people_pictures.h"

#include <cctype>
#include <map>
#include <stdexcept>

#include "framework/core/text/text_util.h"
#include "tools/packer/facing_tables.h"
#include "tools/packer/picture_packer.h"
#include "tools/packer/text_table.h"

namespace heron {

namespace {

constexpr int Cell = 32;
constexpr int Facings = Direction::Count;  // rows of a sheet
// Added to clothes numbers up to LastShortPart to get the image slot: 5 goes to 15 and 89 to 99,
// while 120 stays at 120. Clothes 90 to 99 would meet the slots of 80 to 89, and SetWriter refuses
// a slot that is taken.
constexpr int ClothesSlot = 10;
constexpr int LastShortPart = 89;  // clothes with a higher number are stored at the number itself

// What a layer's kind says in this set instead of an image.
enum PartKind { Head = 0, Bite = 2, Clothes = 10 };

// A sheet with a column for each drawing. The two facings that look right are those that look left,
// mirrored; `right` tells the picture to paint their light for that.
Bitmap DrawPersonSheet(const Artist& artist, const std::string& picture, Artist::Wish wish,
                       int columns) {
    Bitmap sheet(columns * Cell, Facings * Cell);
    // The wish is a copy, so the box and the numbers set here do not reach the caller.
    wish.box = {0, 0, Cell, Cell};
    for (int column = 0; column < columns; column++) {
        wish.numbers["c"] = column;
        for (int facing = 0; facing < Facings; facing++) {
            const auto row = static_cast<size_t>(facing);
            // PaintedAs differs from the facing itself in the mirrored rows. There the cell is
            // drawn with `right` set and turned over afterwards, so the script must already paint
            // its light the other way round.
            const bool right = FacingTables::PaintedAs[row] != facing;
            wish.numbers["right"] = right;
            wish.numbers["away"] = FacingTables::ShowsBack[row];
            // Flatten gives a bitmap of exactly one cell; column 2 of facing 1 lands at 64, 32.
            const Bitmap cell = Flatten(artist.Draw(picture, wish), wish.box);
            Copy(right ? MirrorColumns(cell) : cell, sheet, column * Cell, facing * Cell);
        }
    }
    return sheet;
}

// The heads or the clothes of everybody, by their numbers.
std::map<int, Bitmap> DrawSheets(const TextTable& rows, const std::string& picture, int columns,
                                 const ArtScript& script) {
    std::map<int, Bitmap> sheets;
    for (size_t row = 0; row < rows.rows.size(); row++) {
        Artist::Wish wish;
        for (const std::string& column : rows.columns) {
            // The first letter becomes small and the rest stays, so a column `Name` is the text
            // `name` for the script.
            std::string name = column;
            name[0] = static_cast<char>(std::tolower(static_cast<unsigned char>(name[0])));
            wish.texts[name] = rows.Text(row, column);
        }
        // If a number occurs twice, the later drawing replaces the earlier one here. When the rows
        // are packed, the second one then fails in SetWriter, because its slot is taken.
        sheets[rows.Number(row, "Number")] =
            DrawPersonSheet(Artist(script), picture, wish, columns);
    }
    return sheets;
}

// The rows and the sheets must come from the same table: a number without a sheet makes at()
// throw.
void PackSheets(const TextTable& rows, const std::map<int, Bitmap>& sheets,
                const std::string& picture, SetWriter& set, ContactSheet& contact) {
    for (size_t row = 0; row < rows.rows.size(); row++) {
        const int number = rows.Number(row, "Number");
        const Bitmap& sheet = sheets.at(number);
        const int columns = sheet.Width() / Cell;
        const bool clothes = picture == "Clothes";
        set.AddImage(picture + std::to_string(number), sheet,
                     clothes && number <= LastShortPart ? number + ClothesSlot : number);
        // Row 2 is shown whole. Row 3 is shown whole for clothes, but just its first cell for
        // heads.
        contact.Add(std::to_string(number) + " " + rows.Text(row, "Name"),
                    {Crop(sheet, 0, 2 * Cell, columns * Cell, Cell),
                     Crop(sheet, 0, 3 * Cell, clothes ? columns * Cell : Cell, Cell)});
    }
}

// Dresses a pose for the contact sheet.
class Model {
  public:
    Model(Bitmap headSheet, Bitmap clothesSheet)
        : head(std::move(headSheet)), clothes(std::move(clothesSheet)) {}

    std::vector<Bitmap> Show(const AnimationData& pose) const {
        std::vector<Bitmap> frames;
        for (int frame = 0; frame < pose.frames; frame++) {
            // Keys count from a point that lies at 18, 38 in this picture. Standing clothes at
            // -16, -30 thus begin at 2, 8 and end at 34, 40. Later layers cover earlier ones, so
            // the order in the pose decides what lies on top.
            Bitmap picture(36, 42);
            for (const std::vector<KeyState>& layer : pose.layers) {
                const KeyState& key = layer[frame];
                // Another kind, such as Bite, has no sheet here and is passed over.
                if (key.kind == Head || key.kind == Clothes) {
                    const Bitmap& sheet = key.kind == Head ? head : clothes;
                    Blit(Crop(sheet, key.sourceX, key.sourceY, key.width, key.height), picture,
                         18 + key.x, 38 + key.y);
                }
            }
            frames.push_back(std::move(picture));
        }
        return frames;
    }

  private:
    Bitmap head;
    Bitmap clothes;
};

// The frames of a pose, one word each: `_` when he sits, the column of the clothes, and the head.
class PoseWriter {
    static constexpr char BreathedOut = '7';  // a column of the clothes

  public:
    // Keeps a reference to the table, which must outlive the writer. Moves, Lifts and Turns may be
    // empty; otherwise each needs a number for every frame, or at() throws in Make.
    PoseWriter(const TextTable& known, size_t line) : table(known), row(line) {
        frames = TextUtil::SplitFields(table.Text(row, "Frames"), " ");
        moves = TextUtil::SplitInts(table.Text(row, "Moves"), " ");
        lifts = TextUtil::SplitInts(table.Text(row, "Lifts"), " ");
        turns = TextUtil::SplitInts(table.Text(row, "Turns"), " ");
        headLower = table.Number(row, "HeadLower");
        // Counted from the lowered head, so that the bite goes down with it: HeadLower 2 and
        // BiteLower 1 give 3.
        biteLower = headLower + table.Number(row, "BiteLower");
        eats = table.Number(row, "Eats") != 0;
    }

    AnimationData Make(int facing) const {
        AnimationData pose{static_cast<int>(frames.size()), {}, {}};
        // Clothes are layer 0, the head lies over them in layer 1, and the bite comes on top.
        pose.layers.resize(eats ? 3 : 2);
        for (size_t frame = 0; frame < frames.size(); frame++) {
            // A turn replaces the facing that the pose is made for. Lifts count upwards while y
            // grows downwards, so a lift of 3 becomes -3.
            const int look = turns.empty() ? facing : turns.at(frame);
            const int x = moves.empty() ? 0 : moves.at(frame);
            const int y = lifts.empty() ? 0 : -lifts.at(frame);
            std::string_view word = frames[frame];
            // The word `_3s` means sitting, clothes from column 3 at sourceX 96, and head `s` from
            // column 1 at 32. Without the `_`, exactly two characters must be left.
            const bool sits = word.starts_with('_');
            word.remove_prefix(sits ? 1 : 0);
            if (word.size() != 2) {
                throw std::invalid_argument("poses.tsv has a frame '" + frames[frame] + "'");
            }
            // Both postures use the same cell, but sitting takes just its upper 26 rows, from y
            // -26 to 0. Standing takes all 32, from -30 to 2.
            pose.layers[0].push_back({Clothes, x - 16, y - (sits ? 26 : 30), Cell, sits ? 26 : Cell,
                                      (word[0] - '0') * Cell, look * Cell});
            // In the column for breathing out the head sinks by one pixel.
            const int neck = headLower + (word[0] == BreathedOut ? 1 : 0);
            pose.layers[1].push_back({Head, x - 16, y - (sits ? 30 : 34) + neck, Cell, Cell,
                                      HeadColumn(word[1]), HeadFacing(word[1], look) * Cell});
            if (eats) {
                // Frames without a bite still get a key, since each layer needs one for each
                // frame.
                pose.layers[2].push_back(frame == 1 || frame == 2 ? BiteBefore(look) : KeyState{});
            }
        }
        return pose;
    }

  private:
    // Before the mouth, which the facings that look away hide.
    KeyState BiteBefore(int facing) const {
        // The 5 pixel wide bite lies right of the middle for facing 1, from 0 to 5, and left of it
        // for other facings that show the face, from -5 to 0.
        return FacingTables::ShowsBack[static_cast<size_t>(facing)] == 0
                   ? KeyState{Bite, facing == 1 ? 0 : -5, -15 + biteLower, 5, 4, 6, 7}
                   : KeyState{};
    }
    static int HeadColumn(char head) {
        // The place in the string is the column, so `g` gives 96. Letters not in it, among them
        // `l` and `r`, use column 0 and may change the facing instead.
        const size_t column = std::string_view("psog").find(head);
        return column == std::string_view::npos ? 0 : static_cast<int>(column) * Cell;
    }
    static int HeadFacing(char head, int facing) {
        const int turn = head == 'l' ? -1 : head == 'r' ? 1 : 0;
        // Facings is added before the remainder is taken, so `l` at facing 0 gives the last facing
        // and not -1.
        return (facing + turn + Facings) % Facings;
    }

    const TextTable& table;
    size_t row;
    std::vector<std::string> frames;
    std::vector<int> moves;
    std::vector<int> lifts;
    std::vector<int> turns;
    int headLower = 0;
    int biteLower = 0;
    bool eats = false;
};

std::string SideOf(int facing) {
    const int view = FacingTables::Steps[static_cast<size_t>(facing)][0];
    return FacingTables::Views[static_cast<size_t>(view)].side;
}

// Each step beside the one that should be its mirror image.
void ShowSteps(const Bitmap& clothes, ContactSheet& contact) {
    const auto picture = [&clothes](int view) {
        // A view knows its row by its facing; the steps begin one column after the first.
        const auto& [facing, step, side, name] = FacingTables::Views[static_cast<size_t>(view)];
        return Crop(clothes, (1 + step) * Cell, facing * Cell, Cell, Cell);
    };
    for (size_t facing = 0; facing < FacingTables::Steps.size(); facing++) {
        for (size_t step = 0; step < 2; step++) {
            const int view = FacingTables::Steps[facing][step];
            contact.Add(FacingTables::Views[static_cast<size_t>(view)].name,
                        {picture(view), picture(FacingTables::MirroredSteps[facing][step])});
        }
    }
}

// The two poses that are no person standing: the whirl in which somebody changes, and a face.
void PackSpecialPoses(SetWriter& set) {
    constexpr int Whirls = 18;
    constexpr int WhirlImage = 200;
    // One layer shows 18 pictures of 40 pixels from a single strip, so frame 5 starts at 200. The
    // 19th frame is a default key.
    AnimationData transform{Whirls + 1, {{}}, {}};
    for (int frame = 0; frame < Whirls; frame++) {
        transform.layers[0].push_back({WhirlImage, -20, -36, 40, 40, frame * 40, 0});
    }
    transform.layers[0].emplace_back();
    set.AddAnimation(0, "Transform", transform);
    // The first layer holds a default key, so that the head stays in layer 1 as in the other
    // poses. The cut of 24 x 16 pixels comes from inside the head's cell in row 2.
    set.AddAnimation(1, "Face",
                     {1, {{KeyState{}}, {{Head, -12, -15, 24, 16, 4, 2 * Cell + 5}}}, {}});
}

void PackPoses(const std::filesystem::path& file, const Model& model, SetWriter& set,
               ContactSheet& contact) {
    PackSpecialPoses(set);
    const TextTable table = TextTable::Read(file);
    for (size_t row = 0; row < table.rows.size(); row++) {
        const PoseWriter writer(table, row);
        // Each facing takes the next number: First 10 with three facings fills 10, 11 and 12.
        // These ranges must not overlap each other or the numbers 0 and 1 of the special poses, or
        // SetWriter throws.
        int number = table.Number(row, "First");
        for (const int facing : TextUtil::SplitInts(table.Text(row, "Facings"), " ")) {
            const AnimationData pose = writer.Make(facing);
            const std::string& name = table.Text(row, "Name");
            set.AddAnimation(number, name + std::to_string(number), pose);
            contact.Add(std::to_string(number) + " " + name + ", " + SideOf(facing),
                        model.Show(pose));
            number++;
        }
    }
}

}  // namespace

std::vector<std::string> PackPeople(const std::string& name, const std::filesystem::path& assets,
                                    const ArtScript& script, SetWriter& set, ContactSheet& sheet) {
    constexpr int HeadColumns = 4;
    constexpr int ClothesColumns = 8;
    const std::filesystem::path pictures = assets / "pictures";
    const TextTable headRows = TextTable::Read(pictures / "heads" / "heads.tsv");
    // Any other name is handled as `poses`.
    if (name == "heads") {
        PackSheets(headRows, DrawSheets(headRows, "Head", HeadColumns, script), "Head", set, sheet);
        return {};
    }

    const TextTable clothesRows = TextTable::Read(pictures / "poses" / "clothes.tsv");
    const auto clothes = DrawSheets(clothesRows, "Clothes", ClothesColumns, script);
    PackSheets(clothesRows, clothes, "Clothes", set, sheet);

    // The given script draws the clothes of this set. The heads need a script of their own, and
    // here they go to the contact sheet but not into the set.
    ArtScript headScript;
    headScript.ReadFolder(pictures / "parts");
    headScript.ReadFolder(pictures / "heads");
    const auto heads = DrawSheets(headRows, "Head", HeadColumns, headScript);
    const TextTable people = TextTable::Read(assets / "tables" / "characters.tsv");
    const AnimationData portrait{1,
                                 {{{Clothes, -16, -30, Cell, Cell, 0, 2 * Cell}},
                                  {{Head, -16, -34, Cell, Cell, 0, 2 * Cell}}},
                                 {}};
    std::map<std::string, int> clothesByName;
    for (size_t row = 0; row < clothesRows.rows.size(); row++) {
        // With equal names, emplace keeps the number of the first row.
        clothesByName.emplace(clothesRows.Text(row, "Name"), clothesRows.Number(row, "Number"));
    }
    std::vector<Bitmap> everybody;
    for (size_t row = 0; row < people.rows.size(); row++) {
        // A BodyImage or a clothes name that its table does not have makes at() throw, which stops
        // the packing.
        const Model model(heads.at(people.Number(row, "BodyImage")),
                          clothes.at(clothesByName.at(people.Text(row, "Clothes"))));
        everybody.push_back(model.Show(portrait).front());
    }
    sheet.Add("Everybody", std::move(everybody));
    ShowSteps(clothes.at(3), sheet);
    // Head 3 and clothes 3 are the model for all poses, so both tables must keep a row with that
    // number.
    PackPoses(pictures / "poses" / "poses.tsv", {heads.at(3), clothes.at(3)}, set, sheet);
    return {};
}

}  // namespace heron
