#pragma once

#include <atomic>
#include <functional>
#include <mutex>
#include <optional>
#include <string>
#include <vector>

#include "framework/core/bytes/bytes.h"

namespace heron {

class FieldStream;

// For developers: answers the calls of a run from a list that the server has worked off in one go,
// and notes the calls for the next run. Switched off it does nothing.
class AnswerReplay {
  public:
    // Takes the calls that the last run has noted to the server: `ask` gets all of them as one body
    // and gives an answer for each. A pattern tells which calls are worth noting: a regular
    // expression, maybe behind `1` or `0` (do not) and a tab. Throws what `ask` throws.
    using Ask = std::function<std::vector<Bytes>(const Bytes& calls)>;
    void Start(const std::vector<std::string>& extraPatterns, const Ask& ask);

    // Keeps the calls that were noted in this run, and old ones of kinds that did not come up.
    void Finish();

    // The answer to a call, each once. None: ask the server.
    std::optional<std::vector<Bytes>> Answer(const std::string& address,
                                             const std::optional<Bytes>& body, bool multipart);

    // An address with its query in the open, without what changes from call to call.
    static std::string NormalizeAddress(const std::string& address);

  private:
    struct Entry {
        std::string address;
        std::string normalized;
        std::optional<Bytes> body;
        std::optional<Bytes> answer;  // not stored

        bool IsFor(const std::string& asked, const std::optional<Bytes>& with) const {
            return address == asked && body == with;
        }
    };
    struct Pattern {
        bool isOn;
        std::string text;
    };
    static void Fields(FieldStream& fields, std::vector<Entry>& entries);
    static std::vector<Entry> Load();
    static Pattern ParsePattern(const std::string& line);

    std::atomic<bool> isOn = false;
    std::mutex mutex;
    std::vector<Pattern> patterns;
    std::vector<Entry> saved;     // with answers
    std::vector<Entry> outgoing;  // for the next run
};

}  // namespace heron
