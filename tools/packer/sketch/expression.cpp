/*
 * Works out a formula while reading it, without building a tree first. Whole starts at Choice,
 * which goes down through the levels of signs to Single, and Single comes back to Choice for
 * brackets and arguments. Names and functions are left to the caller's FormulaNames. Text that
 * does not fit the grammar ends in std::invalid_argument with the whole formula.
 */
#include "tools/packer/sketch/expression.h"

#include <array>
#include <charconv>
#include <cmath>
#include <stdexcept>
#include <string>
#include <vector>

namespace heron {

namespace {

// Serves one formula: `at` only moves forward, and each method leaves it behind what it has read.
// Spaces are not skipped, so a formula must be a single word.
class Parser {
  public:
    Parser(std::string_view formula, const FormulaNames& known) : text(formula), names(known) {}

    double Whole() {
        const double value = Choice();
        // Anything left over is a fault, as the last bracket in `2+3)`.
        if (at != text.size()) {
            Fail();
        }
        return value;
    }

  private:
    [[noreturn]] void Fail() const {
        throw std::invalid_argument("cannot read the formula '" + std::string(text) + "'");
    }

    bool Take(std::string_view sign) {
        if (!text.substr(at).starts_with(sign)) {
            return false;
        }
        at += sign.size();
        return true;
    }

    // Both answers are evaluated whatever the condition, since reading and computing are one;
    // names in the unused one must exist too. The second answer may be a choice again, so
    // `a?1:b?2:3` works without brackets.
    double Choice() {
        const double condition = Level(0);
        if (!Take("?")) {
            return condition;
        }
        const double yes = Choice();
        if (!Take(":")) {
            Fail();
        }
        const double no = Choice();
        return condition != 0 ? yes : no;
    }

    static double Apply(std::string_view sign, double a, double b) {
        switch (sign[0]) {
            case '|':
                return a != 0 || b != 0;
            case '&':
                return a != 0 && b != 0;
            case '=':
                return a == b;
            case '!':
                return a != b;
            case '<':
                return sign.size() == 2 ? a <= b : a < b;
            case '>':
                return sign.size() == 2 ? a >= b : a > b;
            case '+':
                return a + b;
            case '-':
                return a - b;
            case '*':
                return a * b;
            case '/':
                return a / b;
            default:
                // The remainder takes the sign of b, so patterns run on below zero: -1%4 gives 3.
                return a - b * std::floor(a / b);
        }
    }

    // Levels go from the weakest signs to the strongest. The loop adds up from the left, so 7-2-1
    // is 4, not 6.
    double Level(size_t level) {
        // Longer signs stand before their beginnings; with `<` first, `a<=b` would stop at the
        // `=`.
        static const std::array<std::vector<std::string_view>, 5> signs = {
            {{"|"}, {"&"}, {"==", "!=", "<=", ">=", "<", ">"}, {"+", "-"}, {"*", "/", "%"}}};
        if (level == signs.size()) {
            return Single();
        }
        double value = Level(level + 1);
        for (bool found = true; found;) {
            found = false;
            for (const std::string_view sign : signs[level]) {
                if (Take(sign)) {
                    value = Apply(sign, value, Level(level + 1));
                    found = true;
                    break;
                }
            }
        }
        return value;
    }

    double Single() {
        // Binds tighter than any sign between two values, and may follow one: 2--3 is 5.
        if (Take("-")) {
            return -Single();
        }
        if (Take("(")) {
            const double value = Choice();
            if (!Take(")")) {
                Fail();
            }
            return value;
        }
        const char* start = text.data() + at;
        double number = 0;
        const auto [end, error] = std::from_chars(start, text.data() + text.size(), number);
        if (error == std::errc()) {
            at += static_cast<size_t>(end - start);
            return number;
        }
        // No number starts here, so it must be a name; a bracket right behind it makes it a call.
        const size_t begin = at;
        while (at < text.size() &&
               (std::isalnum(static_cast<unsigned char>(text[at])) || text[at] == '_')) {
            at++;
        }
        const std::string_view name = text.substr(begin, at - begin);
        if (name.empty()) {
            Fail();
        }
        if (!Take("(")) {
            return names.value(name);
        }
        std::vector<double> arguments;
        // `f()` passes no values. Behind a comma another value must follow, so `f(1,)` fails.
        while (!Take(")")) {
            if (!arguments.empty() && !Take(",")) {
                Fail();
            }
            arguments.push_back(Choice());
        }
        return names.call(name, arguments);
    }

    std::string_view text;
    const FormulaNames& names;
    size_t at = 0;
};

}  // namespace

double Evaluate(std::string_view formula, const FormulaNames& names) {
    return Parser(formula, names).Whole();
}

}  // namespace heron
