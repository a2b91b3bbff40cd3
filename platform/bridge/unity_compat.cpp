#include "platform/bridge/unity_compat.h"

#include <algorithm>
#include <charconv>
#include <vector>

#include "platform/engine/application.h"

namespace heron {

namespace {

// The numbers between the points, as far as the version consists of them.
std::vector<int> ReadNumbers(std::string_view version) {
    std::vector<int> numbers;
    const char* next = version.data();
    const char* end = next + version.size();
    for (int number = 0;;) {
        const auto [stop, error] = std::from_chars(next, end, number);
        if (error != std::errc()) {
            return numbers;
        }
        numbers.push_back(number);
        if (stop == end || *stop != '.') {
            return numbers;
        }
        next = stop + 1;
    }
}

}  // namespace

bool UnityCompat::IsVersionAtLeast(std::string_view version) {
    const std::vector<int> running = ReadNumbers(engine::Application::version);
    const std::vector<int> wanted = ReadNumbers(version);
    const auto [ours, theirs] =
        std::mismatch(running.begin(), running.end(), wanted.begin(), wanted.end());
    return ours == running.end() || theirs == wanted.end() || *ours > *theirs;
}

}  // namespace heron
