#pragma once

#include <istream>
#include <ostream>
#include <streambuf>

#include "framework/core/bytes/input_stream.h"
#include "framework/core/bytes/output_stream.h"

namespace heron {

// Between these streams and those of the standard library, for code that knows only one kind. The
// stream that is given must outlive the one that is made from it.

class StdInput : public InputStream {
  public:
    explicit StdInput(std::istream& in) : buffer(*in.rdbuf()) {}

    int Read() override;
    int64_t Read(std::span<uint8_t> target) override;

    bool CanSeek() const override;
    int64_t GetPosition() const override;
    void SetPosition(int64_t position) override;

  private:
    std::streambuf& buffer;
};

// Throws StreamException when the other stream takes no more.
class StdOutput : public OutputStream {
  public:
    explicit StdOutput(std::ostream& out) : buffer(*out.rdbuf()) {}

    void Write(int value) override;
    void Write(ByteView bytes) override;
    void Flush() override;

  private:
    std::streambuf& buffer;
};

// The other way round: `std::istream in(&buffer)` reads from `source`, `std::ostream out(&buffer)`
// writes to `target`. Nothing is held back, but for one byte that was looked at and not yet read.
// An error of the stream below is one of theirs.
class StreamBuffer : public std::streambuf {
  public:
    explicit StreamBuffer(InputStream& from) : source(&from) {}
    explicit StreamBuffer(OutputStream& to) : target(&to) {}

  protected:
    int_type underflow() override;
    int_type overflow(int_type value) override;
    std::streamsize xsputn(const char* bytes, std::streamsize count) override;
    int sync() override;

  private:
    InputStream* const source = nullptr;
    OutputStream* const target = nullptr;
    char next = 0;
};

}  // namespace heron
