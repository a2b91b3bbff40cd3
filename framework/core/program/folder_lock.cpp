#include "framework/core/program/folder_lock.h"

#include <fcntl.h>
#include <sys/file.h>
#include <sys/stat.h>
#include <unistd.h>

#include <algorithm>
#include <cerrno>

#include "framework/core/bytes/stream_exception.h"
#include "framework/core/bytes/whole_file.h"

namespace heron {

namespace {

bool AreSame(int one, int other) {
    struct stat first {};
    struct stat second {};
    return fstat(one, &first) == 0 && fstat(other, &second) == 0 && first.st_ino == second.st_ino &&
           first.st_dev == second.st_dev;
}

}  // namespace

FolderLock::~FolderLock() {
    for (const int descriptor : taken) {
        close(descriptor);
    }
}

bool FolderLock::Take(const std::string& folder) {
    try {
        WholeFile::MakeFolder(folder);
    } catch (const StreamException&) {
        return true;  // nobody can write there, and whoever tries will say so
    }
    const int descriptor = open(folder.c_str(), O_RDONLY | O_DIRECTORY | O_CLOEXEC);
    if (descriptor < 0) {
        return true;
    }
    if (flock(descriptor, LOCK_EX | LOCK_NB) == 0 || errno != EWOULDBLOCK) {
        taken.push_back(descriptor);
        return true;
    }
    const bool isOurs = std::ranges::any_of(
        taken, [descriptor](int before) { return AreSame(before, descriptor); });
    close(descriptor);
    return isOurs;
}

}  // namespace heron
