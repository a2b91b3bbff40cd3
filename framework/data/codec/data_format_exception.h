#pragma once

#include <stdexcept>
#include <string>

namespace heron {

// Stored data are whole but make no sense: a checksum that differs, a value outside its range.
class DataFormatException : public std::runtime_error {
  public:
    using std::runtime_error::runtime_error;
};

// Runs `work`. An error in it comes out as a DataFormatException that begins with the subject.
template <class Work>
auto NameErrors(const std::string& subject, Work work) {
    try {
        return work();
    } catch (const std::exception& error) {
        throw DataFormatException(subject + ": " + error.what());
    }
}

}  // namespace heron
