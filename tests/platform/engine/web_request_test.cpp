#include "platform/engine/web_request.h"

#include <arpa/inet.h>
#include <gtest/gtest.h>
#include <sys/socket.h>
#include <unistd.h>

#include <atomic>
#include <chrono>
#include <string>
#include <thread>

namespace engine {

namespace {

// Answers on a loopback port what the path asks for, one connection after the other.
class LoopbackServer {
  public:
    LoopbackServer() {
        sockaddr_in address{};
        address.sin_family = AF_INET;
        address.sin_addr.s_addr = htonl(INADDR_LOOPBACK);
        socklen_t size = sizeof address;
        listener = socket(AF_INET, SOCK_STREAM, 0);
        bind(listener, reinterpret_cast<sockaddr*>(&address), size);
        listen(listener, 4);
        getsockname(listener, reinterpret_cast<sockaddr*>(&address), &size);
        base = "http://127.0.0.1:" + std::to_string(ntohs(address.sin_port));
        thread = std::thread([this] {
            for (int peer; (peer = accept(listener, nullptr, nullptr)) >= 0;) {
                Serve(peer);
                close(peer);
            }
        });
    }
    ~LoopbackServer() {
        ending = true;
        shutdown(listener, SHUT_RDWR);
        thread.join();
        close(listener);
    }

    std::string base;

  private:
    void Serve(int peer) const {
        std::string request;
        char bytes[4096];
        for (ssize_t got; !IsWhole(request) && (got = read(peer, bytes, sizeof bytes)) > 0;) {
            request.append(bytes, static_cast<size_t>(got));
        }
        const std::string path = request.substr(0, request.find(" HTTP"));
        if (path == "GET /hang") {
            while (!ending) {
                std::this_thread::sleep_for(std::chrono::milliseconds(5));
            }
        } else if (path == "GET /missing") {
            Answer(peer, "404 Not Found", "", "gone");
        } else if (path == "GET /moved") {
            Answer(peer, "302 Found", "Location: /moved-again\r\n", "");
        } else if (path == "GET /moved-again") {
            Answer(peer, "302 Found", "Location: /big\r\n", "");
        } else if (path == "GET /away") {
            Answer(peer, "302 Found", "Location: http://192.0.2.1/\r\n", "");
        } else if (path == "GET /big") {
            Answer(peer, "200 OK", "", std::string(100000, 'x'));
        } else {
            Answer(peer, "200 OK", "", request);
        }
    }

    static bool IsWhole(const std::string& request) {
        const size_t head = request.find("\r\n\r\n");
        const size_t length = request.find("Content-Length: ");
        return head != std::string::npos &&
               (length == std::string::npos ||
                request.size() >= head + 4 + std::stoul(request.substr(length + 16)));
    }

    static void Answer(int peer, const std::string& status, const std::string& headers,
                       const std::string& body) {
        const std::string text = "HTTP/1.1 " + status + "\r\nConnection: close\r\n" + headers +
                                 "Content-Length: " + std::to_string(body.size()) + "\r\n\r\n" +
                                 body;
        for (size_t sent = 0; sent < text.size();) {
            const ssize_t more = send(peer, text.data() + sent, text.size() - sent, MSG_NOSIGNAL);
            if (more <= 0) {
                return;
            }
            sent += static_cast<size_t>(more);
        }
    }

    int listener;
    std::atomic<bool> ending = false;
    std::thread thread;
};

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
    WebRequest request;
    request.address = server.base + "/hang";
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
    EXPECT_LT(std::chrono::steady_clock::now() - start, std::chrono::seconds(5));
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
