#include "platform/engine/web_request.h"

#include <arpa/inet.h>
#include <curl/curl.h>

#include <algorithm>
#include <chrono>
#include <memory>

namespace engine {

namespace {

constexpr long ConnectLimit = 10000;  // ms
constexpr int LookMs = 50;            // between two looks at isStopped

struct Address {
    std::string scheme;
    std::string host;
    bool isSound = false;

    bool IsLoopback() const {
        in_addr v4{};
        if (inet_pton(AF_INET, host.c_str(), &v4) == 1) {
            return ntohl(v4.s_addr) >> 24 == 127;
        }
        return host == "localhost" || host == "[::1]";
    }
};

std::string Piece(CURLU* url, CURLUPart part) {
    char* text = nullptr;
    if (curl_url_get(url, part, &text, 0) != CURLUE_OK) {
        return "";
    }
    const std::string copy = text;
    curl_free(text);
    return copy;
}

Address ParseAddress(const std::string& text) {
    Address address;
    const bool plain =
        std::all_of(text.begin(), text.end(), [](char c) { return c > 0x20 && c < 0x7f; });
    const std::unique_ptr<CURLU, decltype(&curl_url_cleanup)> url(curl_url(), &curl_url_cleanup);
    if (!plain || curl_url_set(url.get(), CURLUPART_URL, text.c_str(), 0) != CURLUE_OK) {
        return address;
    }
    address.scheme = Piece(url.get(), CURLUPART_SCHEME);
    address.host = Piece(url.get(), CURLUPART_HOST);
    address.isSound =
        Piece(url.get(), CURLUPART_USER).empty() && Piece(url.get(), CURLUPART_PASSWORD).empty();
    return address;
}

bool IsAllowed(const Address& address, bool allowPlainHttp) {
    return address.isSound &&
           (address.scheme == "https" ||
            (address.scheme == "http" && (allowPlainHttp || address.IsLoopback())));
}

// One exchange with a server, without redirects.
class Transfer {
  public:
    Transfer(const WebRequest& asked, const std::string& from, int64_t limit)
        : request(asked), easy(curl_easy_init()), multi(curl_multi_init()) {
        Set(CURLOPT_URL, from.c_str());
        Set(CURLOPT_PROTOCOLS_STR, "http,https");
        Set(CURLOPT_NOSIGNAL, 1L);
        Set(CURLOPT_QUICK_EXIT, 1L);  // waits for no name server that keeps silent
        Set(CURLOPT_CONNECTTIMEOUT_MS, ConnectLimit);
        Set(CURLOPT_TIMEOUT_MS, static_cast<long>(limit));
        Set(CURLOPT_LOW_SPEED_TIME, static_cast<long>(request.silenceLimit));
        Set(CURLOPT_LOW_SPEED_LIMIT, 1L);  // bytes a second
        Set(CURLOPT_WRITEDATA, this);
        Set(CURLOPT_WRITEFUNCTION, &Transfer::Take);
        if (ParseAddress(from).IsLoopback()) {
            Set(CURLOPT_NOPROXY, "*");
        }
        if (request.post) {
            headers = curl_slist_append(headers, ("Content-Type: " + request.contentType).c_str());
            headers = curl_slist_append(headers, "Expect:");  // small bodies need no leave
            Set(CURLOPT_HTTPHEADER, headers);
            Set(CURLOPT_POSTFIELDSIZE_LARGE, static_cast<curl_off_t>(request.body.size()));
            Set(CURLOPT_POSTFIELDS, request.body.data());
        }
        curl_multi_add_handle(multi, easy);
    }

    ~Transfer() {
        curl_multi_remove_handle(multi, easy);
        curl_multi_cleanup(multi);
        curl_easy_cleanup(easy);
        curl_slist_free_all(headers);
    }
    Transfer(const Transfer&) = delete;
    Transfer& operator=(const Transfer&) = delete;

    WebAnswer Run() {
        for (int running = 1; running > 0;) {
            if (request.isStopped && request.isStopped()) {
                answer.error = "stopped";
                return answer;
            }
            if (curl_multi_perform(multi, &running) != CURLM_OK) {
                answer.error = "the transfer could not go on";
                return answer;
            }
            if (running > 0) {
                curl_multi_poll(multi, nullptr, 0, LookMs, nullptr);
            }
        }
        int left = 0;
        const CURLMsg* message = curl_multi_info_read(multi, &left);
        if (isTooLong) {
            answer.error = "the answer is too long";
        } else if (!message || message->data.result != CURLE_OK) {
            answer.error = message ? curl_easy_strerror(message->data.result) : "no answer";
        }
        long status = 0;
        curl_easy_getinfo(easy, CURLINFO_RESPONSE_CODE, &status);
        answer.status = static_cast<int>(status);
        return answer;
    }

    std::string RedirectAddress() const {
        const char* address = nullptr;
        curl_easy_getinfo(easy, CURLINFO_REDIRECT_URL, &address);
        return address ? address : "";
    }

  private:
    template <typename Value>
    void Set(CURLoption option, Value value) {
        curl_easy_setopt(easy, option, value);
    }

    static size_t Take(char* bytes, size_t, size_t count, void* self) {
        Transfer& transfer = *static_cast<Transfer*>(self);
        if (count > transfer.request.sizeLimit - transfer.answer.body.size()) {
            transfer.isTooLong = true;
            return 0;
        }
        transfer.answer.body.append(bytes, count);
        return count;
    }

    const WebRequest& request;
    CURL* easy;
    CURLM* multi;
    curl_slist* headers = nullptr;
    WebAnswer answer;
    bool isTooLong = false;
};

}  // namespace

bool MayFetch(const std::string& address, bool allowPlainHttp) {
    return IsAllowed(ParseAddress(address), allowPlainHttp);
}

WebAnswer Fetch(const WebRequest& request) {
    static const CURLcode ready =
        curl_global_init(CURL_GLOBAL_DEFAULT);  // once, by the first thread
    using Time = std::chrono::steady_clock;
    const Time::time_point end = Time::now() + std::chrono::milliseconds(request.timeLimit);

    std::string address = request.address;
    WebAnswer answer;
    for (int redirects = 0;; ++redirects) {
        const int64_t left =
            std::chrono::duration_cast<std::chrono::milliseconds>(end - Time::now()).count();
        if (ready != CURLE_OK || !MayFetch(address, request.allowPlainHttp) || left <= 0) {
            answer = {};
            answer.error = left <= 0 ? "the time is over" : "this address may not be fetched";
            return answer;
        }
        Transfer transfer(request, address, left);
        answer = transfer.Run();
        answer.address = address;
        const std::string next = transfer.RedirectAddress();
        if (!answer.error.empty() || next.empty() || request.post ||
            redirects == request.redirects) {
            answer.next = next;
            return answer;
        }
        if (ParseAddress(address).scheme == "https" && ParseAddress(next).scheme != "https") {
            answer.error = "redirected from a secure address to an open one";
            return answer;
        }
        address = next;
    }
}

}  // namespace engine
