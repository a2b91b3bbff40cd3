#pragma once

#include <atomic>
#include <cstdint>
#include <functional>
#include <map>
#include <mutex>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "framework/core/bytes/bytes.h"
#include "framework/core/maths/random_source.h"
#include "tests/online/stand_in_friends.h"
#include "tests/online/stand_in_tables.h"
#include "tests/support/http_server.h"

namespace heron {

// The game's server as the tests need it: the same wire, and all that it knows in memory. It can
// also fail in every way in which servers and networks do.
class StandInServer {
  public:
    StandInServer();

    // A call as it was asked, with everything decoded.
    struct Request {
        std::string command;  // records, form/token, files/banners/index-en
        std::map<std::string, std::string> parameters;
        Bytes body;

        std::string Get(const std::string& name) const;
    };
    std::vector<Request> TakeRequests();
    int CountOf(std::string_view command) const;  // since the last Take

    enum class Fault {
        Refusal,       // with `number` and `text`
        HttpError,     // 500
        Redirect,      // to `text`
        Silence,       // no answer
        Delay,         // `number` ms
        CutBody,       // the connection closes in the middle
        EmptyBody,     //
        Page,          // of somebody else, as hotels show them
        BareOk,        // nothing behind OK
        LongPart,      // a length beyond the end
        NegativePart,  //
        CutPart,       //
        LeafAsRoot,    // compressed data that unpack to nothing
        ManyLines,     // 1000
        HugeNumber,    // 2147483647
        Answer,        // `text` behind OK
    };
    struct FaultCase {
        Fault fault;
        int number = 0;
        std::string text{};
    };
    // The next `times` requests for that command, or for any when it is empty, fail so.
    void Fail(std::string_view command, FaultCase how, int times = 1);
    void Heal();

    // What it tells. Set these before anybody asks.
    std::string required = "0";            // version of the game
    int64_t time = 1738314605000;          // ms since 1970 UTC
    std::map<std::string, Bytes> files;    // by the place below the address
    std::map<std::string, Bytes> answers;  // to calls that have no meaning here
    std::string titles =                   // version 2 of the list of titles
        "0,1,2,10,20,22\n101,,Tower,a1,s101,1\n102,ja,Ship,a2,s102,1";
    std::map<std::string, std::string> accounts;  // account key by device id
    StandInFriends friends;
    StandInTables tables;

  private:
    using Parameters = std::map<std::string, std::string>;
    struct User {
        std::string code;
        int32_t number = 0;
    };

    HttpServer::Answer Serve(const HttpServer::Request& http);
    HttpServer::Answer Fake(const FaultCase& how) const;
    std::optional<FaultCase> TakeFault(const std::string& command);
    std::string Answer(const Request& request, bool isSound);
    std::string AnswerLogin(const Request& request);
    std::string AnswerForm(const Request& request);
    const User* FindUser(const std::string& code) const;
    std::string RandomText(size_t length);

    mutable std::mutex mutex;
    std::vector<Request> requests;
    std::vector<std::pair<std::string, FaultCase>> faults;  // one for each request to fail
    std::vector<User> users;
    RandomSource chance{1};
    int served = 0;
    std::map<std::string, std::string> tokens;  // unused ones, with what they stand for

    HttpServer server;

  public:
    const std::string base = server.base + "/";
};

}  // namespace heron
