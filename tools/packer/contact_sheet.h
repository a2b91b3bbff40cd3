#pragma once

#include <filesystem>
#include <string>
#include <vector>

#include "tools/packer/picture_packer.h"

namespace heron {

// All pictures of a set on one page, each with its number, name and frames, to look them over.
class ContactSheet {
  public:
    explicit ContactSheet(std::string setName) : set(std::move(setName)) {}

    void Add(const DrawnAnimation& drawn);
    void Add(const std::string& title, std::vector<Bitmap> frames);

    // Writes SET.png as large as on the canvas, and SET-large-1.png ... three times larger.
    void Save(const std::filesystem::path& folder) const;

  private:
    struct Item {
        std::string title;
        std::vector<Bitmap> frames;
    };
    Bitmap Compose() const;

    std::string set;
    std::vector<Item> items;
};

}  // namespace heron
