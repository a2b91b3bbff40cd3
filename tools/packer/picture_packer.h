#pragma once

#include <string>
#include <vector>

#include "tools/packer/art_list.h"
#include "tools/packer/set_writer.h"
#include "tools/packer/sketch/artist.h"

namespace heron {

// A drawn animation, frame by frame, for packing and for contact sheets.
struct DrawnAnimation {
    const ArtEntry* entry = nullptr;
    std::vector<std::vector<Layer>> frames;  // their layers, from back to front
    bool isPlaceholder = false;
};

// Draws all frames of an entry by the set's script, or the placeholder when it has no picture
// there. Formulas know the frame as `f`, the number of frames as `frames` and what `wish` brings.
// Throws ArtError when a picture has more layers than the list says.
DrawnAnimation DrawAnimation(const ArtEntry& entry, const ArtScript& script,
                             const Artist::Wish& wish = {});

// Puts the frames into one image of the set, beside each other, and adds the animation.
void PackAnimation(const DrawnAnimation& drawn, const ArtScript& script, SetWriter& set,
                   std::optional<int> imageSlot = {});

// All layers of a frame, as the game would show them; `box` tells where the picture lies.
Bitmap Flatten(const std::vector<Layer>& layers, const Box& box);

}  // namespace heron
