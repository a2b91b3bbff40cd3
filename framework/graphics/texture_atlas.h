#pragma once

#include <functional>
#include <map>
#include <memory>
#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "framework/graphics/image.h"

namespace heron {

// A large picture that holds copies of many small ones, so that they are drawn from one texture. A
// packed picture cannot be changed until it has left its page. Belongs to the main thread.
class AtlasPage {
  public:
    // Sides are rounded up to powers of two.
    AtlasPage(int width, int height, int format, int filter);
    ~AtlasPage();  // the packed pictures are drawn from their own pixels again
    AtlasPage(const AtlasPage&) = delete;
    AtlasPage& operator=(const AtlasPage&) = delete;

    // False when there is no room; the page then tries again with each Rebuild. Most pictures lie
    // a pixel apart, but not all: those in holes and at the edges have what is there.
    bool Add(Image& image);
    // The highest first. What finds no room is left in the list.
    void AddAll(std::vector<Image*>& images);
    void Remove(Image& image);
    void Update(const Image& image);  // after somebody has painted into its texture

    // Packs everything anew, which closes the holes; a loaded layout still holds. Does nothing
    // without a change.
    void Rebuild();

    // Where everything lies, as text. Loading one empties the page; pictures of the same name and
    // size then take the same places. A place of -1 is none. A wrong text is logged, and no layout.
    std::string SaveLayout() const;
    void LoadLayout(std::string_view text);

    Image& GetImage() const { return *sheet; }
    Bytes EncodePng() const { return sheet->GetTexture()->EncodePng(); }
    size_t GetCount() const;    // of pictures that have a place
    std::string Stats() const;  // for developers: how full it is

  private:
    struct Entry {
        Image* image;
        IntRect place;  // x is -1 for a picture that waits for one

        bool IsPlaced() const { return place.x >= 0; }
    };

    std::vector<Entry>::iterator Find(const Image& image);
    bool FindPlace(const Image& image, IntRect& place);
    bool FindHole(const IntRect& wanted, int64_t mostWaste, IntRect& place);
    bool IsFree(const IntRect& place) const;
    void Put(Image& image, const IntRect& place);
    void CopyPixels(const Image& image, const IntRect& place);
    void ResetSkyline();
    void FlattenSkyline();

    std::shared_ptr<Image> sheet;
    std::vector<Entry> entries;
    std::vector<IntRect> holes;     // left by removed pictures
    std::vector<IntPoint> skyline;  // for each column where a picture may begin; the best first
    std::vector<IntPoint> savedSkyline;           // of a loaded layout, whose places it leaves free
    std::map<std::string, IntPoint> savedPlaces;  // by name and size
    bool isDirty = false;
};

// The pages by number.
class TextureAtlas {
  public:
    static TextureAtlas& Get();

    // The page of this number; made anew when it is missing or has another size or format.
    AtlasPage& EnsurePage(size_t index, int width, int height, int format = -1, int filter = -1);

    // Spreads pictures over up to `pageCount` pages from `first` on, the highest first. What finds
    // no room is drawn from its own pixels; so is everything while the atlas is not enabled. A
    // layout is for the first page; see AtlasPage::LoadLayout. Without a size it is the usual one.
    void Build(size_t first, size_t pageCount, int size, std::vector<Image*> images,
               std::string_view layout = {});
    bool enabled = true;

    void Rebuild();  // each page that has changed; see AtlasPage

    // Hands over a picture and a layout of every page, with names for their files.
    void Save(const std::function<void(const std::string& file, ByteView content)>& write) const;

    size_t GetPageCount() const { return pages.size(); }
    AtlasPage* GetPage(size_t index) const;  // null when there is none
    void Clear() { pages.clear(); }

  private:
    std::vector<std::unique_ptr<AtlasPage>> pages;
};

}  // namespace heron
