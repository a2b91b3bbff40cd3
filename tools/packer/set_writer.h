#pragma once

#include <optional>
#include <string>
#include <vector>

#include "tools/packer/animation_file.h"
#include "tools/packer/archive_file.h"
#include "tools/packer/sketch/bitmap.h"

namespace heron {

// Collects the images and animations of one set and writes its archive.
class SetWriter {
  public:
    // Images without a slot of their own take the lowest free ones, in order; keep the fixed ones
    // free by reserving them first.
    void ReserveImages(int slots) { firstFree = slots; }
    int AddImage(const std::string& name, const Bitmap& picture, std::optional<int> slot = {});
    void AddAnimation(int number, const std::string& name, const AnimationData& animation);

    // A set may hold several lists of images and animations under names of their own.
    void StartLists(const std::string& images, const std::string& animations);

    Bytes ToArchive() const;

  private:
    struct Item {
        int slot;
        std::string name;
    };
    struct Section {
        std::string name;
        std::vector<Item> items;
    };
    Section& SectionNamed(const std::string& name);
    void Add(const std::string& section, int slot, const std::string& name, Bytes content);

    std::vector<Section> sections;
    ArchiveEntries entries;
    std::string images = "images";
    std::string animations = "animations";
    int firstFree = 0;
};

// `MarketItem` as the name of a file: market-item.
std::string FileNameOf(const std::string& name);

}  // namespace heron
