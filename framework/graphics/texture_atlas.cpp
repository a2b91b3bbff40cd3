/*
 * Packs many small pictures into a few large sheets. TextureAtlas keeps the pages by number and
 * hands a shrinking list of pictures from page to page, each taking what fits. Within a page, Add
 * asks FindPlace for a rectangle, then Put copies the pixels and records the entry; a picture
 * without room stays as an entry at -1. Entries, holes and skyline describe the same sheet and
 * have to change together. Remove only leaves a hole; Rebuild later packs the page again, starting
 * from the layout that LoadLayout kept.
 */
#include "framework/graphics/texture_atlas.h"

#include <algorithm>
#include <bit>
#include <sstream>

#include "framework/core/program/debug_log.h"

namespace heron {

namespace {

// A limit for FindHole, whose waste is spare width times spare height times 1001: a product of 4
// passes (4004), 5 does not (5005).
constexpr int64_t LittleWaste = 5000;

// The comparisons are strict, so rectangles that only touch do not overlap: one ending at x 10 is
// clear of one beginning there.
bool Overlap(const IntRect& a, const IntRect& b) {
    return a.x < b.Right() && b.x < a.Right() && a.y < b.Bottom() && b.y < a.Bottom();
}

// With the size in the key, a picture that kept its name but changed its size does not get the old
// place.
std::string KeyOf(const std::string& name, int width, int height) {
    return name + "," + std::to_string(width) + "," + std::to_string(height);
}

// The name may hold commas of its own.
bool ReadEntry(const std::string& line, std::string& name, IntRect& place) {
    // Cuts four fields off from the right, so "a,b,3,4,16,8" gives the name "a,b" and the place 3,
    // 4, 16, 8.
    size_t nameEnd = line.size();
    for (int field = 0; field < 4; ++field) {
        // At position 0 nothing is left to cut, and `nameEnd - 1` would wrap round and search the
        // whole line again.
        nameEnd = nameEnd == 0 ? line.npos : line.rfind(',', nameEnd - 1);
        if (nameEnd == line.npos) {
            return false;
        }
    }
    name = line.substr(0, nameEnd);
    std::istringstream numbers(line.substr(nameEnd));
    char comma = 0;
    return static_cast<bool>(numbers >> comma >> place.x >> comma >> place.y >> comma >>
                             place.width >> comma >> place.height);
}

// 500 becomes 512, 512 stays, and 0 or less becomes 1.
int RoundUp(int side) {
    return static_cast<int>(std::bit_ceil(static_cast<uint32_t>(std::max(side, 1))));
}

}  // namespace

AtlasPage::AtlasPage(int width, int height, int format, int filter)
    : sheet(Image::CreateBlank(RoundUp(width), RoundUp(height),
                               format == -1 ? engine::Texture::FormatAlpha : format, filter)) {
    ResetSkyline();
}

// Entries hold plain pointers, so a picture has to leave the page before it is destroyed.
AtlasPage::~AtlasPage() {
    for (const Entry& entry : entries) {
        entry.image->SetAtlasPlace(nullptr, {});
    }
}

bool AtlasPage::Add(Image& image) {
    image.EnsureLoaded();
    if (!image.GetTexture() || image.GetAtlasPage()) {
        return false;
    }
    image.LeaveAtlas();  // it may wait for another page
    IntRect place;
    if (!FindPlace(image, place)) {
        // Kept without a position, so that Rebuild finds it among the entries and tries again.
        entries.push_back({&image, {-1, -1, image.GetWidth(), image.GetHeight()}});
        image.SetAtlasPlace(this, {-1, -1});
        return false;
    }
    Put(image, place);
    // An addition is a change too, so the next Rebuild packs the whole page in sorted order.
    isDirty = true;
    return true;
}

void AtlasPage::AddAll(std::vector<Image*>& images) {
    // Height counts a hundredfold: 300 wide and 10 high (1300) goes before 20 wide and 12 high
    // (1220). Equal ones keep their order, which makes the packing repeatable.
    std::stable_sort(images.begin(), images.end(), [](const Image* a, const Image* b) {
        return a->GetWidth() + a->GetHeight() * 100 > b->GetWidth() + b->GetHeight() * 100;
    });
    const auto add = [this](Image* image) { return Add(*image); };
    std::erase_if(images, add);
    if (!images.empty()) {
        // A wide picture may hit a taller neighbour at each low column and run off the right edge
        // at the others. On a level line it can begin at x 0, so a second try may succeed.
        FlattenSkyline();
        std::erase_if(images, add);
    }
}

std::vector<AtlasPage::Entry>::iterator AtlasPage::Find(const Image& image) {
    return std::ranges::find(entries, &image, &Entry::image);
}

void AtlasPage::Remove(Image& image) {
    const auto found = Find(image);
    if (found == entries.end()) {
        return;
    }
    // A copy, because erasing makes the iterator invalid and the place is needed below.
    const Entry left = *found;
    entries.erase(found);
    image.SetAtlasPlace(nullptr, {});
    if (left.IsPlaced()) {
        holes.push_back(left.place);
        sheet->FillRect(left.place.x, left.place.y, left.place.width, left.place.height, 0);
        isDirty = true;
    }
}

// Pictures that wait or lie elsewhere are ignored. The place stays the same, so the page does not
// become dirty.
void AtlasPage::Update(const Image& image) {
    const auto found = Find(image);
    if (image.GetTexture() && found != entries.end() && found->IsPlaced()) {
        CopyPixels(image, found->place);
    }
}

void AtlasPage::Rebuild() {
    if (!isDirty) {
        return;
    }
    std::vector<Image*> images;
    for (const Entry& entry : entries) {
        images.push_back(entry.image);
        // Add turns down a picture that still has a page, so each is released before it is added
        // again.
        entry.image->SetAtlasPlace(nullptr, {});
    }
    entries.clear();
    holes.clear();
    ResetSkyline();
    sheet->Fill(0);
    AddAll(images);
    // Cleared last, since each successful Add has set it again.
    isDirty = false;
}

size_t AtlasPage::GetCount() const {
    return static_cast<size_t>(std::ranges::count_if(entries, &Entry::IsPlaced));
}

// Waiting pictures count in the total but cover nothing: 65536 pixels covered on a 512 by 512
// sheet give 25%.
std::string AtlasPage::Stats() const {
    int64_t covered = 0;
    for (const Entry& entry : entries) {
        covered += entry.IsPlaced() ? int64_t{entry.place.width} * entry.place.height : 0;
    }
    const int64_t whole = int64_t{sheet->GetWidth()} * sheet->GetHeight();
    return sheet->name + ": " + std::to_string(GetCount()) + " of " +
           std::to_string(entries.size()) + ", " + std::to_string(covered * 100 / whole) + "%";
}

// Two lists, each after its count: the skyline in its present order as "x,y", then the entries as
// "name,x,y,width,height".
std::string AtlasPage::SaveLayout() const {
    std::ostringstream text;
    text << skyline.size() << "\n";
    for (const IntPoint& point : skyline) {
        text << point.x << "," << point.y << "\n";
    }
    text << entries.size() << "\n";
    for (const Entry& entry : entries) {
        text << entry.image->name << "," << entry.place.x << "," << entry.place.y << ","
             << entry.place.width << "," << entry.place.height << "\n";
    }
    return text.str();
}

void AtlasPage::LoadLayout(std::string_view text) {
    std::istringstream in{std::string(text)};
    std::vector<IntPoint> newSkyline;
    std::map<std::string, IntPoint> newPlaces;
    // A column under a picture that reaches the bottom edge stands at the height plus 1, so that y
    // is still valid.
    const auto isInside = [&](const IntPoint& point) {
        return point.x >= 0 && point.y >= 0 && point.x < sheet->GetWidth() &&
               point.y <= sheet->GetHeight() + 1;
    };
    size_t count = 0;
    char comma = 0;
    // The skyline has one point for each column, so another count means a sheet of another width.
    bool isGood = static_cast<bool>(in >> count) && count == skyline.size();
    for (; isGood && count > 0; --count) {
        IntPoint& point = newSkyline.emplace_back();
        isGood = in >> point.x >> comma >> point.y && isInside(point);
    }
    isGood = isGood && in >> count;
    for (; isGood && count > 0; --count) {
        IntRect place;
        std::string line, name;
        // Skips the line end that reading a number leaves behind; getline would otherwise return
        // an empty line.
        isGood = std::getline(in >> std::ws, line) && ReadEntry(line, name, place) &&
                 (place.x == -1 || isInside({place.x, place.y}));
        newPlaces[KeyOf(name, place.width, place.height)] = {place.x, place.y};
    }
    // The page is emptied even when the text is damaged. The holes this leaves are dropped, as the
    // whole sheet is free again.
    while (!entries.empty()) {
        Remove(*entries.back().image);
    }
    holes.clear();
    if (!isGood) {
        DebugLog::Log("The layout of an atlas page is damaged");
        newSkyline.clear();
        newPlaces.clear();
    }
    savedSkyline = std::move(newSkyline);
    savedPlaces = std::move(newPlaces);
    ResetSkyline();
}

// Tries the loaded place, then a hole that fits almost exactly, then the skyline, and at last
// whatever hole is large enough. The skyline is raised here already, so a place that is found has
// to be used.
bool AtlasPage::FindPlace(const Image& image, IntRect& place) {
    const int width = image.GetWidth();
    const int height = image.GetHeight();
    const auto saved = savedPlaces.find(KeyOf(image.name, width, height));
    if (saved != savedPlaces.end()) {
        place = {saved->second.x, saved->second.y, width, height};
        // It had no place when the layout was saved, and goes on waiting so that the layout stays
        // as it was.
        if (place.x < 0) {
            return false;
        }
        if (IsFree(place)) {
            return true;  // else another picture of the same name has it
        }
    }
    const IntRect wanted{0, 0, width, height};
    if (FindHole(wanted, LittleWaste, place)) {
        return true;
    }
    for (const IntPoint& point : skyline) {
        place = {point.x, point.y, width, height};
        if (IsFree(place)) {
            // Raises the columns under the picture to one pixel below it, then sorts again. A
            // column at x 250, y 0 (250) comes after one at x 0, y 2 (200).
            for (IntPoint& column : skyline) {
                if (column.x >= place.x && column.x < place.Right()) {
                    column.y = place.Bottom() + 1;
                }
            }
            // A place far to the right is as good as one a little lower.
            std::ranges::stable_sort(
                skyline, {}, [](const IntPoint& column) { return column.y * 100 + column.x; });
            return true;
        }
    }
    return FindHole(wanted, INT64_MAX, place);
}

// Takes the hole that is wasted least.
bool AtlasPage::FindHole(const IntRect& wanted, int64_t mostWaste, IntRect& place) {
    // A hole that matches in one side wastes nothing by this measure. One of 34 by 20 for a
    // picture of 32 by 18 gives 2 * 2 * 1001 = 4004.
    const auto waste = [&](const IntRect& hole) {
        const bool fits = hole.width >= wanted.width && hole.height >= wanted.height;
        return fits ? int64_t{hole.width - wanted.width} * (hole.height - wanted.height) * 1001
                    : INT64_MAX;
    };
    const auto best =
        std::min_element(holes.begin(), holes.end(),
                         [&](const IntRect& a, const IntRect& b) { return waste(a) < waste(b); });
    // Holes that are too small have the largest waste and fail even when the limit is INT64_MAX.
    if (best == holes.end() || waste(*best) >= mostWaste) {
        return false;
    }
    place = {best->x, best->y, wanted.width, wanted.height};
    return true;
}

bool AtlasPage::IsFree(const IntRect& place) const {
    // The gap reaches only left and up. Beside a picture that ends at x 10, x 10 is refused and x
    // 11 is free.
    const IntRect withGap{place.x - 1, place.y - 1, place.width + 1, place.height + 1};
    return place.Right() <= sheet->GetWidth() && place.Bottom() <= sheet->GetHeight() &&
           std::none_of(entries.begin(), entries.end(), [&](const Entry& entry) {
               return entry.IsPlaced() && Overlap(entry.place, withGap);
           });
}

void AtlasPage::Put(Image& image, const IntRect& place) {
    // The whole hole goes, even if the picture fills just a part; the rest is regained by Rebuild.
    std::erase_if(holes, [&](const IntRect& hole) { return Overlap(hole, place); });
    CopyPixels(image, place);
    entries.push_back({&image, place});
    image.SetAtlasPlace(this, {place.x, place.y});
}

void AtlasPage::CopyPixels(const Image& image, const IntRect& place) {
    sheet->SetPixels(place.x, place.y, place.width, place.height,
                     image.GetPixels(0, 0, place.width, place.height));
}

void AtlasPage::ResetSkyline() {
    // A loaded skyline already runs below the saved places, so new pictures do not take them from
    // those still to come.
    skyline = savedSkyline;
    if (skyline.empty()) {
        for (int x = 0; x < sheet->GetWidth(); ++x) {
            skyline.push_back({x, 0});
        }
    }
}

// Nothing lies below any column's point then; some room is given up for places that fit.
void AtlasPage::FlattenSkyline() {
    const int lowest = std::ranges::max(skyline, {}, &IntPoint::y).y;
    // At equal heights the order by x is also the order of preference that FindPlace expects.
    std::ranges::sort(skyline, {}, &IntPoint::x);
    for (IntPoint& column : skyline) {
        column.y = lowest;
    }
}

TextureAtlas& TextureAtlas::Get() {
    static TextureAtlas atlas;
    return atlas;
}

// A reference stays good while the list grows, but not once its page is replaced. Another filter
// alone does not replace a page.
AtlasPage& TextureAtlas::EnsurePage(size_t index, int width, int height, int format, int filter) {
    if (pages.size() <= index) {
        pages.resize(index + 1);
    }
    std::unique_ptr<AtlasPage>& page = pages[index];
    // Has to match what the constructor makes of the format, or the page would be made anew at
    // each call.
    const int wanted = format == -1 ? engine::Texture::FormatAlpha : format;
    if (!page || page->GetImage().GetWidth() != RoundUp(width) ||
        page->GetImage().GetHeight() != RoundUp(height) ||
        page->GetImage().GetTexture()->format != wanted) {
        page = std::make_unique<AtlasPage>(width, height, format, filter);
        page->GetImage().name = "atlas-" + std::to_string(index);
    }
    return *page;
}

void TextureAtlas::Build(size_t first, size_t pageCount, int size, std::vector<Image*> images,
                         std::string_view layout) {
    constexpr int UsualSize = 512;
    size = size > 0 ? size : UsualSize;
    if (enabled && !layout.empty()) {
        EnsurePage(first, size, size).LoadLayout(layout);
    }
    // AddAll takes out what it has placed, so the next page sees only the rest and no page is made
    // once the list is empty.
    for (size_t index = first; enabled && index < first + pageCount && !images.empty(); ++index) {
        EnsurePage(index, size, size).AddAll(images);
    }
}

void TextureAtlas::Rebuild() {
    for (const auto& page : pages) {
        if (page) {
            page->Rebuild();
        }
    }
}

void TextureAtlas::Save(
    const std::function<void(const std::string& file, ByteView content)>& write) const {
    for (const auto& page : pages) {
        if (page) {
            // Both contents are temporaries, so `write` has to use or copy them before it returns.
            write(page->GetImage().name + ".png", page->EncodePng());
            write(page->GetImage().name + ".txt", AsBytes(page->SaveLayout()));
        }
    }
}

AtlasPage* TextureAtlas::GetPage(size_t index) const {
    return index < pages.size() ? pages[index].get() : nullptr;
}

}  // namespace heron
