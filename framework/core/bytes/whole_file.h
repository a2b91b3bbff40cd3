#pragma once

#include <filesystem>
#include <optional>

#include "framework/core/bytes/bytes.h"

namespace heron {

// Files that are read and written in one go, from any thread. Every operation throws
// StreamException with the file's name and the system's reason.
class WholeFile {
  public:
    // All bytes of a file, or none when there is no such file.
    static std::optional<Bytes> Read(const std::filesystem::path& path);

    // Puts `bytes` in the place of the old file, whole or not at all: after a failure, a crash or a
    // power cut the old file is as it was. The new one is made as `.NAME.tmp` beside it. File and
    // missing folders are made for the player alone.
    static void Write(const std::filesystem::path& path, ByteView bytes);

    // Makes the folder, and those around it, where they are missing.
    static void MakeFolder(const std::filesystem::path& folder);
};

}  // namespace heron
