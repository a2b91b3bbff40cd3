#include "framework/core/values/boxed_value.h"

#include <gtest/gtest.h>

#include <cmath>
#include <limits>
#include <stdexcept>

namespace heron {
namespace {

TEST(BoxedValue, ParsesNumbers) {
    EXPECT_EQ(IntValue::Parse(" -42 "), -42);
    EXPECT_EQ(IntValue::Parse("+7"), 7);
    EXPECT_EQ(IntValue::Parse("2A", 16), 42);
    EXPECT_EQ(IntValue::Parse("ffffffff", 16), -1);
    EXPECT_EQ(IntValue::Parse("101", 2), 101) << "every radix but 16 is decimal";
    EXPECT_EQ(ByteValue::Parse("FF", 16), 255);
    EXPECT_EQ(ShortValue::Parse("-32768"), -32768);
    EXPECT_EQ(LongValue::Parse("-9223372036854775808"), std::numeric_limits<int64_t>::min());
    EXPECT_EQ(DoubleValue::Parse(" 1.5e3"), 1500);
    EXPECT_EQ(FloatValue::Parse("-.25"), -0.25f);

    for (const char* text :
         {"", " ", "x", "1x", "1 2", "+-1", "++1", "+", "0x10", "1,000", "1.0"}) {
        EXPECT_THROW(IntValue::Parse(text), std::invalid_argument) << text;
    }
    EXPECT_THROW(IntValue::Parse("-1", 16), std::invalid_argument);
    for (const char* text : {"", "1,5", "nan", "inf", "1.5.1"}) {
        EXPECT_THROW(DoubleValue::Parse(text), std::invalid_argument) << text;
    }

    EXPECT_THROW(IntValue::Parse("2147483648"), std::out_of_range);
    EXPECT_THROW(IntValue::Parse("100000000", 16), std::out_of_range);
    EXPECT_THROW(ByteValue::Parse("256"), std::out_of_range);
    EXPECT_THROW(ByteValue::Parse("-1"), std::out_of_range);
    EXPECT_THROW(LongValue::Parse("9223372036854775808"), std::out_of_range);
    EXPECT_THROW(FloatValue::Parse("1e40"), std::out_of_range);
    EXPECT_THROW(DoubleValue::Parse("-1e400"), std::out_of_range);
    EXPECT_EQ(FloatValue::Parse("1e-50"), 0);
    EXPECT_EQ(DoubleValue::Parse("-1e-5000"), 0);
}

TEST(BoxedValue, PrintsValues) {
    EXPECT_EQ(BoolValue(true).ToString(), "True");
    EXPECT_EQ(CharValue(U'寿').ToString(), "寿");
    EXPECT_EQ(ByteValue(200).ToString(), "200");
    EXPECT_EQ(FloatValue::ToString(0.1f), "0.1");
    EXPECT_EQ(FloatValue::ToString(1234567890.f), "1.234568e+09");
    EXPECT_EQ(DoubleValue::ToString(1 / 3.0), "0.333333333333333");

    EXPECT_EQ(IntValue::ToHexString(-1), "ffffffff");
    EXPECT_EQ(IntValue::ToBinaryString(5), "101");
    EXPECT_EQ(IntValue::ToBinaryString(-1), std::string(32, '1'));
    EXPECT_EQ(IntValue::ToOctalString(8), "10");

    EXPECT_EQ(IntValue::ToFormattedString(0), "0");
    EXPECT_EQ(IntValue::ToFormattedString(-999), "-999");
    EXPECT_EQ(IntValue::ToFormattedString(100000), "100,000");
    EXPECT_EQ(LongValue::ToFormattedString(std::numeric_limits<int64_t>::min()),
              "-9,223,372,036,854,775,808");
}

TEST(BoxedValue, KnowsTheCharactersOfAllScripts) {
    for (const char32_t digit : {U'0', U'9', U'\uFF15', U'\u0669'}) {
        EXPECT_TRUE(CharValue::IsDigit(digit)) << CharValue::ToString(digit);
    }
    EXPECT_FALSE(CharValue::IsDigit(U'寿'));
    EXPECT_TRUE(CharValue::IsLowerCase(U'a') && CharValue::IsLowerCase(U'é'));
    EXPECT_TRUE(CharValue::IsUpperCase(U'Z') && CharValue::IsUpperCase(U'É'));
    EXPECT_FALSE(CharValue::IsLowerCase(U'É') || CharValue::IsUpperCase(U'寿'));
    EXPECT_EQ(CharValue::ToUpperCase(U'é'), U'é') << "names change in ASCII only";
}

TEST(BoxedValue, EqualsByValueAndKind) {
    EXPECT_EQ(IntValue(3), IntValue(3));
    EXPECT_NE(DoubleValue(std::nan("")), DoubleValue(std::nan("")));
    static_assert(!std::equality_comparable_with<DoubleValue, IntValue>);
}

}  // namespace
}  // namespace heron
