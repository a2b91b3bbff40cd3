/*
 * Finds the grey copy made for a texture and region, or makes one. A picture that got a new
 * texture no longer matches its old copies.
 */
#include "framework/graphics/grey_copies.h"

#include <algorithm>

#include "framework/graphics/image.h"

namespace heron {

Image& GreyCopies::Get(const Image& image, const IntRect& region) {
    const std::shared_ptr<engine::Texture>& original = image.GetTexture();
    const auto found = std::find_if(copies.begin(), copies.end(), [&](const Copy& copy) {
        return copy.region == region && copy.original.lock() == original;
    });
    if (found != copies.end()) {
        return *found->grey;
    }

    // Copies of vanished textures are dropped here, which ends references to them that Get
    // returned earlier.
    std::erase_if(copies, [](const Copy& copy) { return copy.original.expired(); });
    std::vector<Argb> colors = image.GetPixels(region.x, region.y, region.width, region.height);
    for (Argb& color : colors) {
        const engine::Color8 pixel = ToColor8(color);
        // The plain average: 30, 60 and 90 give 60.
        const int grey = (pixel.r + pixel.g + pixel.b) / 3;
        color = GetColorOfARGB(grey, grey, grey, pixel.a);
    }
    copies.push_back(
        {original, region, Image::CreateFromPixels(region.width, region.height, colors)});
    return *copies.back().grey;
}

}  // namespace heron
