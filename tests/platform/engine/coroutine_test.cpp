#include "platform/engine/coroutine.h"

#include <gtest/gtest.h>

#include <stdexcept>
#include <string>

namespace engine {

namespace {

std::string done;

Coroutine Count(std::string name, int frames) {
    for (int i = 0; i < frames; ++i) {
        done += name + std::to_string(i) + " ";
        co_await NextFrame();
    }
    if (name == "bad") {
        throw std::runtime_error("no luck");
    }
}

Coroutine WaitFor(Coroutine other) {
    try {
        co_await other;
        done += "after ";
    } catch (const std::runtime_error& error) {
        done += error.what();
    }
}

class CoroutineTest : public testing::Test {
  protected:
    CoroutineTest() { done.clear(); }
    ~CoroutineTest() override { StopCoroutines(); }
};

TEST_F(CoroutineTest, StepsOnceAFrameAndWaitsForAnother) {
    const Coroutine count = StartCoroutine(Count("a", 2));
    const Coroutine waiting = StartCoroutine(WaitFor(count));
    EXPECT_EQ(done, "");
    StepCoroutines();
    EXPECT_EQ(done, "a0 ");
    StepCoroutines();
    EXPECT_EQ(done, "a0 a1 ");
    EXPECT_FALSE(waiting.IsDone());
    StepCoroutines();
    EXPECT_EQ(done, "a0 a1 after ");
    EXPECT_TRUE(count.IsDone());
    EXPECT_TRUE(waiting.IsDone());
    StepCoroutines();
    EXPECT_EQ(done, "a0 a1 after ");
}

TEST_F(CoroutineTest, AnErrorReachesTheWaiterOrTheLog) {
    StartCoroutine(WaitFor(StartCoroutine(Count("bad", 1))));
    testing::internal::CaptureStderr();
    StepCoroutines();
    StepCoroutines();
    EXPECT_EQ(done, "bad0 no luck");
    EXPECT_EQ(testing::internal::GetCapturedStderr(), "");

    StartCoroutine(Count("bad", 0));
    testing::internal::CaptureStderr();
    StepCoroutines();
    EXPECT_EQ(testing::internal::GetCapturedStderr(), "A coroutine failed: no luck\n");
}

TEST_F(CoroutineTest, AStoppedOneReleasesItsWaiter) {
    const Coroutine endless = StartCoroutine(Count("a", 1000));
    const Coroutine waiting = StartCoroutine(WaitFor(endless));
    StepCoroutines();
    endless.Stop();
    StepCoroutines();
    EXPECT_EQ(done, "a0 after ");
    EXPECT_TRUE(waiting.IsDone());
}

}  // namespace

}  // namespace engine
