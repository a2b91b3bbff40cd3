#pragma once

#include <array>
#include <memory>
#include <span>
#include <vector>

#include "framework/data/archive/data_file.h"
#include "framework/graphics/graphics.h"
#include "framework/graphics/image.h"

namespace heron {

// Small pictures of the screen's controls, cut out of a few large ones. Their places are written
// for a width of each large one; that may come in any multiple of it.
class SpriteSheet {
  public:
    struct Sprite {
        int image = 0;
        int dx = 0, dy = 0;                       // from where it is drawn
        int x = 0, y = 0, width = 0, height = 0;  // in the large picture
    };
    struct Source {
        const char* entry;  // of the archive
        int width;          // for which the places are written
    };

    // `unit` is the size of one unit of the places on the screen, in canvas units.
    SpriteSheet(const DataFile& archive, std::span<const Source> itsSources,
                std::span<const Sprite> itsSprites, float itsUnit);

    void Draw(Graphics& g, int sprite, float x, float y) const;
    void Draw(Graphics& g, int sprite, float x, float y, float width, float height) const;

    // For effects: what the sprite shows and where.
    struct Region {
        std::shared_ptr<Image> image;  // null for an empty sprite
        IntRect source;
        FloatRect place;  // from where it is drawn, canvas units
    };
    Region GetRegion(int sprite) const;

  private:
    struct Large {
        std::shared_ptr<Image> image;
        float scale = 1;
    };

    std::vector<Large> images;
    std::span<const Sprite> sprites;
    const float unit;
};

}  // namespace heron
