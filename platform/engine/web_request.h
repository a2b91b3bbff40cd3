#pragma once

#include <cstdint>
#include <functional>
#include <string>

namespace engine {

// What is asked of a web server, and by which rules.
struct WebRequest {
    std::string address;
    bool post = false;
    std::string body;  // of a post
    std::string contentType = "application/octet-stream";

    int redirects = 0;          // followed at most, each under the same rules; a post follows none
    int64_t timeLimit = 60000;  // ms from the start to the last byte
    int silenceLimit = 0;       // seconds without any byte after which it is given up; 0: no limit
    size_t sizeLimit = 16 << 20;
    bool allowPlainHttp = false;
    std::function<bool()> isStopped;  // asked several times a second; true gives the transfer up
};

struct WebAnswer {
    std::string error;  // why no whole answer came; empty when one did
    int status = 0;     // HTTP's; 200 when all went well
    std::string body;
    std::string address;  // of the answer, after redirects
    std::string next;     // where a redirect leads that was not followed
};

// Runs one transfer on the calling thread, which should not be the main one. Certificates and host
// names are always checked. It never throws for what the network or the server does.
WebAnswer Fetch(const WebRequest& request);

// True for https, and for http to this machine or with `allowPlainHttp`. An address with a user
// name, spaces or control characters is never allowed. Fetch holds every address to it.
bool MayFetch(const std::string& address, bool allowPlainHttp);

}  // namespace engine
