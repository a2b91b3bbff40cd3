#pragma once

#include <optional>
#include <string>
#include <vector>

namespace heron {

// What a player tells others about his shop: the game, its version, and what he is proud of.
class ShareText {
  public:
    struct Entry {
        std::string label;
        std::optional<std::string> value;  // none leaves the entry out
    };
    static std::string LabelOrEmpty(const std::string& label,
                                    const std::optional<std::string>& value);
    static std::string Compose(const std::vector<Entry>& entries);
    // Asks the player where to send it. From any thread.
    static void Post(const std::vector<Entry>& entries);
};

}  // namespace heron
