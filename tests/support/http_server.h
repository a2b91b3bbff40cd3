#pragma once

#include <arpa/inet.h>
#include <sys/socket.h>
#include <unistd.h>

#include <atomic>
#include <functional>
#include <stdexcept>
#include <string>
#include <thread>
#include <utility>
#include <vector>

// Answers requests on a loopback port that the system chooses, one connection after the other, on a
// thread of its own. It ends with this object.
class HttpServer {
  public:
    struct Request {
        std::string line;  // GET /page?a=b
        std::string text;  // all of it
        std::string body;
    };
    struct Answer {
        std::string body;
        std::string status = "200 OK";
        std::string headers{};           // lines with their ends
        bool isMissing = false;          // the connection stays open, and nothing comes
        size_t cut = std::string::npos;  // bytes of the body after which the connection closes
    };
    using Handler = std::function<Answer(const Request&)>;

    explicit HttpServer(Handler itsHandler) : handler(std::move(itsHandler)) {
        sockaddr_in address{};
        address.sin_family = AF_INET;
        address.sin_addr.s_addr = htonl(INADDR_LOOPBACK);
        socklen_t size = sizeof address;
        listener = socket(AF_INET, SOCK_STREAM, 0);
        if (listener < 0 || bind(listener, reinterpret_cast<sockaddr*>(&address), size) != 0 ||
            listen(listener, 16) != 0) {
            throw std::runtime_error("no port for the test");
        }
        getsockname(listener, reinterpret_cast<sockaddr*>(&address), &size);
        base = "http://127.0.0.1:" + std::to_string(ntohs(address.sin_port));
        thread = std::thread([this] {
            for (int peer; (peer = accept(listener, nullptr, nullptr)) >= 0;) {
                Serve(peer);
            }
        });
    }
    ~HttpServer() {
        shutdown(listener, SHUT_RDWR);
        thread.join();
        close(listener);
        for (const int peer : waiting) {
            close(peer);
        }
    }
    HttpServer(const HttpServer&) = delete;
    HttpServer& operator=(const HttpServer&) = delete;

    std::string base;  // http://127.0.0.1:port

  private:
    void Serve(int peer) {
        const timeval patience{5, 0};
        setsockopt(peer, SOL_SOCKET, SO_RCVTIMEO, &patience, sizeof patience);
        Request request;
        char bytes[65536];
        for (ssize_t got; !IsWhole(request) && (got = read(peer, bytes, sizeof bytes)) > 0;) {
            request.text.append(bytes, static_cast<size_t>(got));
        }
        request.line = request.text.substr(0, request.text.find(" HTTP"));
        const Answer answer = handler(request);
        if (answer.isMissing) {
            waiting.push_back(peer);
            return;
        }
        const std::string text = "HTTP/1.1 " + answer.status + "\r\nConnection: close\r\n" +
                                 answer.headers +
                                 "Content-Length: " + std::to_string(answer.body.size()) +
                                 "\r\n\r\n" + answer.body.substr(0, answer.cut);
        for (size_t sent = 0; sent < text.size();) {
            const ssize_t more = send(peer, text.data() + sent, text.size() - sent, MSG_NOSIGNAL);
            if (more <= 0) {
                break;
            }
            sent += static_cast<size_t>(more);
        }
        close(peer);
    }

    static bool IsWhole(Request& request) {
        const std::string& text = request.text;
        const size_t head = text.find("\r\n\r\n");
        if (head == text.npos) {
            return false;
        }
        const size_t length = text.substr(0, head).find("Content-Length: ");
        const size_t size = length == text.npos ? 0 : std::stoul(text.substr(length + 16, 12));
        if (text.size() < head + 4 + size) {
            return false;
        }
        request.body = text.substr(head + 4);
        return true;
    }

    Handler handler;
    int listener = -1;
    std::vector<int> waiting;  // connections without an answer
    std::thread thread;
};
