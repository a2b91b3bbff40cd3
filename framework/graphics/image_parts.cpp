/*
 * Reads the table that says which pieces make up a picture, and looks pieces up in it. Read goes
 * through the file once, in order, and checks counts, piece numbers and table size, so that Find
 * and AddPiece can index without checks of their own. Find turns a region into a place in the
 * table, where the layers of one place lie side by side, and AddPiece turns each entry into a
 * piece. Sub-images are fetched in Read, but their pixels are asked for when a piece is looked up.
 */
#include "framework/graphics/image_parts.h"

#include <algorithm>
#include <stdexcept>

#include "framework/graphics/image.h"

namespace heron {

namespace {

constexpr int WholeImage = 0x8000;  // in a table entry

class PartsReader {
  public:
    explicit PartsReader(ByteView file) : rest(file) {}

    int Byte() {
        if (rest.empty()) {
            throw std::invalid_argument("a parts file ends too early");
        }
        const int value = rest[0];
        rest = rest.subspan(1);
        return value;
    }
    int Short() {
        // Read in a statement of its own, because the operands of | may be evaluated in either
        // order.
        const int high = Byte();
        return static_cast<int16_t>(high << 8 | Byte());
    }
    // A count of things that need `size` bytes each.
    int Count(size_t size) {
        const int count = Short();
        // Checked before anything is stored, so a wrong count cannot make the lists grow beyond
        // what the file holds.
        if (count < 0 || static_cast<size_t>(count) * size > rest.size()) {
            throw std::invalid_argument("a parts file has a wrong count");
        }
        return count;
    }

  private:
    ByteView rest;
};

}  // namespace

std::shared_ptr<const ImageParts> ImageParts::Read(ByteView file, const SubImages& subImages) {
    PartsReader reader(file);
    auto parts = std::make_shared<ImageParts>();
    parts->columns = reader.Byte();
    parts->rows = reader.Byte();
    parts->layers = reader.Byte();
    parts->cellWidth = reader.Short();
    parts->cellHeight = reader.Short();
    int lastImage = -1;
    for (int left = reader.Count(14); left > 0; --left) {
        Piece& piece = parts->pieces.emplace_back();
        // The order of these fields is the order in the file; seven numbers make the 14 bytes
        // given to Count.
        for (int* value : {&piece.image, &piece.offset.x, &piece.offset.y, &piece.source.x,
                           &piece.source.y, &piece.source.width, &piece.source.height}) {
            *value = reader.Short();
        }
        lastImage = std::max(lastImage, piece.image);
    }
    for (int left = reader.Count(8); left > 0; --left) {
        IntRect& region = parts->regions.emplace_back();
        for (int* value : {&region.x, &region.y, &region.width, &region.height}) {
            *value = reader.Short();
        }
    }
    for (int left = reader.Count(2); left > 0; --left) {
        const int entry = reader.Short();
        parts->table.push_back(entry);
        // Sign extension makes 0x8002 the entry -32766, and the mask gives back sub-image 2.
        // 0xFFFF is -1, the empty layer, and so names no sub-image.
        const int index = entry & (WholeImage - 1);
        if (entry < -1) {
            lastImage = std::max(lastImage, index);
        } else if (entry >= static_cast<int>(parts->pieces.size())) {
            throw std::invalid_argument("a parts file names a piece that it does not have");
        }
    }
    const size_t places = parts->regions.empty() ? static_cast<size_t>(parts->columns) * parts->rows
                                                 : parts->regions.size();
    if (parts->cellWidth < 1 || parts->cellHeight < 1 ||
        parts->table.size() < places * parts->layers) {
        throw std::invalid_argument("a parts file has too small a table or no cells");
    }
    // Fills the list without gaps up to the highest number in use, so that numbers serve as
    // indexes; unused ones are asked for too.
    for (int i = 0; i <= lastImage; ++i) {
        parts->subImages.push_back(subImages(i));
    }
    return parts;
}

bool ImageParts::Find(const IntRect& region, std::vector<Piece>& found, IntPoint& cut) const {
    found.clear();
    size_t place = 0;
    if (HasRegions()) {
        const auto match = std::find(regions.begin(), regions.end(), region);
        if (match == regions.end()) {
            return false;
        }
        place = static_cast<size_t>(match - regions.begin());
        cut = {0, 0};
    } else {
        const int column = region.x / cellWidth;
        const int row = region.y / cellHeight;
        // The sign is tested on the region itself, since division rounds towards zero and would
        // put x = -1 into column 0.
        if (region.x < 0 || region.y < 0 || column >= columns || row >= rows) {
            return false;
        }
        // Only the corner picks the cell. With 10 columns of 32 by 32 cells, the corner (70, 40)
        // is in column 2 of row 1, which is place 12, and the cut is (6, 8).
        place = static_cast<size_t>(row) * columns + column;
        cut = {region.x - column * cellWidth, region.y - row * cellHeight};
    }
    for (int layer = 0; layer < layers; ++layer) {
        AddPiece(table[place * layers + layer], found);
    }
    return true;
}

const std::shared_ptr<Image>& ImageParts::GetSubImage(int index) const {
    static const std::shared_ptr<Image> None;
    return index < 0 ? None : subImages.at(static_cast<size_t>(index));
}

void ImageParts::AddPiece(int entry, std::vector<Piece>& found) const {
    if (entry >= 0) {
        found.push_back(pieces[entry]);
    } else if (entry != -1) {
        const int index = entry & (WholeImage - 1);
        if (const auto& image = subImages[index]) {
            image->EnsureLoaded();
            found.push_back({index, {0, 0}, {0, 0, image->GetWidth(), image->GetHeight()}});
        }
    }
}

}  // namespace heron
