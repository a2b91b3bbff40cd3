#pragma once

#include <map>
#include <string>
#include <string_view>
#include <vector>

#include "tools/packer/sketch/art_script.h"
#include "tools/packer/sketch/bitmap.h"

namespace heron {

// One layer of a drawn frame, from back to front.
struct Layer {
    enum class Kind { Picture, Nothing, DepthMarker, Lamp, Point } kind = Kind::Picture;
    Box box;
    Bitmap picture;       // as large as the box
    int depth = 0;        // of a depth marker
    int blend = 0;        // 0 covers, 1 mixes, 2 adds, 3 subtracts
    int opacity = 255;    // of a layer that blends
    int cycleImages = 0;  // above 0: it moves by exchanging so many images,
    int firstImage = 0;   // of which this is the first
};

// Draws the pictures of a script.
class Artist {
  public:
    explicit Artist(const ArtScript& known) : script(known) {}

    struct Wish {
        Box box;  // of the frame, from the list of pictures
        std::map<std::string, double, std::less<>> numbers;     // what formulas may name
        std::map<std::string, std::string, std::less<>> texts;  // what `$name` stands for
    };

    // The layers of a picture. Throws ArtError when there is no such picture, or when it has a
    // fault.
    std::vector<Layer> Draw(std::string_view picture, const Wish& wish) const;

  private:
    const ArtScript& script;
};

}  // namespace heron
