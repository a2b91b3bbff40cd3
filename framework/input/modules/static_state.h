#pragma once

#include <any>
#include <functional>
#include <map>
#include <memory>
#include <string>
#include <type_traits>
#include <utility>
#include <vector>

#include "framework/animation/animation_set.h"

namespace heron {

// Static values that begin anew with their module, though the program goes on. A type that keeps
// such values lists them; constants need no place here.
class StaticState {
  public:
    // `value` must live as long as the program. Its copy is what is kept: arrays are copied with
    // all that is in them, what a pointer shares stays shared.
    template <class T>
    void Add(std::string type, std::string field, T& value) {
        constexpr bool isArt = std::is_same_v<T, std::shared_ptr<Image>> ||
                               std::is_same_v<T, std::shared_ptr<AnimationSet>>;
        fields.push_back({std::move(type) + "." + std::move(field), isArt,
                          [&value] { return std::any(value); },
                          [&value](const std::any& saved) { value = std::any_cast<T>(saved); }});
    }

    // Values by name. One that fails is logged and left out.
    using Snapshot = std::map<std::string, std::any>;
    Snapshot Take() const;
    void Restore(const Snapshot& snapshot) const;

  private:
    struct Field {
        std::string name;
        bool isArt;  // pictures go with their module; a snapshot must not keep them
        std::function<std::any()> get;
        std::function<void(const std::any& saved)> set;
    };
    template <class Work>
    void ForEach(Work work) const;

    std::vector<Field> fields;
};

}  // namespace heron
