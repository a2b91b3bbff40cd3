#include "framework/input/online/server_tables.h"

#include "framework/core/bytes/hex.h"
#include "framework/input/online/column_values.h"
#include "framework/input/online/online_texts.h"
#include "tests/framework/input/online/online_fixture.h"

namespace heron {
namespace {

using Fault = StandInServer::Fault;

class ServerTablesTest : public OnlineTest {
  protected:
    ServerTablesTest() { LogInAs("c0de", 1001); }

    void LogInAs(const std::string& code, int number) {
        server.Fail("login", {Fault::Answer, 0,
                              "0\n" + std::to_string(server.time) + "\n" + code + "\n" +
                                  std::to_string(number) + "\n0"});
        InJob([this] { service->Login(); });
    }
    ServerTables Tables() { return ServerTables(*service); }
};

TEST_F(ServerTablesTest, RowsTravelAsEver) {
    server.Fail("records", {Fault::BareOk});
    const ServerRecord sent(1002, 0, "grade=12\x1ft_shop=Ann's");
    InJob([&] { return Tables().SyncRecord(sent); });
    const StandInServer::Request request = server.TakeRequests().back();
    EXPECT_EQ(Hex::Encode(request.body),
              "00000001ffffffff000003ea000000000000000200000005677261646500000002313200000006745f73"
              "686f700000000827416e6e27277327");
    EXPECT_EQ(service->ComposeAddress("records&m=w1", request.body),
              server.base +
                  "mb/g25/records?qz=NxwbawcNKlFRaBRKOU9RaBNZfFQPZ0JcPkRKOEVRNVMLdEQUO0wcNkRCKUkDKg"
                  "%3D%3D&qd=ab89a37384859e24754fa5d0ac639714&bm=399b8ee96c90b42de80889e6c4747e19"
                  "&lj=0&cc=222&bd=org.example.shop");

    const Bytes answer =
        Hex::Decode("0000001e00000007000003ea0000000000000001000000056c696b65730000000133");
    server.Fail("records", {Fault::Answer, 0, std::string(AsText(answer))});
    const ServerRecord likes = InJob([&] { return Tables().SyncRecord({1002, 0, "likes"}); });
    EXPECT_EQ(likes.GetInt("likes"), 3);
    EXPECT_TRUE(likes.Received());
}

class SharedTablesTest : public OnlineTest {
  protected:
    // Each player puts his shop into the table.
    void Publish(const std::string& name, int grade) {
        EndRun();
        store.reset();
        Begin();
        InJob([this] { service->Login(); });
        const ServerTables tables(*service);
        ServerRecord row = tables.OwnRecord(0,
                                            "visible=1\x1f"
                                            "b_picture=" +
                                                std::string(99, 'x'));
        row.SetString("t_shop", name);
        row.SetLong("grade", grade);
        const ServerRecord answer = InJob([&] { return ServerTables(*service).SyncRecord(row); });
        EXPECT_TRUE(answer.Received());
    }
    ServerTables Tables() { return ServerTables(*service); }
    std::string Like(int owner) {
        try {
            InJob([&] { return Tables().SyncRecord({owner, 0, "likes=+1"}); });
            return "liked";
        } catch (const RequestFailed& error) {
            return std::to_string(error.status);
        }
    }
    static std::string NamesOf(const std::vector<ServerRecord>& rows) {
        std::string names;
        for (const ServerRecord& row : rows) {
            names += row.GetString("t_shop") + " ";
        }
        return names;
    }
};

TEST_F(SharedTablesTest, PlayersFindAndRankEachOther) {
    Publish("Ann's", 3);
    Publish("Bo; drop", 8);
    Publish("Cy", 5);
    EXPECT_EQ(Like(1001), "liked");
    EXPECT_EQ(Like(1001), "3");
    EXPECT_EQ(Like(1002), "liked");

    const std::vector<ServerRecord> read = InJob([&] {
        return Tables().SyncRecords({{1002, 0,
                                      "t_shop\x1f"
                                      "b_picture\x1fgrade"},
                                     {7, 0, "grade"},
                                     {1001, 0, "likes\x1fnone"}});
    });
    EXPECT_EQ(read[0].GetString("t_shop"), "Bo; drop");
    EXPECT_EQ(read[0].GetString("b_picture"), std::string(99, 'x'));
    EXPECT_FALSE(read[1].Received());
    EXPECT_FALSE(read[1].HasValue("grade"));
    EXPECT_EQ(read[2].GetInt("likes"), 1);
    EXPECT_EQ(read[2].GetBytes("none"), std::nullopt);

    ServerTables::Search search;
    search.rangeColumn = "grade";
    search.rangeLeast = 0;
    search.rangeMost = 10;
    search.mode = 2;  // nearest to 5 first
    EXPECT_EQ(NamesOf(InJob([&] { return Tables().SearchRecords(search); })), "Cy Ann's Bo; drop ");
    search.conditions = "t_shop=Ann's";
    EXPECT_EQ(NamesOf(InJob([&] { return Tables().SearchRecords(search); })), "Ann's ");

    ServerTables::Ranking ranking;
    ranking.pivotUser = service->GetUserNumber();
    ranking.orderColumn = "grade";
    ranking.rows = "2";
    const ServerTables::Ranked ranked = InJob([&] { return Tables().RankRecords(ranking); });
    EXPECT_EQ(NamesOf(ranked.top), "Bo; drop Cy ");
    EXPECT_EQ(ranked.around[0].GetInt(online_texts::RankColumn), 1);
    EXPECT_EQ(InJob([&] { return Tables().FetchIntList(""); }), (std::vector<int32_t>{1, 2, 3}));
}

TEST_F(SharedTablesTest, WhatMakesNoSenseIsNeitherSentNorRead) {
    EXPECT_THROW(Tables().OwnRecord(0), RequestFailed);  // nobody's
    InJob([this] { service->Login(); });
    server.TakeRequests();
    EXPECT_THROW(InJob([&] {
                     return Tables().SyncRecord({1, 0, "grade=1;2"});
                 }),
                 std::invalid_argument);
    const ServerRecord empty(1, 0, "a.b=1");
    EXPECT_EQ(InJob([&] { return Tables().SyncRecord(empty); }).GetString("a.b"), "1");
    EXPECT_TRUE(server.TakeRequests().empty());
    server.Fail("records", {Fault::Answer, 0,
                            "1\x1f\x1f"
                            "3"});
    EXPECT_THROW(InJob([&] { return Tables().FetchIntList(""); }), RequestFailed);

    for (const Fault fault :
         {Fault::HttpError, Fault::CutBody, Fault::EmptyBody, Fault::Page, Fault::LongPart,
          Fault::NegativePart, Fault::CutPart, Fault::ManyLines, Fault::HugeNumber}) {
        server.Fail("records", {fault}, 3);
        EXPECT_THROW(InJob([&] { return Tables().SyncRecord({1, 0, "grade"}); }), RequestFailed);
        EXPECT_THROW(InJob([&] { return Tables().SearchRecords({}); }), RequestFailed);
        EXPECT_THROW(InJob([&] { return Tables().RankRecords({}); }), RequestFailed);
    }
}

}  // namespace
}  // namespace heron
