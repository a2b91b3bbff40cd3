#include <gtest/gtest.h>

#include <array>
#include <cstdint>
#include <stdexcept>
#include <string>
#include <vector>

#include "framework/core/spare/copy_array.h"
#include "framework/core/spare/request_status.h"
#include "framework/core/spare/text_codec.h"
#include "framework/core/time/clock.h"

namespace heron {
namespace {

TEST(CopyArray, ChecksBothRanges) {
    std::vector<int> numbers{1, 2, 3, 4, 5};
    CopyArray(numbers, 0, numbers, 1, 4);
    EXPECT_EQ(numbers, (std::vector<int>{1, 1, 2, 3, 4}));
    CopyArray(numbers, 1, numbers, 0, 4);
    EXPECT_EQ(numbers, (std::vector<int>{1, 2, 3, 4, 4}));
    std::array<int64_t, 2> wide{};
    CopyArray(numbers, 3, wide, 0, 2);
    EXPECT_EQ(wide, (std::array<int64_t, 2>{4, 4}));

    const int64_t bad[][3] = {{4, 0, 2}, {0, 1, 2}, {-1, 0, 1}, {0, -1, 1}, {0, 0, -1}, {6, 0, 0}};
    for (const auto& [from, to, count] : bad) {
        EXPECT_THROW(CopyArray(numbers, from, wide, to, count), std::out_of_range);
    }
}

TEST(TextCodec, DecodesByName) {
    EXPECT_EQ(TextCodec::Decode(AsBytes("\x82\xA0"), "SHIFT_jis"), "あ");
    EXPECT_EQ(TextCodec::Decode(AsBytes("あ"), "utf-8"), "あ");
    EXPECT_EQ(TextCodec::Decode(AsBytes("caf\xE9"), "ISO-8859-1"), "café");
    const std::string latin(5000, '\xE9');
    EXPECT_EQ(TextCodec::Decode(AsBytes(latin), "ISO-8859-1").size(), 10000u);

    EXPECT_THROW(TextCodec::Decode(AsBytes("\xE9"), "UTF-8"), std::invalid_argument);
    EXPECT_THROW(TextCodec::Decode(AsBytes("\xA4"), "EUC-JP"), std::invalid_argument);
    for (const char* name : {"", "no-such-code", "UTF-8//IGNORE", "../x"}) {
        EXPECT_THROW(TextCodec::Decode({}, name), std::invalid_argument) << name;
    }
}

TEST(RequestStatus, TakesItsTime) {
    Clock::UseManual(1000);
    RequestStatus status;
    status.Run();
    EXPECT_EQ(Clock::Now(), 1200);
    EXPECT_EQ(status.state, 1);
    Clock::UseSystem();
}

}  // namespace
}  // namespace heron
