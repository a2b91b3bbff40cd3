#pragma once

#include <string>

#include "tests/support/http_server.h"

namespace engine {

// Answers on a loopback port what the path asks for.
class LoopbackServer {
  public:
    std::string page = "<p>A page";  // at /page; set it before anybody asks

  private:
    HttpServer server{[this](const HttpServer::Request& request) { return Serve(request); }};

    HttpServer::Answer Serve(const HttpServer::Request& request) const {
        const std::string& path = request.line;
        if (path.starts_with("GET /hang")) {
            return {.body = "", .isMissing = true};
        }
        if (path == "GET /missing") {
            return {"gone", "404 Not Found"};
        }
        if (path == "GET /moved") {
            return {"", "302 Found", "Location: /moved-again\r\n"};
        }
        if (path == "GET /moved-again") {
            return {"", "302 Found", "Location: /big\r\n"};
        }
        if (path == "GET /away") {
            return {"", "302 Found", "Location: http://192.0.2.1/\r\n"};
        }
        if (path == "GET /secure") {
            return {"", "302 Found", "Location: https://a.invalid/shop\r\n"};
        }
        if (path == "GET /big") {
            return {std::string(100000, 'x')};
        }
        return {path == "GET /page" ? page : request.text};
    }

  public:
    const std::string base = server.base;
};

}  // namespace engine
