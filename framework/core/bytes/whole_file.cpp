#include "framework/core/bytes/whole_file.h"

#include <fcntl.h>
#include <sys/file.h>
#include <sys/stat.h>
#include <unistd.h>

#include <array>
#include <cerrno>
#include <string>
#include <system_error>

#include "framework/core/bytes/stream_exception.h"

namespace heron {

namespace {

using Path = std::filesystem::path;

// Call it at once after the failed call, while errno still tells the reason.
[[noreturn]] void Fail(const std::string& what, const Path& path) {
    const std::string reason = std::generic_category().message(errno);
    throw StreamException(what + " " + path.string() + ": " + reason);
}

// Makes a system call again that a signal interrupted.
template <class Call>
auto Retry(Call call) {
    auto result = call();
    while (result < 0 && errno == EINTR) {
        result = call();
    }
    return result;
}

class Descriptor {
  public:
    Descriptor() = default;
    ~Descriptor() { Close(); }
    Descriptor(const Descriptor&) = delete;
    Descriptor& operator=(const Descriptor&) = delete;

    bool Open(const Path& path, int flags) {
        Close();
        number = Retry([&] { return open(path.c_str(), flags | O_CLOEXEC, 0600); });
        return number >= 0;
    }
    int Get() const { return number; }

  private:
    void Close() {
        if (number >= 0) {
            close(number);
        }
    }
    int number = -1;
};

// The new file until it takes its place. It removes itself when it doesn't get that far.
class TemporaryFile {
  public:
    explicit TemporaryFile(const Path& at) : path(at) {
        // The lock lets two writers of one name take turns. Whoever waited for it may hold a file
        // that has been renamed meanwhile, and needs a new one.
        do {
            if (!file.Open(path, O_WRONLY | O_CREAT | O_NOFOLLOW)) {
                Fail("cannot create", path);
            }
            Retry([&] { return flock(file.Get(), LOCK_EX); });
        } while (!IsInPlace());
    }
    ~TemporaryFile() {
        if (!moved) {
            unlink(path.c_str());
        }
    }
    TemporaryFile(const TemporaryFile&) = delete;
    TemporaryFile& operator=(const TemporaryFile&) = delete;

    void Write(ByteView bytes) {
        if (ftruncate(file.Get(), 0) != 0) {  // a crash may have left a file here
            Fail("cannot write", path);
        }
        while (!bytes.empty()) {
            const ssize_t count =
                Retry([&] { return write(file.Get(), bytes.data(), bytes.size()); });
            if (count < 0) {
                Fail("cannot write", path);
            }
            bytes = bytes.subspan(static_cast<size_t>(count));
        }
        if (Retry([&] { return fsync(file.Get()); }) != 0) {
            Fail("cannot write", path);
        }
    }

    void MoveTo(const Path& target) {
        if (rename(path.c_str(), target.c_str()) != 0) {
            Fail("cannot replace", target);
        }
        moved = true;
    }

  private:
    bool IsInPlace() const {
        struct stat opened {};
        struct stat present {};
        return fstat(file.Get(), &opened) == 0 && lstat(path.c_str(), &present) == 0 &&
               opened.st_ino == present.st_ino && opened.st_dev == present.st_dev;
    }

    Path path;
    Descriptor file;
    bool moved = false;
};

// Without this a power cut could undo the renaming. Some file systems cannot do it and say so.
void FlushFolder(const Path& folder) {
    Descriptor opened;
    if (!opened.Open(folder, O_RDONLY | O_DIRECTORY) ||
        (Retry([&] { return fsync(opened.Get()); }) != 0 && errno != EINVAL)) {
        Fail("cannot write", folder);
    }
}

}  // namespace

std::optional<Bytes> WholeFile::Read(const Path& path) {
    Descriptor file;
    if (!file.Open(path, O_RDONLY)) {
        if (errno == ENOENT || errno == ENOTDIR) {
            return std::nullopt;
        }
        Fail("cannot read", path);
    }
    Bytes bytes;
    std::array<uint8_t, 65536> part;
    while (true) {
        const ssize_t count = Retry([&] { return read(file.Get(), part.data(), part.size()); });
        if (count < 0) {
            Fail("cannot read", path);
        }
        if (count == 0) {
            return bytes;
        }
        bytes.insert(bytes.end(), part.begin(), part.begin() + count);
    }
}

void WholeFile::Write(const Path& path, ByteView bytes) {
    const Path folder = path.has_parent_path() ? path.parent_path() : Path(".");
    MakeFolder(folder);
    TemporaryFile file(folder / std::string(".").append(path.filename()).append(".tmp"));
    file.Write(bytes);
    file.MoveTo(path);
    FlushFolder(folder);
}

void WholeFile::MakeFolder(const Path& folder) {
    std::error_code ignored;  // what cannot be looked at cannot be created either, and says why
    if (std::filesystem::is_directory(folder, ignored)) {
        return;
    }
    if (folder.has_parent_path() && folder.parent_path() != folder) {
        MakeFolder(folder.parent_path());
    }
    if (mkdir(folder.c_str(), 0700) != 0 && errno != EEXIST) {
        Fail("cannot create", folder);
    }
}

}  // namespace heron
