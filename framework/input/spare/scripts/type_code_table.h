#pragma once

#include <concepts>
#include <cstdint>
#include <functional>
#include <memory>
#include <typeinfo>

#include "framework/data/codec/serializable.h"

namespace heron {

// The types of objects that are stored behind a number which tells their type. Whoever brings such
// a type adds it at start; the numbers stand in stored data and never change.
class TypeCodeTable {
  public:
    // std::invalid_argument when the code or the type has been taken for another one.
    template <std::derived_from<ISerializable> T>
    static void Add(int32_t code) {
        Add(code, typeid(T), [] { return std::make_shared<T>(); });
    }

    static int32_t CodeOf(const ISerializable& object);  // std::invalid_argument for a foreign type
    static std::shared_ptr<ISerializable> Make(int32_t code);  // DataFormatException without a type

  private:
    using Factory = std::function<std::shared_ptr<ISerializable>()>;
    static void Add(int32_t code, const std::type_info& type, Factory make);
};

}  // namespace heron
