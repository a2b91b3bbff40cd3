#pragma once

#include <gtest/gtest.h>

#include "tests/game/screens/headless_run.h"

namespace heron {

// A test in a run of its own.
class HeadlessTest : public testing::Test, protected HeadlessRun {
  protected:
    using HeadlessRun::HeadlessRun;
};

}  // namespace heron
