#pragma once

#include <array>
#include <functional>
#include <memory>
#include <span>
#include <vector>

#include "framework/core/bytes/bytes.h"
#include "framework/core/maths/geometry_values.h"

namespace heron {

class Image;

// How a large picture is put together from pieces of itself and of other pictures. It is divided
// into a grid of cells with one or more layers, or into named regions; each layer of a cell or
// region shows one piece or nothing.
class ImageParts {
  public:
    struct Piece {
        int image = -1;   // into the sub-images, -1 the picture itself
        IntPoint offset;  // of the piece in its cell
        IntRect source;
    };
    // Answers sub-image i, which it may load; null when there is none.
    using SubImages = std::function<std::shared_ptr<Image>(int index)>;

    // Reads a ".parts" file: bytes columns, rows, layers; then 16-bit numbers, high byte first:
    // cell width and height; the pieces (a count, then image, offset x and y, source x, y, width,
    // height); the regions (a count, then x, y, width, height); the table of pieces (a count, then
    // for every layer of every cell or region -1 or a piece number, with the top bit a whole
    // sub-image). Throws std::invalid_argument when the file contradicts itself.
    static std::shared_ptr<const ImageParts> Read(ByteView file, const SubImages& subImages);

    // The pieces that make up a region of the picture, bottom layer first. `cut` is the corner of
    // the region in its cell. False when there is no such region or cell.
    bool Find(const IntRect& region, std::vector<Piece>& pieces, IntPoint& cut) const;
    bool HasRegions() const { return !regions.empty(); }

    int columns = 0, rows = 0, layers = 0;
    int cellWidth = 0, cellHeight = 0;

    // Null for the picture itself.
    const std::shared_ptr<Image>& GetSubImage(int index) const;

  private:
    void AddPiece(int entry, std::vector<Piece>& found) const;

    std::vector<Piece> pieces;
    std::vector<IntRect> regions;
    std::vector<int> table;
    std::vector<std::shared_ptr<Image>> subImages;
};

}  // namespace heron
