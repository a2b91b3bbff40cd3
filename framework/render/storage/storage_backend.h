#pragma once

#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "framework/core/bytes/bytes.h"

namespace heron {

enum class StorageKind {
    Files = 1,    // loose files that the program wrote: packs, downloads
    Memory = 2,   // gone with the process; only with FrameworkConfig::memoryStorage
    Shipped = 3,  // what came with the game, read-only
    Saves = 4,    // saved games
};

// Named files of one kind. A name is a relative path; one that ends in `/` names a folder. Every
// operation throws std::invalid_argument for a name that could leave its place and StreamException
// when the system refuses: what cannot be looked at is never taken for missing. All of them may be
// called from any thread.
class StorageBackend {
  public:
    // `folder` keeps files apart from those without one; without it FrameworkConfig::dataPrefix
    // does. std::invalid_argument for memory while it is switched off.
    static std::unique_ptr<StorageBackend> Create(StorageKind kind, std::string_view folder = {});
    virtual ~StorageBackend() = default;

    // Puts the bytes in the place of the old file, whole or not at all. For a folder's name it only
    // makes the folder. Shipped files cannot be written or deleted.
    virtual void Write(std::string_view name, ByteView bytes) = 0;
    virtual std::optional<Bytes> Read(std::string_view name) const = 0;  // none without such a file
    virtual bool Exists(std::string_view name) const = 0;
    virtual int64_t FileSize(std::string_view name) const;  // -1 without such a file
    virtual void Rename(std::string_view name, std::string_view newName) = 0;  // of a file
    virtual void Delete(std::string_view name) = 0;     // a folder with all that is in it
    virtual std::vector<std::string> List() const = 0;  // all files, sorted; no shipped ones

    // The same on the files of a kind as a whole.
    static void WriteFile(StorageKind kind, std::string_view name, ByteView bytes);
    static std::optional<Bytes> ReadFile(StorageKind kind, std::string_view name);
    static bool FileExists(StorageKind kind, std::string_view name);
    static void DeleteFile(StorageKind kind, std::string_view name);
};

}  // namespace heron
