/*
 * Keeps rendered texts in a list with the last used in front, so that an equal request gets the
 * same picture again. Find moves a hit to the front, which leaves the longest unused at the back,
 * where room is made. Purge goes by the frame of the last use alone.
 */
#include "framework/graphics/text_image_cache.h"

#include <algorithm>

#include "framework/graphics/frame.h"

namespace heron {

namespace {

constexpr size_t Capacity = 101;  // more only while even the oldest is in use
constexpr int InUseFrames = 6;
constexpr int KeepFrames = 40;

}  // namespace

TextImageCache& TextImageCache::Get() {
    static TextImageCache cache;
    return cache;
}

std::shared_ptr<Image> TextImageCache::Find(Request request) {
    // Requests that differ only in alpha become equal here, so a fading text needs one picture.
    request.color |= Black;
    const int frame = Frame::Number();
    const auto found = std::find_if(entries.begin(), entries.end(),
                                    [&](const Entry& entry) { return entry.request == request; });
    if (found != entries.end()) {
        found->lastUsedFrame = frame;
        entries.splice(entries.begin(), entries, found);
        return found->image;
    }
    // At most one entry goes for each miss, and not before it has rested 6 frames: last used in
    // frame 10, it may go from frame 16 on.
    if (entries.size() >= Capacity && frame - entries.back().lastUsedFrame >= InUseFrames) {
        entries.pop_back();
    }
    std::shared_ptr<Image> image = renderer(request);
    // A null answer is not kept, so the next call asks the renderer again.
    if (image) {
        entries.push_front({std::move(request), image, frame});
    }
    return image;
}

void TextImageCache::Purge() {
    entries.remove_if(
        [](const Entry& entry) { return Frame::Number() - entry.lastUsedFrame > KeepFrames; });
}

}  // namespace heron
