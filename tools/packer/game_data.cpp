/*
 * Builds the game's data files from the assets folder: it checks the furniture, reads the tables,
 * then packs the picture sets, banners, titles, tables, terms and sounds. DataPacker passes each
 * set through drawing, a SetWriter and a ContactSheet, and Save puts the result in the output
 * folder. Whatever was drawn as a placeholder, or reported missing by a helper, gathers in one
 * list that Pack returns.
 */
#include "tools/packer/game_data.h"

#include <algorithm>
#include <stdexcept>

#include "framework/core/bytes/big_endian_writer.h"
#include "framework/core/bytes/byte_writer.h"
#include "framework/core/bytes/whole_file.h"
#include "tools/packer/art_list.h"
#include "tools/packer/contact_sheet.h"
#include "tools/packer/dish_pictures.h"
#include "tools/packer/people_pictures.h"
#include "tools/packer/picture_packer.h"
#include "tools/packer/placeholder.h"
#include "tools/packer/set_writer.h"
#include "tools/packer/sound_packer.h"
#include "tools/packer/table_packer.h"
#include "tools/packer/term_packer.h"
#include "tools/packer/text_table.h"

namespace heron {

namespace {

// Images from here on are named by their slots and leave the lower ones free.
constexpr int FirstPartImage = 100;

class DataPacker {
  public:
    // The options are kept by reference and must outlive the packer. The members are set in the
    // order of their declaration, and the list and images need the path of the pictures first.
    explicit DataPacker(const PackOptions& wishes)
        : options(wishes),
          pictures(wishes.assets / "pictures"),
          list(ReadArtList(pictures / "index.tsv")),
          images(TextTable::Read(pictures / "images.tsv")) {}

    std::vector<std::string> Pack() {
        // Both checks come before the first file is written, so a mistake found by them leaves the
        // output as it was.
        ExpectPicturesOfThings();
        const Tables tables = ReadTables(options.assets);  // a mistake of a writer is told first
        const TextTable sets = TextTable::Read(pictures / "sets.tsv");
        for (size_t row = 0; row < sets.rows.size(); row++) {
            const std::string& name = sets.Text(row, "Set");
            // An empty onlySet means all sets. A name that sets.tsv does not list packs no set.
            if (options.onlySet.empty() || options.onlySet == name) {
                PackSet(name, sets.Text(row, "File"));
            }
        }
        // With a single set wanted, the banners, tables, terms and sounds are left as they are.
        if (!options.onlySet.empty()) {
            // Moving empties the member, so Pack can be called once for each packer. A member is
            // not moved by a plain return.
            return std::move(placeholders);
        }
        PackBanners();
        Save("slot04.dat", WriteArchive({}));
        Save("spare.dat", WriteArchive({}));
        PackTitles();
        for (const auto& [name, bytes] : PackTables(tables)) {
            Save(name, bytes);
        }
        for (const auto& [name, bytes] : PackTerms(tables)) {
            Save(name, bytes);
        }
        const PackedSounds sounds = PackSounds(options.assets / "sounds");
        for (const auto& [name, bytes] : sounds.files) {
            Save(name, bytes);
        }
        Note(sounds.missing);
        return std::move(placeholders);
    }

  private:
    void Save(const std::string& name, const Bytes& bytes) const {
        const std::filesystem::path file = options.output / name;
        // A file with the same bytes is not written again and keeps its time, so whatever depends
        // on it need not be made anew.
        if (WholeFile::Read(file) != bytes) {
            std::filesystem::create_directories(file.parent_path());
            WholeFile::Write(file, bytes);
            // Unlike a player's own files the game is for everyone on the machine.
            std::filesystem::permissions(file, std::filesystem::perms(0644));
        }
    }

    // The game does not start with a thing that it cannot draw.
    void ExpectPicturesOfThings() const {
        const TextTable things = TextTable::Read(options.assets / "tables" / "furniture.tsv");
        for (size_t row = 0; row < things.rows.size(); row++) {
            const int graphic = things.Number(row, "Graphic");
            // The thousands choose the set and the rest the number: 42 is furniture 42, while 1007
            // is season 7.
            const std::string set = graphic < 1000 ? "furniture" : "season";
            const int number = graphic % 1000;
            if (std::ranges::none_of(list, [&](const ArtEntry& entry) {
                    return entry.set == set && entry.number == number;
                })) {
                throw std::invalid_argument("furniture.tsv: " + things.Text(row, "Name") +
                                            " has no picture, index.tsv lists no " + set + " " +
                                            std::to_string(number));
            }
        }
    }

