#pragma once

#include "tests/folders.h"
#include "tests/support/temp_folder.h"
#include "tools/stranger/headless_program.h"

namespace heron {

// Made before the run, and gone after it.
struct TempHome {
    const TempFolder home;
};

// A run that leaves nothing behind.
class HeadlessRun : public TempHome, public HeadlessProgram {
  public:
    explicit HeadlessRun(int width = 720, int height = 840)
        : HeadlessProgram(BUILD_DIR "/data", home.path.string(), width, height) {}
};

}  // namespace heron
