#pragma once

#include <cstdint>
#include <functional>
#include <map>
#include <string>
#include <string_view>
#include <vector>

namespace heron {

// What writers name: people, things, marks and scenes, each with the numbers that the game knows it
// by. Mostly it is one.
class Names {
  public:
    using Numbers = std::vector<int32_t>;

    // `kind` is what a writer would call it: "person", "mark". False when it has that name already.
    bool Add(std::string_view kind, const std::string& name, const Numbers& numbers);

    // std::invalid_argument when there is none; it tells which was probably meant.
    const Numbers& Find(std::string_view kind, std::string_view name) const;

    bool Has(std::string_view kind, std::string_view name) const;
    std::vector<std::string> All(std::string_view kind) const;

    // The word that looks most like the given one; empty when none does.
    static std::string Nearest(std::string_view word, const std::vector<std::string>& words);

  private:
    using Kind = std::map<std::string, Numbers, std::less<>>;
    const Kind& Get(std::string_view kind) const;

    std::map<std::string, Kind, std::less<>> kinds;
};

}  // namespace heron
