#include "framework/core/program/folder_lock.h"

#include <fcntl.h>
#include <sys/file.h>
#include <unistd.h>

#include <cerrno>

#include "framework/core/bytes/stream_exception.h"
#include "framework/core/bytes/whole_file.h"

namespace heron {

FolderLock::~FolderLock() {
    if (descriptor >= 0) {
        close(descriptor);
    }
}

bool FolderLock::Take(const std::string& folder) {
    if (descriptor < 0) {
        try {
            WholeFile::MakeFolder(folder);
        } catch (const StreamException&) {
            return true;  // nobody can write there, and whoever tries will say so
        }
        descriptor = open(folder.c_str(), O_RDONLY | O_DIRECTORY | O_CLOEXEC);
    }
    return flock(descriptor, LOCK_EX | LOCK_NB) == 0 || errno != EWOULDBLOCK;
}

}  // namespace heron
