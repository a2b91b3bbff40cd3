/*
 * Keeps a map of names and their numbers for each kind of thing. Lookups go through Get, and a
 * name that Find does not know is compared with all names of its kind by Nearest, so that the
 * exception can offer the likeliest one.
 */
#include "tools/packer/stories/names.h"

#include <algorithm>
#include <numeric>
#include <stdexcept>

namespace heron {

namespace {

// How many letters have to be put in, left out or changed to make one word of the other. Small and
// capital letters are the same.
size_t Distance(std::string_view from, std::string_view to) {
    const auto lower = [](char c) { return c >= 'A' && c <= 'Z' ? c + 'a' - 'A' : c; };
    // One row of the usual table of distances is enough: row[j] is the cost of making the first j
    // letters of `to`, and `corner` keeps the value up and to the left before it is written over.
    // `cat` and `cut` end at 1.
    std::vector<size_t> row(to.size() + 1);
    std::iota(row.begin(), row.end(), size_t{0});
    for (size_t i = 1; i <= from.size(); i++) {
        size_t corner = row[0]++;
        for (size_t j = 1; j <= to.size(); j++) {
            const size_t changed = corner + (lower(from[i - 1]) != lower(to[j - 1]) ? 1 : 0);
            corner = row[j];
            row[j] = std::min({changed, row[j] + 1, row[j - 1] + 1});
        }
    }
    return row.back();
}

}  // namespace

bool Names::Add(std::string_view kind, const std::string& name, const Numbers& numbers) {
    return kinds[std::string(kind)].emplace(name, numbers).second;
}

const Names::Kind& Names::Get(std::string_view kind) const {
    // An unknown kind gives this empty map, so a search never adds a kind.
    static const Kind nobody;
    const auto found = kinds.find(kind);
    return found != kinds.end() ? found->second : nobody;
}

const Names::Numbers& Names::Find(std::string_view kind, std::string_view name) const {
    const Kind& known = Get(kind);
    const auto found = known.find(name);
    if (found != known.end()) {
        return found->second;
    }
    const std::string meant = Nearest(name, All(kind));
    throw std::invalid_argument("there is no " + std::string(kind) + " '" + std::string(name) +
                                "'" + (meant.empty() ? "" : "; is it '" + meant + "'?"));
}

bool Names::Has(std::string_view kind, std::string_view name) const {
    return Get(kind).contains(name);
}

std::vector<std::string> Names::All(std::string_view kind) const {
    std::vector<std::string> names;
    for (const auto& [name, numbers] : Get(kind)) {
        names.push_back(name);
    }
    return names;
}

std::string Names::Nearest(std::string_view word, const std::vector<std::string>& words) {
    std::string nearest;
    // A word of four letters allows a distance of 2 at most. Among equally near words the first
    // one wins.
    size_t least = word.size() / 2 + 1;  // whatever is further away was not meant
    for (const std::string& other : words) {
        const size_t distance = Distance(word, other);
        if (distance < least) {
            least = distance;
            nearest = other;
        }
    }
    return nearest;
}

}  // namespace heron
