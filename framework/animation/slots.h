#pragma once

#include <utility>
#include <vector>

namespace heron {

// Things that are known by number. Pointer is a smart pointer; it is null where there is nothing.
template <class Pointer>
class Slots {
  public:
    int GetCount() const { return static_cast<int>(things.size()); }  // empty slots too

    const Pointer& operator[](int number) const {
        static const Pointer Nothing;
        return number >= 0 && number < GetCount() ? things[static_cast<size_t>(number)] : Nothing;
    }

    void Set(int number, Pointer thing) {
        const auto index = static_cast<size_t>(number);
        if (index >= things.size()) {
            things.resize(index + 1);
        }
        things[index] = std::move(thing);
    }

    // Whatever the others are; the rest stays.
    void TakeOver(Slots others) {
        for (int number = 0; number < others.GetCount(); ++number) {
            if (others[number]) {
                Set(number, std::move(others.things[static_cast<size_t>(number)]));
            }
        }
    }

  private:
    std::vector<Pointer> things;
};

}  // namespace heron
