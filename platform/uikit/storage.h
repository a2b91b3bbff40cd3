#pragma once

#include <memory>
#include <optional>
#include <string>

#include "framework/core/bytes/bytes.h"
#include "platform/uikit/image.h"

namespace uikit {

// What is copied here can be pasted in other programs, if it is text.
class Pasteboard {
  public:
    static void SetText(const std::string& text);
    static void SetImage(std::shared_ptr<Image> image);
    static std::shared_ptr<Image> GetImage();  // null when none was copied since the last text
    static std::string Name() { return "pasteboard"; }
};

// The player's pictures, files in the folder `photos`.
class PhotoLibrary {
  public:
    static bool IsAllowed();

    // Keeps a PNG picture. False when it is no sound picture, has no plain name or cannot be
    // written, or when the library is closed to the game.
    static bool Save(const std::string& name, heron::ByteView png);
};

// Small blocks of bytes by name, left by older versions of the game.
class UserDefaults {
  public:
    static std::optional<heron::Bytes> Data(const std::string& key);  // from any thread
};

}  // namespace uikit
