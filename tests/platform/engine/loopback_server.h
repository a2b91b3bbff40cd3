#pragma once

#include <arpa/inet.h>
#include <sys/socket.h>
#include <unistd.h>

#include <atomic>
#include <chrono>
#include <string>
#include <thread>

namespace engine {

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
    std::string page = "<p>A page";  // at /page; set it before anybody asks

  private:
    void Serve(int peer) const {
        std::string request;
        char bytes[4096];
        for (ssize_t got; !IsWhole(request) && (got = read(peer, bytes, sizeof bytes)) > 0;) {
            request.append(bytes, static_cast<size_t>(got));
        }
        const std::string path = request.substr(0, request.find(" HTTP"));
        if (path.starts_with("GET /hang")) {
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
        } else if (path == "GET /secure") {
            Answer(peer, "302 Found", "Location: https://a.invalid/shop\r\n", "");
        } else if (path == "GET /page") {
            Answer(peer, "200 OK", "", page);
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

}  // namespace engine
