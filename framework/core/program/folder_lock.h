#pragma once

#include <string>
#include <vector>

namespace heron {

// Keeps folders for one program at a time, where two would write over each other's files. The
// system ends the lock with the program, whatever ends that. Other machines know nothing of it.
class FolderLock {
  public:
    FolderLock() = default;
    ~FolderLock();
    FolderLock(const FolderLock&) = delete;
    FolderLock& operator=(const FolderLock&) = delete;

    // False while another program has the folder, which is made where it is missing. One that
    // cannot be locked is everybody's: that stops no game. Several names may lead to one folder.
    bool Take(const std::string& folder);

  private:
    std::vector<int> taken;  // descriptors
};

}  // namespace heron
