#pragma once

#include <functional>
#include <list>
#include <memory>
#include <string>
#include <string_view>

#include "framework/graphics/image.h"

namespace heron {

// Texts that the device draws as whole pictures, for letters that no font file has. Only fonts with
// SetNativeText are drawn so. The pictures are kept as long as they are used.
class TextImageCache {
  public:
    struct Request {
        std::string text;
        Argb color = Black;  // its alpha counts when the picture is drawn, not here
        int size = 0;        // of the letters, in pixels of the window
        int outlineWidth = 0;
        int outlineRings = 0;  // 0 no outline
        bool operator==(const Request&) const = default;
    };
    // Answers null when the device cannot draw texts, as at the start.
    using Renderer = std::function<std::shared_ptr<Image>(const Request&)>;

    static TextImageCache& Get();
    void SetRenderer(Renderer newRenderer) { renderer = std::move(newRenderer); }

    // How wide the device draws a text, in canvas units, for letters of so many units. Without it
    // the font files tell.
    std::function<float(const std::string& text, int size)> measure;

    std::shared_ptr<Image> Find(Request request);

    // Once a frame: drops what was not used for more than 40 frames.
    void Purge();
    size_t GetCount() const { return entries.size(); }

  private:
    struct Entry {
        Request request;
        std::shared_ptr<Image> image;
        int lastUsedFrame;
    };

    Renderer renderer = [](const Request&) { return nullptr; };
    std::list<Entry> entries;  // the last used first
};

}  // namespace heron
