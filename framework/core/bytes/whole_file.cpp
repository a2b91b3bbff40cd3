#include "framework/core/bytes/whole_file.h"

#include <fcntl.h>
#include <sys/file.h>
#include <sys/stat.h>
#include <unistd.h>

#include <algorithm>
#include <array>
#include <cerrno>
#include <chrono>
#include <cstdio>
#include <string>
#include <system_error>
#include <thread>

#include "framework/core/bytes/stream_exception.h"

namespace heron {

namespace {

using Path = std::filesystem::path;

// Call it at once after the failed call, while errno still tells the reason.
[[noreturn]] void Fail(const std::string& what, const Path& path) {
    const int error = errno;
    const std::string text =
        what + " " + path.string() + ": " + std::generic_category().message(error);
    if (error == EACCES || error == EPERM) {
        throw AccessException(text);
    }
    if (error == ENOSPC || error == EDQUOT || error == EFBIG) {
        throw DiskFullException(text);
    }
    throw StreamException(text);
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

// Root may play in somebody's home, who could not read later what belongs to root.
void GiveToOwnerOfFolder(const Path& made) {
    struct stat folder {};
    if (geteuid() == 0 && stat(made.parent_path().c_str(), &folder) == 0) {
        [[maybe_unused]] const int ignored = lchown(made.c_str(), folder.st_uid, folder.st_gid);
    }
}

class Descriptor {
  public:
    Descriptor() = default;
    ~Descriptor() { Close(); }
    Descriptor(const Descriptor&) = delete;
    Descriptor& operator=(const Descriptor&) = delete;

    // Never waits, as a pipe would make one do.
    bool Open(const Path& path, int flags) {
        Close();
        number = Retry([&] { return open(path.c_str(), flags | O_CLOEXEC | O_NONBLOCK, 0600); });
        return number >= 0;
    }
    bool IsFile() const {
        struct stat opened {};
        return number >= 0 && fstat(number, &opened) == 0 && S_ISREG(opened.st_mode);
    }
    size_t Size() const {
        struct stat opened {};
        return fstat(number, &opened) == 0 ? static_cast<size_t>(opened.st_size) : 0;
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
    // A program that stands still may hold the usual name for ever; then this one takes a name of
    // its own.
    explicit TemporaryFile(const Path& at) : path(at) {
        if (!Take()) {
            path += "-" + std::to_string(getpid());
            if (!Take()) {
                errno = EBUSY;
                Fail("cannot create", path);
            }
        }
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
        GiveToOwnerOfFolder(path);
        if (rename(path.c_str(), target.c_str()) != 0) {
            Fail("cannot replace", target);
        }
        moved = true;
    }

  private:
    // The lock lets two writers of one name take turns. Whoever waited for it may hold a file that
    // has been renamed meanwhile, and needs a new one. False when others had it all the time.
    bool Take() {
        const auto end = std::chrono::steady_clock::now() + std::chrono::seconds(1);
        do {
            Open();
            const bool isFree = flock(file.Get(), LOCK_EX | LOCK_NB) == 0 || errno != EWOULDBLOCK;
            if (isFree && IsInPlace()) {
                return true;
            }
            std::this_thread::sleep_for(std::chrono::milliseconds(1));
        } while (std::chrono::steady_clock::now() < end);
        return false;
    }

    // What else may lie here under this name, and cannot be written: somebody else's file, a pipe,
    // a link, a folder. It is of no use to anybody.
    void Open() {
        constexpr int Flags = O_WRONLY | O_CREAT | O_NOFOLLOW;
        if (file.Open(path, Flags) && file.IsFile()) {
            return;
        }
        const int error = file.Get() >= 0 ? EEXIST : errno;
        constexpr std::array InTheWay{EEXIST, EACCES, ENXIO, ELOOP, EISDIR};
        const bool isRemoved =
            std::ranges::find(InTheWay, error) != InTheWay.end() && remove(path.c_str()) == 0;
        errno = error;
        if (!isRemoved || !file.Open(path, Flags)) {
            Fail("cannot create", path);
        }
    }

    bool IsInPlace() const {
        struct stat opened {};
        struct stat present {};
        if (fstat(file.Get(), &opened) != 0 ||
            (lstat(path.c_str(), &present) != 0 && errno != ENOENT)) {
            Fail("cannot look at", path);
        }
        return opened.st_ino == present.st_ino && opened.st_dev == present.st_dev;
    }

    Path path;
    Descriptor file;
    bool moved = false;
};

// Where a link to a file leads, else the same path.
Path Follow(const Path& path) {
    std::error_code error;
    const bool leads =
        std::filesystem::is_symlink(path, error) && std::filesystem::is_regular_file(path, error);
    return leads ? std::filesystem::canonical(path, error) : path;
}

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
    if (!file.IsFile()) {
        throw StreamException("cannot read " + path.string() + ": it is no file");
    }
    if (file.Size() > Longest) {
        throw StreamException("cannot read " + path.string() + ": it is too long");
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

void WholeFile::Write(const Path& named, ByteView bytes) {
    const Path path = Follow(named);
    const Path folder = path.has_parent_path() ? path.parent_path() : Path(".");
    MakeFolder(folder);
    TemporaryFile file(folder / std::string(".").append(path.filename()).append(".tmp"));
    file.Write(bytes);
    file.MoveTo(path);
    FlushFolder(folder);
}

void WholeFile::Rename(const Path& path, const Path& newPath) {
    if (rename(path.c_str(), newPath.c_str()) != 0) {
        Fail("cannot rename", path);
    }
    FlushFolder(newPath.parent_path());
}

void WholeFile::MakeFolder(const Path& folder) {
    std::error_code ignored;  // what cannot be looked at cannot be created either, and says why
    if (std::filesystem::is_directory(folder, ignored)) {
        return;
    }
    if (folder.has_parent_path() && folder.parent_path() != folder) {
        MakeFolder(folder.parent_path());
    }
    if (mkdir(folder.c_str(), 0700) == 0) {
        GiveToOwnerOfFolder(folder);
    } else if (errno != EEXIST) {
        Fail("cannot create", folder);
    }
}

}  // namespace heron
