#pragma once

#include <string>

#include "framework/core/boxed_value.h"
#include "framework/core/geometry_values.h"

namespace heron {

// "(1, 2)" for logs, or "(none)" without a value.
template <GeometryValue Record>
std::string ToString(const Record& record) {
    if (record.isNull) {
        return "(none)";
    }
    std::string text;
    const auto add = [&text](auto number) {
        text += text.empty() ? "(" : ", ";
        text += BoxedValue<decltype(number)>::ToString(number);
    };
    std::apply([&](const auto&... number) { (add(number), ...); }, Record::Numbers(record));
    return text + ")";
}

}  // namespace heron