    // The lists of the maker's other titles. They are empty until a server fills them.
    void PackTitles() const {
        constexpr std::string_view Columns = "0,1,2,10,20,22";
        ByteWriter table;
        BigEndianWriter out(table);
        out.WriteInt(1);  // version
        // The length of the text, 14 here, goes before it, and no rows follow.
        out.WriteInt(Columns.size());
        out.Write(AsBytes(Columns));
        Save("apptable", table.ToArray());
        // One entry of no bytes, unlike the archives in Pack that have no entries at all.
        Save("catalog.dat", WriteArchive({{"catalog.bin", {}}}));
    }

    // Fills one archive in a fixed order: whole images with their own slots, then people or
    // dishes, then the animations of the list. What is drawn earlier claims its slots before the
    // later steps take theirs.
    void PackSet(const std::string& name, const std::string& file) {
        ArtScript script;
        script.ReadFolder(pictures / "parts");
        script.ReadFolder(pictures / name);
        SetWriter set;
        ContactSheet sheet(name);
        for (const WholeImage& image : DrawImages(name, script, sheet)) {
            set.AddImage(image.name, image.picture, image.slot);
            // An image in slot 7 reserves 0 to 7, so that parts packed later come after it. One
            // from slot 100 up reserves nothing.
            if (image.slot < FirstPartImage) {
                set.ReserveImages(image.slot + 1);
            }
        }
        if (name == "heads" || name == "poses") {
            Note(PackPeople(name, options.assets, script, set, sheet));
        } else if (name == "dishes" || name == "platters") {
            Note(PackDishes(name, options.assets, set, sheet));
        }
        // Pages and seasons start lists of their own and go through the entries several times; the
        // other sets need one pass.
        if (name == "pages") {
            PackPages(script, set, sheet);
        } else if (name == "season") {
            PackSeasons(script, set, sheet);
        } else {
            if (name == "furniture") {
                set.ReserveImages(16);  // for the phases of the lanes
            }
            for (const ArtEntry& entry : list) {
                // PackDishes has already added the served entries, and a second time would give
                // them twice.
                if (entry.set == name && !IsServed(entry)) {
                    const bool fixed = name == "furniture";
                    // Furniture has fixed slots after the 16 reserved ones, so number 5 goes to
                    // slot 21. Elsewhere no slot is given.
                    PackEntry(entry, script, set, sheet, {},
                              fixed ? std::optional(16 + entry.number) : std::nullopt);
                }
            }
        }
        Save(file, set.ToArchive());
        if (!options.sheets.empty()) {
            sheet.Save(options.sheets);
        }
    }

    void Note(const std::vector<std::string>& missing) {
        placeholders.insert(placeholders.end(), missing.begin(), missing.end());
    }

    // The usual way of one entry: draw it with the wish, note it when it is a placeholder, pack
    // its parts and show it on the sheet. PackSeasons does these steps itself because it stores
    // its frames differently.
    void PackEntry(const ArtEntry& entry, const ArtScript& script, SetWriter& set,
                   ContactSheet& sheet, const Artist::Wish& wish, std::optional<int> slot) {
        const DrawnAnimation drawn = DrawAnimation(entry, script, wish);
        if (drawn.isPlaceholder) {
            placeholders.push_back(entry.set + " " + entry.name);
        }
        PackAnimation(drawn, script, set, slot);
        sheet.Add(drawn);
    }

    struct WholeImage {
        int slot;
        std::string name;
        Bitmap picture;
    };
    std::vector<WholeImage> DrawImages(const std::string& set, const ArtScript& script,
                                       ContactSheet& sheet) {
        std::vector<WholeImage> drawnImages;
        for (size_t row = 0; row < images.rows.size(); row++) {
            if (images.Text(row, "Set") != set) {
                continue;
            }
            // A whole image is drawn as an animation of one frame, with the slot as its number, so
            // that it shares the drawing, the placeholders and the sheet with the others.
            ArtEntry entry{set, images.Number(row, "Slot"), images.Text(row, "Name"), {}, 1};
            entry.frames = {{0, 0, images.Number(row, "Width"), images.Number(row, "Height")}};
            const DrawnAnimation drawn = DrawAnimation(entry, script);
            if (drawn.isPlaceholder) {
                placeholders.push_back(set + " " + entry.name);
            }
            sheet.Add(drawn);
            // Takes the first layer of the only frame; at() throws when the drawing has none.
            drawnImages.push_back({entry.number, entry.name, drawn.frames[0].at(0).picture});
        }
        return drawnImages;
    }

