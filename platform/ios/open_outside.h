#pragma once

#include <string>

namespace heron {

// Hands an address to the desktop. False when nothing was opened; the log tells why.
bool OpenOutside(const std::string& address);

}  // namespace heron
