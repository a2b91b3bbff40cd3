#pragma once

#include <functional>
#include <span>
#include <string_view>

namespace heron {

// Values by name, and the functions that a formula may call. Both throw std::invalid_argument for a
// name that they don't know.
struct FormulaNames {
    std::function<double(std::string_view)> value;
    std::function<double(std::string_view, std::span<const double>)> call;
};

// Works out a formula without blanks, as `10+f*2`, `f==1?3:5` or `max(a,b)`. By rising strength:
// ?: then | then & then == != < > <= >= then + - then * / % then a minus sign. Truth is 1 or 0, and
// % always has the sign of its right side.
double Evaluate(std::string_view formula, const FormulaNames& names);

}  // namespace heron
