#include <gtest/gtest.h>

#include <tuple>

#include "framework/core/bytes/byte_writer.h"
#include "framework/core/bytes/stream_exception.h"
#include "framework/core/program/framework_config.h"
#include "framework/data/codec/binary_serializer.h"
#include "framework/data/codec/huffman_codec.h"
#include "framework/input/online/app_table.h"
#include "framework/input/online/column_values.h"
#include "framework/input/online/online_texts.h"
#include "framework/input/online/server_record.h"
#include "framework/input/online/service_address.h"

// What stands on the wire, byte for byte: servers that are out there depend on it.

namespace heron {
namespace {

using Type = ColumnValues::Type;

Bytes ToBytes(std::string_view text) {
    return Bytes(text.begin(), text.end());
}

TEST(ServiceAddress, HidesTheQueryBehindDigests) {
    ServiceCaller caller{"http://127.0.0.1:18080/", 100, "", "org.example.shop", {}};
    EXPECT_EQ(ServiceAddress::Compose(caller, "login&cu=en-US&bd=org.example.shop&fx=1"),
              "http://127.0.0.1:18080/mb/g25/login?qz=OVRRP09BD3JKOEVRNVMLdEQUO0wcNkRCKUkDKgcKIhx"
              "dfEAcKhxebwcPNBxdahE%3D&qd=57ced3da55518b89c176f69b33cc552d&lj=0&cc=222&bd=org."
              "example.shop");
    caller.clientNumber = 225;
    caller.userCode = "c0de";
    EXPECT_EQ(ServiceAddress::Compose(caller, "http://127.0.0.1:18080/web/apptable?v=3"),
              "http://127.0.0.1:18080/web/apptable?qz=LBxffEAcKhxebwcPNBxeaBRKL0JROREIPwcOPhwDKEZC"
              "P1kNN1EAPw8fMk4c&qd=b84213e09e013b1278774e8f0f192154&lj=0&cc=222&bd=org.example."
              "shop");
    EXPECT_EQ(ServiceAddress::Open("a?b=1&qz=LBxffEAcKhxebwcPNBxe&c"), "a?b=1&v=3&app=25&cn=2&c");
}

TEST(ServiceAddress, EachCallHasItsPlace) {
    ServiceCaller caller{"https://a/", 1, "c0de", "", {{"time", 123}, {"a/b", 456}}};
    const auto place = [&](const char* call) {
        const std::string address = ServiceAddress::Compose(caller, call);
        return address.substr(0, address.find('?'));
    };
    EXPECT_EQ(place("time"), "https://a/mb/g25/time");
    EXPECT_EQ(place("alt/time&a=1"), "https://a/x/alt/time");
    EXPECT_EQ(place("direct/time"), "https://a/direct/time");
    EXPECT_EQ(place("a##b"), "");
    const std::string time = ServiceAddress::Compose(caller, "time&cn=7&&ex=1");
    EXPECT_NE(time.find("&cc=123&"), time.npos);
    EXPECT_TRUE(time.ends_with("&ex=1"));
    EXPECT_TRUE(ServiceAddress::Open(time).starts_with(
        "https://a/mb/g25/time?cn=7&ex=1&app=25&uc=c0de&qd="));
    EXPECT_NE(ServiceAddress::Compose(caller, "a/b").find("&cc=456&"), time.npos);
    // The secret goes to our own server only.
    EXPECT_TRUE(ServiceAddress::Open(ServiceAddress::Compose(caller, "https://b/time"))
                    .starts_with("https://b/time?app=25&cn=1&qd="));
    caller.base = "";
    EXPECT_EQ(place("time"), "");
    for (const char* name : {"a", "&a", "a=", "&a="}) {
        EXPECT_EQ(ServiceAddress::Param(name, "b c\r"), "&a=b%20c");
    }
    EXPECT_EQ(ServiceAddress::Param("a", ""), "");
}

TEST(ServiceAddress, SettingsNameOneServerSafely) {
    EXPECT_EQ(ServiceAddress::Normalize(" example.org:81/shop "), "https://example.org:81/shop/");
    EXPECT_EQ(ServiceAddress::Normalize("HTTP://127.0.0.1:80/"), "http://127.0.0.1:80/");
    for (const char* address :
         {"http://example.org", "ftp://example.org", "https://me@example.org",
          "https://example.org/?a=b", "https://example.org/#a", "https://a b", ""}) {
        EXPECT_THROW(ServiceAddress::Normalize(address), std::invalid_argument) << address;
    }
}

TEST(ColumnValues, TheNameTellsTheType) {
    const std::pair<const char*, Type> columns[] = {
        {"grade", Type::Plain}, {"name", Type::Text},        {" title ", Type::Text},
        {"t_shop", Type::Text}, {"text_a", Type::Text},      {"t12_name", Type::Text},
        {"tx_a", Type::Plain},  {"b_picture", Type::Binary}, {"b3", Type::Binary},
        {"bin", Type::Binary},  {"body", Type::Plain},
    };
    for (const auto& [column, type] : columns) {
        EXPECT_EQ(ColumnValues::GetColumnType("shop", column), type) << column;
    }
    EXPECT_EQ(ColumnValues::GetColumnType("message", "body"), Type::Text);
    EXPECT_EQ(ColumnValues::GetColumnType("message", "name"), Type::Unknown);
    EXPECT_EQ(ColumnValues::GetColumnType("other", "name"), Type::Unknown);
}

TEST(ColumnValues, ValuesTravelByTheirType) {
    const auto encode = [](const char* column, std::string_view value) {
        return std::string(AsText(*ColumnValues::Encode("shop", column, ToBytes(value))));
    };
    EXPECT_EQ(encode("name", " \u3000 Ann's\u3000"), "'Ann''s'");
    EXPECT_EQ(encode("name", " \\N "), " \\N ");
    EXPECT_EQ(encode("grade", "12"), "12");
    EXPECT_EQ(encode("b_a", ""), std::string(1, '\0'));
    EXPECT_EQ(ColumnValues::Encode("shop", "name", {}), std::nullopt);

    const Bytes tooMuchToPack(HuffmanCodec::MostBytes + 1);
    for (const Bytes& value : {Bytes(), Bytes(1000, 7), ToBytes("short"), tooMuchToPack}) {
        const auto sent = ColumnValues::Encode("shop", "b_a", value);
        EXPECT_EQ(sent->front(), value.size() == 1000 ? 1 : 0);
        EXPECT_EQ(ColumnValues::Decode("shop", "b_a", sent), value);
    }
    EXPECT_EQ(ColumnValues::Decode("shop", "b_a", ToBytes("\x05xy")), ToBytes("xy"));

    EXPECT_EQ(
        ColumnValues::QuoteConditions("t_a=x<=y'\x1fgrade>=3\x1fname!=b\x1f=a\x1fname=\x1fname!="),
        "t_a='x<=y'''\x1fgrade>=3\x1fname!='b'\x1f=a\x1fname=\x1fname!=''");
    EXPECT_EQ(ColumnValues::NormalizeNameList(" a\x1f\x1f"
                                              "b "),
              "a\x1f\x1f"
              "b");
    for (const char* number : {"0", "+1", "-2.50"}) {
        EXPECT_TRUE(ColumnValues::IsNumber(AsBytes(number))) << number;
    }
    for (const char* other : {"", "+", "1.", ".5", "1;", "0x1", "1 or 1", "--1"}) {
        EXPECT_FALSE(ColumnValues::IsNumber(AsBytes(other))) << other;
    }
}

TEST(AppTable, FindsItsColumnsByTheirNumbers) {
    const auto read = [](const std::string& text) {
        ByteWriter out;
        BinarySerializer::WriteInt32(out, 5);
        BinarySerializer::WriteString(out, text);
        return AppTable::Parse(out.ToArray());
    };
    const AppTable table = read("12,5,1,0\r\n-5,x, EN ,7,more\r");
    EXPECT_EQ(table.version, 5);
    ASSERT_EQ(table.rows.size(), 1u);
    const AppTableRow& row = table.rows[0];
    EXPECT_EQ(std::tuple(row.appId, row.languageTag, row.platform2Id, row.platform3Id),
              std::tuple(7, "en", 0, -1));
    const std::pair<const char*, int> devices[] = {
        {"-1", -1}, {"-2", 0}, {"4294967295", -1}, {"2147483648", INT32_MIN}};
    for (const auto& [cell, number] : devices) {
        EXPECT_EQ(read(std::string("22\n") + cell).rows.at(0).platform3Id, number) << cell;
    }
    EXPECT_TRUE(read("0").rows.empty());
    EXPECT_EQ(AppTable::Parse({}).version, AppTable::NoVersion);
    for (const char* broken : {"", "x", "50", "-1", "0\n", "0,1\n7", "0\n2147483648"}) {
        EXPECT_THROW(read(broken), std::logic_error) << broken;
    }
}

TEST(ServerRecord, KnowsWhatIsWantedAndWhatIsThere) {
    ServerRecord record(5, 1,
                        " a =1 \x1f b \x1f"
                        "c=x=y\x1f"
                        "b");
    EXPECT_EQ(record.GetKeys(), (std::vector<std::string>{"a", "b", "c"}));
    EXPECT_EQ(record.GetString("a"), "1 ");
    EXPECT_EQ(record.GetString("c"), "x=y");
    EXPECT_FALSE(record.HasValue("b"));
    EXPECT_EQ(record.GetInt("b"), INT32_MIN);
    EXPECT_EQ(record.GetLong("b", 3), 3);
    EXPECT_THROW(record.GetInt("c"), std::invalid_argument);
    EXPECT_EQ(record.GetInt("c", 4), 4);
    record.SetLong("a", -7);
    record.SetBytes("none", {});
    record.SetBytes("empty", Bytes());

    ByteWriter out;
    record.WriteLocal(out);
    const Bytes stored = out.ToArray();
    ByteReader in(stored);
    const ServerRecord copy = ServerRecord::ReadLocal(in);
    EXPECT_EQ(copy.ToString(), "row -1 of 5, slot 1: a=2 b? c=3 none= empty=0");
    EXPECT_EQ(copy.GetInt("a"), -7);
    EXPECT_EQ(copy.GetBytes("none"), std::nullopt);
    EXPECT_EQ(copy.GetBytes("empty"), Bytes());
    for (size_t size = 0; size < stored.size(); ++size) {
        ByteReader cut(ByteView(stored).first(size));
        EXPECT_THROW(ServerRecord::ReadLocal(cut), StreamException);
    }
}

}  // namespace
}  // namespace heron
