#pragma once

#include <gtest/gtest.h>

#include "framework/core/bytes/whole_file.h"
#include "tests/folders.h"
#include "tests/game/screens/headless_run.h"

namespace heron {

// A test in a run of its own.
class HeadlessTest : public testing::Test, protected HeadlessRun {
  protected:
    using HeadlessRun::HeadlessRun;

    // Writes what is seen to shots/NAME.png in the build folder, for a person to look at.
    static void Shoot(const std::string& name) {
        WholeFile::Write(BUILD_DIR "/shots/" + name + ".png",
                         engine::Application::ShownPicture()->EncodePng());
    }
};

}  // namespace heron
