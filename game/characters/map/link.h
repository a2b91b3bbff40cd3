#pragma once

#include <cstddef>
#include <memory>

namespace heron {

// A weak handle to something that the shop's lists own: a person, a piece, a plate. When the thing
// has left, the handle reads as none; nobody has to be told. T derives from
// std::enable_shared_from_this<T>.
//
// What Get answers is for the call that asked. Never keep it.
template <class T>
class Link {
  public:
    Link() = default;
    Link(std::nullptr_t) {}
    Link(T* target) { *this = target; }
    Link& operator=(std::nullptr_t) { return *this = Link(); }
    Link& operator=(T* target) {
        thing = target;
        alive = target == nullptr ? std::weak_ptr<const void>() : target->weak_from_this();
        return *this;
    }

    T* Get() const { return alive.expired() ? nullptr : thing; }
    T* operator->() const { return Get(); }
    T& operator*() const { return *Get(); }
    explicit operator bool() const { return Get() != nullptr; }
    bool operator==(const T* other) const { return Get() == other; }
    bool operator==(const Link& other) const { return Get() == other.Get(); }

    // It was set and its target has left since. Setting it anew, also to none, forgets that.
    bool IsLost() const { return thing != nullptr && alive.expired(); }

  private:
    T* thing = nullptr;
    std::weak_ptr<const void> alive;
};

}  // namespace heron
