#pragma once

#include <stdexcept>

namespace heron {

// Reading or writing bytes failed: a broken file, a closed stream, a stream that cannot seek.
class StreamException : public std::runtime_error {
  public:
    using std::runtime_error::runtime_error;
};

// The data ended before the bytes that were asked for, or announced a length beyond its end.
class StreamEndException : public StreamException {
  public:
    using StreamException::StreamException;
};

// The disk has no room for a file.
class DiskFullException : public StreamException {
  public:
    using StreamException::StreamException;
};

// The file is there, but it belongs to somebody else.
class AccessException : public StreamException {
  public:
    using StreamException::StreamException;
};

}  // namespace heron
