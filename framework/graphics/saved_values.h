#pragma once

#include <cstddef>
#include <optional>
#include <vector>

namespace heron {

// Earlier values of a setting, the last on top. It keeps its memory, so that a steady frame
// allocates nothing.
template <class T>
class SavedValues {
  public:
    void Push(const T& value) { values.push_back(value); }

    // Nothing when there is none: a pop without a push is harmless.
    std::optional<T> Pop() {
        if (values.empty()) {
            return std::nullopt;
        }
        std::optional<T> last(values.back());
        values.pop_back();
        return last;
    }

    size_t Depth() const { return values.size(); }
    void Clear() { values.clear(); }

  private:
    std::vector<T> values;
};

}  // namespace heron
