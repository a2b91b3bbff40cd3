#pragma once

#include <cstdint>
#include <vector>

namespace heron {

class Image;

// Keeps the memory of pictures that load on demand within limits, by dropping the pixels of those
// that were not used for longest. Without a limit (0, as at the start) nothing is dropped. Blank
// pictures and those given as bytes are never touched. Belongs to the main thread.
class ImageCache {
  public:
    static ImageCache& Get();

    void SetImageLimit(int images) { imageLimit = images; }
    void SetPixelLimit(int64_t pixels) { pixelLimit = pixels; }
    void SetKeepFrames(int frames) { keepFrames = frames; }

    // Drops what was not used for the frames to keep, if such a number is set.
    void Trim();

    int64_t GetPixelCount() const { return pixelCount; }

    // For Image
    void Add(Image& image);
    void Remove(const Image& image);

  private:
    void MakeRoom(const Image& added);

    std::vector<Image*> loaded;  // in the order of loading
    int64_t pixelCount = 0;
    int imageLimit = 0;
    int64_t pixelLimit = 0;
    int keepFrames = 0;
};

}  // namespace heron
