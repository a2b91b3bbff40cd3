#include <gtest/gtest.h>

#include <numeric>

#include "framework/core/bytes/hex.h"
#include "framework/core/program/framework_config.h"
#include "framework/data/codec/base64_util.h"
#include "framework/data/codec/byte_order.h"
#include "framework/data/codec/checksum.h"
#include "framework/data/codec/data_format_exception.h"
#include "framework/data/codec/huffman_codec.h"
#include "framework/data/codec/keyed_xor.h"
#include "framework/data/codec/secure_text.h"

namespace heron {
namespace {

Bytes AllBytes() {
    Bytes bytes(256);
    std::iota(bytes.begin(), bytes.end(), uint8_t{0});
    return bytes;
}

TEST(ByteOrder, HighestByteFirstUnlessAskedOtherwise) {
    const auto bytes = ByteOrder::GetBytes(0x12345678);
    EXPECT_EQ(Hex::Encode(bytes), "12345678");
    EXPECT_EQ(Hex::Encode(ByteOrder::GetBytes(0x12345678, std::endian::little)), "78563412");
    EXPECT_EQ(ByteOrder::To<int32_t>(bytes), 0x12345678);
    EXPECT_EQ(ByteOrder::To<int16_t>(Hex::Decode("fffe00")), -2);
    EXPECT_EQ(ByteOrder::To<uint16_t>(Hex::Decode("fffe"), std::endian::little), 0xFEFF);
    EXPECT_EQ(ByteOrder::To<double>(Hex::Decode("3ff0000000000000")), 1.0);
    EXPECT_THROW(ByteOrder::To<int32_t>(Hex::Decode("000000")), std::invalid_argument);
}

TEST(Checksum, FindsDamage) {
    EXPECT_EQ(Checksum::Compute({}), 0u);
    EXPECT_EQ(Checksum::Compute(Hex::Decode("00")), 0xFF000000u);
    EXPECT_EQ(Checksum::Compute(AsBytes("abc")), 0x359A67D0u);
    EXPECT_EQ(Checksum::Compute(AsBytes("123456789")), 0xC6DD3518u);
    const uint32_t begun = Checksum::Update(~0u, AsBytes("1234"));
    EXPECT_EQ(~Checksum::Update(begun, AsBytes("56789")), 0xC6DD3518u);

    const Bytes framed = Checksum::AddTo(AsBytes("abc"));
    EXPECT_EQ(Hex::Encode(framed), "00000000359a67d0616263");
    EXPECT_EQ(AsText(Checksum::CheckAndStrip(framed)), "abc");
    for (size_t i = 0; i < framed.size(); i++) {
        Bytes damaged = framed;
        damaged[i] ^= 1;
        EXPECT_THROW(Checksum::CheckAndStrip(damaged), DataFormatException) << i;
    }
    EXPECT_THROW(Checksum::CheckAndStrip(Hex::Decode("00000000000000")), DataFormatException);
}

TEST(HuffmanCodec, StoredFormIsFixed) {
    const std::pair<std::string, std::string> cases[] = {{"", ""},
                                                         {"a", "00000015861906"},
                                                         {"AAAAA", "0000001906190400"},
                                                         {"aab", "00000017862946"},
                                                         {"abc", "000000241473ccb008"}};
    for (const auto& [text, packed] : cases) {
        EXPECT_EQ(Hex::Encode(HuffmanCodec::Compress(AsBytes(text))), packed);
        EXPECT_EQ(AsText(HuffmanCodec::Decompress(Hex::Decode(packed))), text);
    }
    const Bytes packed = HuffmanCodec::Compress(AllBytes());
    EXPECT_EQ(packed.size(), 612u);
    EXPECT_EQ(HuffmanCodec::Decompress(packed), AllBytes());
}

TEST(HuffmanCodec, PacksLopsidedData) {
    // Fibonacci numbers of each byte give the deepest tree there is for this length.
    Bytes data;
    for (size_t value = 0, count = 1, next = 1; value < 25; value++) {
        data.insert(data.end(), count, static_cast<uint8_t>(value));
        next += std::exchange(count, next);
    }
    const Bytes packed = HuffmanCodec::Compress(data);
    EXPECT_LT(packed.size(), data.size() / 3);
    EXPECT_EQ(HuffmanCodec::Decompress(packed), data);
}

TEST(HuffmanCodec, RefusesDamage) {
    std::string deep = "7fffffff";
    deep.append(300, '0');
    const std::pair<const char*, std::string> cases[] = {
        {"no whole length", "000000"},
        {"more bits than bytes", "00000019861906"},
        {"negative length", "ffffffff861906"},
        {"nothing behind the length", "00000000"},
        {"a leaf as root", "00000009c300"},
        {"half a node", "0000001a861d06"},
        {"codes cut in the middle", "0000002314 73ccb008"},
        {"a tree without end", "00000400" + std::string(256, '0')},
        {"a length beyond everything", deep},
    };
    for (const auto& [what, packed] : cases) {
        EXPECT_THROW(HuffmanCodec::Decompress(Hex::Decode(packed)), DataFormatException) << what;
    }
}

TEST(HuffmanCodec, AFewBytesDoNotFillTheMemory) {
    static_assert(HuffmanCodec::MostBytes == 0x1000000);
    Bytes packed = Hex::Decode("01000014861906");  // 20 bits for the tree, and one for each byte
    packed.resize(packed.size() + HuffmanCodec::MostBytes / 8);
    EXPECT_EQ(HuffmanCodec::Decompress(packed).size(), HuffmanCodec::MostBytes);
    packed[3] += 1;
    EXPECT_THROW(HuffmanCodec::Decompress(packed), DataFormatException);
    EXPECT_THROW(HuffmanCodec::Compress(Bytes(HuffmanCodec::MostBytes + 1)), std::invalid_argument);
}

TEST(KeyedXor, KeysComeAndGo) {
    const auto apply = [] {
        Bytes data(3);
        KeyedXor::Apply(data);
        return Hex::Encode(data);
    };
    EXPECT_EQ(apply(), "000000");
    KeyedXor::RestoreKey();
    EXPECT_EQ(apply(), "000000") << "nothing was saved";
    KeyedXor::SetKey({1, 2});
    EXPECT_EQ(apply(), "010201");
    KeyedXor::SaveKey();
    KeyedXor::PushKey({3});
    KeyedXor::PushKey({4});
    KeyedXor::PopKey();
    EXPECT_EQ(apply(), "030303");
    EXPECT_THROW(KeyedXor::PushKey({}), std::invalid_argument);
    KeyedXor::PopKey();
    EXPECT_EQ(apply(), "010201");
    KeyedXor::PopKey();
    EXPECT_EQ(apply(), "010201") << "nothing was pushed";
    KeyedXor::PushKey({5});
    KeyedXor::SetKey({0});
    KeyedXor::PopKey();
    EXPECT_EQ(apply(), "000000") << "SetKey forgets the pushed keys";
    KeyedXor::RestoreKey();
    EXPECT_EQ(apply(), "010201");
    KeyedXor::SetKey({0});
}

TEST(Base64Util, Vectors) {
    const std::pair<std::string, std::string> cases[] = {
        {"", ""}, {"f", "Zg=="}, {"fo", "Zm8="}, {"foo", "Zm9v"}, {"foob", "Zm9vYg=="}};
    for (const auto& [text, encoded] : cases) {
        EXPECT_EQ(Base64Util::EncodeString(text), encoded);
        EXPECT_EQ(AsText(Base64Util::Decode(encoded).value()), text);
    }
    EXPECT_EQ(Base64Util::Decode(Base64Util::Encode(AllBytes())), AllBytes());
    EXPECT_EQ(AsText(Base64Util::Decode(" Zm\r\n9v\t").value()), "foo");
    for (const char* wrong : {"Zg=", "Zg", "Z", "=", "Zg==Zg==", "Zm9v====", "Zm9-", "Z=g="}) {
        EXPECT_FALSE(Base64Util::Decode(wrong)) << wrong;
    }
}

TEST(SecureText, Vectors) {
    EXPECT_EQ(SecureText::Encode({}), "AQIDBAUGBwg=");
    EXPECT_EQ(SecureText::Encode(AsBytes("abc")), "AQIDBOxaLyYJCgsoGX3DoBk=");
    EXPECT_EQ(SecureText::Decode("AQIDBAUGBwg="), Bytes());
    EXPECT_EQ(SecureText::Decode(SecureText::Encode(AllBytes())), AllBytes());
    EXPECT_THROW(SecureText::Decode("AQIDBOxaLyYJCgsoGX3DoBg="), DataFormatException);
    EXPECT_THROW(SecureText::Decode("no data"), DataFormatException);
    EXPECT_THROW(SecureText::Decode(""), DataFormatException);

    const std::string defaultKey =
        std::exchange(FrameworkConfig::envelopeKey, std::string(88, '0'));
    EXPECT_EQ(SecureText::Encode(AsBytes("abc")), "AAAAAOlcKC4AAAAkFHPMsAg=");
    FrameworkConfig::envelopeKey = defaultKey;
}

}  // namespace
}  // namespace heron
