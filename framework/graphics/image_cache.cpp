/*
 * Counts the loaded pictures and their pixels, and unloads idle ones in two ways. Trim goes by age
 * alone; MakeRoom runs at the end of Add and goes by the limits. Both call Image::Unload and leave
 * the list itself to Remove, so a picture must have the same size in Remove as in Add, or the
 * pixel count drifts.
 */
#include "framework/graphics/image_cache.h"

#include <algorithm>

#include "framework/graphics/frame.h"
#include "framework/graphics/image.h"

namespace heron {

namespace {

int64_t PixelsOf(const Image& image) {
    return int64_t{image.GetWidth()} * image.GetHeight();
}

}  // namespace

ImageCache& ImageCache::Get() {
    static ImageCache cache;
    return cache;
}

void ImageCache::Trim() {
    // A copy, since a picture that comes back through Remove would shift the list under the loop.
    const std::vector<Image*> candidates = loaded;
    for (Image* image : candidates) {
        const int frames = image->keepFrames < 0 ? keepFrames : image->keepFrames;
        if (frames > 0 && Frame::Number() - image->lastUsedFrame > frames) {
            image->Unload();
        }
    }
}

void ImageCache::Add(Image& image) {
    loaded.push_back(&image);
    pixelCount += PixelsOf(image);
    MakeRoom(image);
}

void ImageCache::Remove(const Image& image) {
    const auto found = std::find(loaded.begin(), loaded.end(), &image);
    if (found != loaded.end()) {
        loaded.erase(found);
        pixelCount -= PixelsOf(image);
    }
}

void ImageCache::MakeRoom(const Image& added) {
    const auto isFull = [&] {
        return (imageLimit > 0 && static_cast<int>(loaded.size()) > imageLimit) ||
               (pixelLimit > 0 && pixelCount >= pixelLimit);
    };
    // Long unused pictures go first, of equally old ones the smaller.
    const auto score = [&](const Image* image) {
        // A million pixels weigh as much as ten idle frames: 10 * 1000 - 1000000 / 100 = 0. The
        // new picture and those with keepFrames 0 get the lowest score.
        return image == &added || image->keepFrames == 0
                   ? INT64_MIN
                   : int64_t{Frame::Number() - image->lastUsedFrame} * 1000 -
                         PixelsOf(*image) / 100;
    };
    // A single picture stays even when it exceeds a limit by itself.
    while (loaded.size() >= 2 && isFull()) {
        Image* victim =
            *std::max_element(loaded.begin(), loaded.end(),
                              [&](const Image* a, const Image* b) { return score(a) < score(b); });
        if (score(victim) == INT64_MIN) {
            return;  // none of them may go
        }
        victim->Unload();
    }
}

}  // namespace heron
