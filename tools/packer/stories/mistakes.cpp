#include "tools/packer/stories/mistakes.h"

#include <algorithm>
#include <stdexcept>
#include <tuple>

#include "framework/core/text/text_util.h"

namespace heron {

void Mistakes::Add(const std::filesystem::path& file, int line, const std::string& reason) {
    found.push_back({file.filename().string(), line, reason});
}

void Mistakes::Throw() const {
    if (found.empty()) {
        return;
    }
    std::vector<Mistake> sorted = found;
    std::ranges::stable_sort(sorted, {}, [](const Mistake& m) { return std::tie(m.file, m.line); });
    std::vector<std::string> lines;
    for (const Mistake& mistake : sorted) {
        lines.push_back(mistake.file + ":" + std::to_string(mistake.line) + ": " + mistake.reason);
    }
    throw std::invalid_argument(TextUtil::Join(lines, "\n"));
}

}  // namespace heron
