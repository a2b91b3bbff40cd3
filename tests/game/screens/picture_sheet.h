#pragma once

#include <algorithm>
#include <vector>

#include "framework/core/bytes/whole_file.h"
#include "platform/engine/application.h"
#include "tests/folders.h"

// Many pictures of the screen on one, to look at them together.
class PictureSheet {
  public:
    explicit PictureSheet(int itsColumns) : columns(itsColumns) {}

    void AddScreen() {
        const engine::Texture& screen = *engine::Application::ShownPicture();
        pictures.push_back(
            engine::Texture::Decode(screen.EncodePng(), engine::Texture::FormatOpaque, 0));
    }

    // To shots/NAME.png in the build folder.
    void Write(const std::string& name) const {
        constexpr int Gap = 4;
        const int width = pictures.front()->width + Gap;
        const int height = pictures.front()->height + Gap;
        const int count = static_cast<int>(pictures.size());
        const auto sheet =
            engine::Texture::Create(width * columns, height * ((count + columns - 1) / columns),
                                    engine::Texture::FormatOpaque, 0);
        for (int i = 0; i < count; ++i) {
            const engine::Texture& picture = *pictures[static_cast<size_t>(i)];
            for (int y = 0; y < picture.height; ++y) {
                std::copy_n(picture.Row(y), picture.width,
                            sheet->Row(i / columns * height + y) + i % columns * width);
            }
        }
        heron::WholeFile::Write(BUILD_DIR "/shots/" + name + ".png", sheet->EncodePng());
    }

  private:
    int columns;
    std::vector<std::shared_ptr<engine::Texture>> pictures;
};
