#include "framework/data/text/text_cache.h"

#include <gtest/gtest.h>

namespace heron {
namespace {

TEST(TextCache, EachQuestionHasItsAnswer) {
    TextCache cache;
    cache.Put({"a", {}, true}, "1");
    cache.Put({"a", {}, false}, "2");
    cache.Put({"a", "x", true}, "3");
    cache.Put({"a", "", true}, "4");
    EXPECT_EQ(*cache.Find({"a", {}, true}), "1");
    EXPECT_EQ(*cache.Find({"a", {}, false}), "2");
    EXPECT_EQ(*cache.Find({"a", "x", true}), "3");
    EXPECT_EQ(*cache.Find({"a", "", true}), "4");
    EXPECT_EQ(cache.Find({"a", "y", true}), nullptr);
}

TEST(TextCache, ForgetsWhatIsNoLongerShown) {
    TextCache cache;
    cache.Put({"shown"}, "1");
    cache.Put({"gone"}, "2");
    for (int frame = 0; frame < 19; frame++) {
        cache.OnFrame();
    }
    EXPECT_NE(cache.Find({"shown"}), nullptr);
    cache.OnFrame();
    EXPECT_EQ(cache.Find({"gone"}), nullptr);
    EXPECT_NE(cache.Find({"shown"}), nullptr);
    EXPECT_EQ(cache.Size(), 1u);
}

TEST(TextCache, AnswersOutliveTheCacheForAFrame) {
    TextCache cache;
    const std::string& answer = cache.Put({"a"}, "a text too long to lie inside the string object");
    cache.Clear();
    EXPECT_EQ(cache.Find({"a"}), nullptr);
    cache.OnFrame();
    EXPECT_EQ(answer, "a text too long to lie inside the string object");  // the sanitizer looks on
}

}  // namespace
}  // namespace heron
