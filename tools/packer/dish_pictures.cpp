/*
 * Draws each ingredient of growth.tsv on each of five plates, as small strips for one set or as
 * large animations for the other. DishPainter makes the single pictures, with a coloured box where
 * the scripts know no such ingredient; PackDishes arranges them in images and on the contact
 * sheet.
 */
#include "tools/packer/dish_pictures.h"

#include <array>

#include "tools/packer/picture_packer.h"
#include "tools/packer/sketch/flat.h"
#include "tools/packer/text_table.h"

namespace heron {

namespace {

// The place in this array is the number of the plate, which also serves as image slot and
// animation number, so the order must not change alone.
constexpr std::array Plates = {"Platter", "Box", "Tray", "Plate", "Bowl"};
constexpr int Small = 16;
constexpr int Large = 48;

std::string WithoutBlanks(std::string name) {
    std::erase(name, ' ');
    return name;
}

class DishPainter {
  public:
    // Keeps a reference, so the script must outlive the painter.
    explicit DishPainter(const ArtScript& known) : script(known) {}

    bool Knows(const std::string& ingredient) const { return script.parts.contains(ingredient); }

    Bitmap Draw(const std::string& ingredient, int number, int plate, bool large) const {
        const int side = large ? Large : Small;
        if (!Knows(ingredient)) {
            Bitmap cell(Small, Small);
            const auto tone = [number](int step) {
                // Gives each ingredient its own tone between 60 and 239, which fits a byte: number
                // 5 with step 37 makes 185 % 180 + 60 = 65.
                return static_cast<uint8_t>(60 + number * step % 180);
            };
            FillBox(cell, {4, 4, 8, 6}, {tone(37), tone(71), tone(113), 255});
            return large ? Enlarge(cell, Large / Small) : cell;
        }
        Artist::Wish wish;
        wish.box = {0, 0, side, side};
        wish.texts["food"] = ingredient;
        wish.numbers["number"] = number;
        wish.numbers["plate"] = plate;
        wish.numbers["large"] = large;
        return Flatten(Artist(script).Draw("Dish", wish), wish.box);
    }

  private:
    const ArtScript& script;
};

}  // namespace

bool IsServed(const ArtEntry& entry) {
    // Entries 0 to 4 of the platters are drawn here; PackSet draws the others of that set like any
    // entry.
    return entry.set == "platters" && entry.number < static_cast<int>(Plates.size());
}

std::vector<std::string> PackDishes(const std::string& name, const std::filesystem::path& assets,
                                    SetWriter& set, ContactSheet& sheet) {
    ArtScript script;
    script.ReadFolder(assets / "pictures" / "parts");
    script.ReadFolder(assets / "pictures" / "dishes");
    const DishPainter painter(script);
    const TextTable growth = TextTable::Read(assets / "tables" / "growth.tsv");
    const auto count = static_cast<int>(growth.rows.size());
    const auto nameOf = [&](int row) { return WithoutBlanks(growth.Text(row, "Name")); };
    std::vector<std::string> missing;

    if (name == "dishes") {
        for (int row = 0; row < count; row++) {
            const std::string ingredient = nameOf(row);
            // One strip of 80 x 16 pixels for each ingredient, with the plates side by side.
            Bitmap cells(Small * static_cast<int>(Plates.size()), Small);
            for (int plate = 0; plate < static_cast<int>(Plates.size()); plate++) {
                Copy(painter.Draw(ingredient, row, plate, false), cells, plate * Small, 0);
            }
            set.AddImage(ingredient, cells, growth.Number(row, "Icon"));
            sheet.Add(std::to_string(row) + " " + ingredient, {cells});
            // Only the small set reports what is missing, so an ingredient is not named again for
            // the platters.
            if (!painter.Knows(ingredient)) {
                missing.push_back("dishes " + ingredient);
            }
        }
        return missing;
    }

    constexpr int Columns = 10;
    // Rounds up, so 23 ingredients take 3 rows.
    const int rows = (count + Columns - 1) / Columns;
    for (int plate = 0; plate < static_cast<int>(Plates.size()); plate++) {
        Bitmap all(Columns * Large, rows * Large);
        AnimationData animation{count, {std::vector<KeyState>(count)}, {}};
        std::vector<Bitmap> shown;
        for (int row = 0; row < count; row++) {
            const int frame = growth.Number(row, "Icon");
            const Bitmap picture = painter.Draw(nameOf(row), row, plate, true);
            // The frame follows the icon and not the row of the table; at() throws when an icon is
            // not below the count.
            KeyState& key = animation.layers[0].at(frame);
            // Icon 23 lies in column 3 of row 2, at 144, 96 in the large image. The image kind is
            // the plate, matching the slot given to AddImage below.
            key = {plate, 8, 20, Large, Large, frame % Columns * Large, frame / Columns * Large};
            Copy(picture, all, key.sourceX, key.sourceY);
            shown.push_back(picture);
        }
        set.AddImage(Plates[plate], all, plate);
        set.AddAnimation(plate, Plates[plate], animation);
        sheet.Add(Plates[plate], std::move(shown));
    }
    // Done before PackSet adds the other platters, so that slots 0 to 4 stay with the plates.
    set.ReserveImages(static_cast<int>(Plates.size()));
    return missing;
}

}  // namespace heron
