#pragma once

#include <string>

#include "framework/core/maths/geometry_values.h"
#include "framework/core/values/boxed_value.h"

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
