#include "platform/engine/web_request.h"

#include <gtest/gtest.h>
#include <netdb.h>

#include <chrono>
#include <string>
#include <thread>

#include "tests/platform/engine/loopback_server.h"

// In this program the name servers keep silent, longer than any test may take.
int getaddrinfo(const char*, const char*, const addrinfo*, addrinfo**) {
    std::this_thread::sleep_for(std::chrono::seconds(20));
    return EAI_AGAIN;
}

namespace engine {

namespace {

TEST(WebRequest, GetsAndPosts) {
    const LoopbackServer server;
    WebRequest request;
    request.address = server.base + "/echo?a=1";
    WebAnswer answer = Fetch(request);
    EXPECT_EQ(answer.error, "");
    EXPECT_EQ(answer.status, 200);
    EXPECT_TRUE(answer.body.starts_with("GET /echo?a=1 "));

    request.post = true;
    request.contentType = "application/x-www-form-urlencoded";
    request.body = std::string("p1=5\0", 5) + "8";
    answer = Fetch(request);
    EXPECT_TRUE(answer.body.starts_with("POST /echo?a=1 "));
    EXPECT_NE(answer.body.find("Content-Type: application/x-www-form-urlencoded\r\n"),
              std::string::npos);
    EXPECT_TRUE(answer.body.ends_with(request.body));

    request = {};
    request.address = server.base + "/missing";
    answer = Fetch(request);
    EXPECT_EQ(answer.error, "");
    EXPECT_EQ(answer.status, 404);
}

TEST(WebRequest, FollowsOnlyAllowedRedirectsAndKeepsTheSizeLimit) {
    const LoopbackServer server;
    WebRequest request;
    request.address = server.base + "/moved";
    EXPECT_EQ(Fetch(request).status, 302);
    request.redirects = 1;
    EXPECT_EQ(Fetch(request).status, 302);
    request.redirects = 2;
    const WebAnswer answer = Fetch(request);
    EXPECT_EQ(answer.body.size(), 100000u);
    EXPECT_EQ(answer.address, server.base + "/big");
    request.sizeLimit = 99999;
    EXPECT_EQ(Fetch(request).error, "the answer is too long");

    request.address = server.base + "/away";
    EXPECT_EQ(Fetch(request).error, "this address may not be fetched");
}

TEST(WebRequest, EndsWhenStoppedOrLate) {
    const LoopbackServer server;
    const auto start = std::chrono::steady_clock::now();
    for (const std::string& address : {server.base + "/hang", std::string("https://a.invalid/")}) {
        WebRequest request;
        request.address = address;
        request.timeLimit = 50;
        EXPECT_NE(Fetch(request).error, "");

        std::atomic<bool> stopped = false;
        request.timeLimit = 60000;
        request.isStopped = [&] { return stopped.load(); };
        std::thread stopper([&] {
            std::this_thread::sleep_for(std::chrono::milliseconds(30));
            stopped = true;
        });
        EXPECT_EQ(Fetch(request).error, "stopped");
        stopper.join();
    }
    WebRequest request;
    request.address = server.base + "/hang";
    request.silenceLimit = 1;
    EXPECT_NE(Fetch(request).error, "");
    EXPECT_LT(std::chrono::steady_clock::now() - start, std::chrono::seconds(10));
}

TEST(WebRequest, OpenAddressesStayOnThisMachine) {
    const struct {
        const char* address;
        bool usual, plainHttp;
    } cases[] = {
        {"https://example.org/a?b=c", true, true},
        {"http://localhost:8080/", true, true},
        {"http://127.8.0.1/", true, true},
        {"http://[::1]:80/", true, true},
        {"http://example.org/", false, true},
        {"http://127.0.0.1.example.org/", false, true},
        {"http://localhost@example.org/", false, false},
        {"https://me:secret@example.org/", false, false},
        {"https://example.org/a b", false, false},
        {"https://example.org/\n", false, false},
        {"ftp://localhost/", false, false},
        {"file:///etc/passwd", false, false},
        {"example.org", false, false},
        {"", false, false},
    };
    for (const auto& known : cases) {
        EXPECT_EQ(MayFetch(known.address, false), known.usual) << known.address;
        EXPECT_EQ(MayFetch(known.address, true), known.plainHttp) << known.address;
    }
}

}  // namespace

}  // namespace engine
