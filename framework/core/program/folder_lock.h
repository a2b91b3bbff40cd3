#pragma once

#include <string>

namespace heron {

// Keeps a folder for one program at a time, where two would write over each other's files. The
// system ends the lock with the program, whatever ends that. Other machines know nothing of it.
class FolderLock {
  public:
    FolderLock() = default;
    ~FolderLock();
    FolderLock(const FolderLock&) = delete;
    FolderLock& operator=(const FolderLock&) = delete;

    // False while another program has the folder, which is made where it is missing. One that
    // cannot be locked is everybody's: that stops no game.
    bool Take(const std::string& folder);

  private:
    int descriptor = -1;
};

}  // namespace heron
