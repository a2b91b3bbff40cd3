#pragma once

#include <unistd.h>

#include <cstdlib>

// Root may read and write everything. While this lives he is somebody who may not.
class AsSomebody {
  public:
    AsSomebody() {
        if (isRoot && seteuid(65534) != 0) {
            std::abort();
        }
    }
    ~AsSomebody() {
        if (isRoot && seteuid(0) != 0) {
            std::abort();
        }
    }
    AsSomebody(const AsSomebody&) = delete;
    AsSomebody& operator=(const AsSomebody&) = delete;

  private:
    const bool isRoot = geteuid() == 0;
};
