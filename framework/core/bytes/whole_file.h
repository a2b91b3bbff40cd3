#pragma once

#include <filesystem>
#include <optional>

#include "framework/core/bytes/bytes.h"

namespace heron {

// Files that are read and written in one go, from any thread. Every operation throws
// StreamException with the file's name and the system's reason; AccessException when that is a
// matter of rights, DiskFullException when it is one of room. None of them waits for another
// program.
class WholeFile {
  public:
    static constexpr size_t Longest = 64 << 20;  // bytes; no file of ours comes near it

    // All bytes of a file, or none when the system says that there is no such file.
    static std::optional<Bytes> Read(const std::filesystem::path& path);

    // Puts `bytes` in the place of the old file, whole or not at all: after a failure, a crash or a
    // power cut the old file is as it was. The new one is made as `.NAME.tmp` beside it. A link to
    // a file stays, and that file is written. File and missing folders are made for the player
    // alone, also when root plays in his home.
    static void Write(const std::filesystem::path& path, ByteView bytes);

    // Gives a file another name, in the place of one that has it already. Also one that cannot be
    // read can be moved out of the way like this.
    static void Rename(const std::filesystem::path& path, const std::filesystem::path& newPath);

    // Makes the folder, and those around it, where they are missing.
    static void MakeFolder(const std::filesystem::path& folder);
};

}  // namespace heron
