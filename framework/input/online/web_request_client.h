#pragma once

#include <optional>
#include <stdexcept>
#include <string>
#include <utility>
#include <vector>

#include "framework/core/bytes/bytes.h"
#include "framework/core/program/framework_config.h"

namespace heron {

// A request that brought no usable answer. Its what() is for the log and holds no secrets.
class RequestFailed : public std::runtime_error {
  public:
    static constexpr int NoAnswer = -98;  // no network, no time left, or nothing that one can read

    explicit RequestFailed(const std::string& reason) : std::runtime_error(reason) {}
    RequestFailed(int refusal, std::string itsMessage);

    const int status = NoAnswer;  // the server's own number when it refused
    const std::string message;    // its words for the player; empty when there are none
};

// The one way from the program to web servers. Every call blocks until it is through, so it belongs
// into a Job: on the main thread it is std::logic_error. It ends with Interrupted when the job is
// stopped, and fails while FrameworkConfig::networkEnabled is off.
//
// Secure addresses only, or this machine's own; see engine::MayFetch.
class WebRequestClient {
  public:
    // Asks for an address, or posts the body to it. `expectHeader`: the server says first whether
    // it agrees (see ReadAnswer). Without it any file will do, also one that has moved. `limit`: ms
    // until the answer must be there.
    static std::vector<Bytes> FetchParts(const std::string& address,
                                         const std::optional<Bytes>& body, bool expectHeader,
                                         bool lengthPrefixed,
                                         int limit = FrameworkConfig::requestLimit);
    static Bytes Fetch(const std::string& address, const std::optional<Bytes>& body,
                       bool expectHeader, int limit = FrameworkConfig::requestLimit);

    // Sends a form and gives the answer's text, which is empty when anything went wrong.
    using Fields = std::vector<std::pair<std::string, std::string>>;
    static std::string PostForm(const std::string& address, const Fields& fields);

    // What an answer holds. With a header it begins with `OK` and one more byte, or with `NG`, a
    // status and a message on lines of their own, which throws RequestFailed, as does everything
    // else. The rest is one part, or parts that each follow their int32 length.
    static std::vector<Bytes> ReadAnswer(ByteView answer, bool expectHeader, bool lengthPrefixed);
};

}  // namespace heron
