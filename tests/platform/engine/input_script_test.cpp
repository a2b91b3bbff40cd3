#include "platform/engine/input_script.h"

#include <gtest/gtest.h>

#include <stdexcept>
#include <string>

namespace engine {

namespace {

TEST(InputScript, NamesTheLineThatItDoesNotUnderstand) {
    const struct {
        const char* line;
        const char* message;
    } cases[] = {
        {"dance", "there is no command \"dance\""},
        {"tap 10", "\"tap\" takes 2 numbers"},
        {"tap 10 x", "\"x\" is no number"},
        {"tap 10 99999999999", "\"99999999999\" is no number"},
        {"wait", "\"wait\" takes 1 numbers"},
        {"wait window", "a goal is window ID or \"TEXT\""},
        {"wait walrus 1", "a goal is window ID or \"TEXT\""},
        {"wait \"Play", "a text stands between two quotation marks"},
        {"wait window 2 30 x", "nothing stands after a goal but its frames"},
        {"tap 10 20 until", "a goal is window ID or \"TEXT\""},
        {"tap 10 until window 2", "\"until\" is no number"},
        {"pinch 1 2 3 4 5", "\"pinch\" takes 6 numbers"},
        {"key shift", "there is no key \"shift\""},
        {"key", "there is no key \"\""},
        {"shot", "a shot needs one plain name"},
        {"shot ../title", "a shot needs one plain name"},
        {"release 1", "\"release\" takes 0 numbers"},
    };
    for (const auto& known : cases) {
        try {
            InputScript::Parse("# first\n\nwait 1\r\n" + std::string(known.line) + "\n", "demo");
            ADD_FAILURE() << known.line << " was accepted";
        } catch (const std::invalid_argument& error) {
            EXPECT_EQ(error.what(), "demo:4: " + std::string(known.message));
        }
    }
}

}  // namespace

}  // namespace engine
