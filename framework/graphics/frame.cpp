/*
 * Brackets a frame: Begin stores the colour with Black's bits set before wiping the window with
 * it, and End advances the frame number before trimming the caches.
 */
#include "framework/graphics/frame.h"

#include "framework/graphics/graphics.h"
#include "framework/graphics/image_cache.h"
#include "framework/graphics/text_image_cache.h"

namespace heron {

void Frame::Begin(Argb background) {
    Graphics::background = background | Black;
    Graphics().ClearTarget(Graphics::background);
}

void Frame::End() {
    ++number;
    MaterialCache::Get().Sweep();
    TextImageCache::Get().Purge();
    ImageCache::Get().Trim();
    FontFamily::DropUnusedGlyphs();
}

}  // namespace heron
