#pragma once

#include <stdexcept>

namespace heron {

// Stored data are whole but make no sense: a checksum that differs, a value outside its range.
class DataFormatException : public std::runtime_error {
  public:
    using std::runtime_error::runtime_error;
};

}  // namespace heron