    // Plain pictures by name, and the address to which they lead; there is none.
    void PackBanners() {
        ArtScript script;
        script.ReadFolder(pictures / "parts");
        script.ReadFolder(pictures / "banners");
        ContactSheet sheet("banners");
        ArchiveEntries banners;
        for (const WholeImage& image : DrawImages("banners", script, sheet)) {
            banners.emplace_back(FileNameOf(image.name), EncodePng(image.picture));
        }
        banners.emplace_back("link", Bytes());
        Save("banners.dat", WriteArchive(banners));
        if (!options.sheets.empty()) {
            sheet.Save(options.sheets);
        }
    }

    // One list of images and one of animations for each kind of page.
    void PackPages(const ArtScript& script, SetWriter& set, ContactSheet& sheet) {
        constexpr int Pages = 9;
        for (int page = 0; page < Pages; page++) {
            const std::string number = std::to_string(page);
            // Gives images0 with animations0 up to images8 with animations8. All entries of the
            // set are drawn anew for each page with its number in the wish, so a missing picture
            // is noted once for each page.
            set.StartLists("images" + number, "animations" + number);
            Artist::Wish wish;
            wish.numbers["page"] = page;
            for (const ArtEntry& entry : list) {
                if (entry.set == "pages") {
                    PackEntry(entry, script, set, sheet, wish, {});
                }
            }
        }
    }

    // A list of images for each season, all with their pictures at the same places, and one list of
    // animations for all of them.
    void PackSeasons(const ArtScript& script, SetWriter& set, ContactSheet& sheet) {
        for (int season = 0; season < 4; season++) {
            // The images get a new name for each season, while the name of the animations stays
            // the same.
            set.StartLists("images" + std::to_string(season), "animations");
            Artist::Wish wish;
            wish.numbers["season"] = season;
            for (const ArtEntry& entry : list) {
                if (entry.set != "season") {
                    continue;
                }
                const DrawnAnimation drawn = DrawAnimation(entry, script, wish);
                // The box of the first frame serves for all frames, since the strip has cells of
                // one size.
                const Box& box = entry.frames[0];
                const auto count = static_cast<int>(entry.frames.size());
                AnimationData animation{count, {{}}, {}};
                // Three frames of width 20 make a strip of 60, with the sources at 0, 20 and 40.
                Bitmap strip(box.width * count, box.height);
                for (int frame = 0; frame < count; frame++) {
                    Copy(Flatten(drawn.frames[frame], box), strip, frame * box.width, 0);
                    KeyState key;
                    // The kind is the slot given to AddImage below and is the same in every
                    // season, so one animation fits all four lists of images.
                    key.kind = entry.number;
                    key.x = box.x;
                    key.y = box.y;
                    key.width = box.width;
                    key.height = box.height;
                    key.sourceX = frame * box.width;
                    animation.layers[0].push_back(key);
                }
                set.AddImage(entry.name, strip, entry.number);
                // The places do not depend on the season, so the animation is added once, and a
                // placeholder is likewise noted only in the first round. The sheet shows all four
                // seasons.
                if (season == 0) {
                    set.AddAnimation(entry.number, entry.name, animation);
                    if (drawn.isPlaceholder) {
                        placeholders.push_back("season " + entry.name);
                    }
                }
                sheet.Add(drawn);
            }
        }
    }

    const PackOptions& options;
    const std::filesystem::path pictures;
    const std::vector<ArtEntry> list;
    const TextTable images;
    std::vector<std::string> placeholders;
};

}  // namespace

// The packer lives only for this call, so the reference to the options cannot outlast them.
std::vector<std::string> PackGameData(const PackOptions& options) {
    return DataPacker(options).Pack();
}

}  // namespace heron
