#pragma once

#include <istream>
#include <optional>
#include <ostream>
#include <streambuf>

#include "framework/core/bytes/stream_wrapper.h"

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

// The other way round: `std::istream in(&buffer)` reads from `from`, `std::ostream out(&buffer)`
// writes to `to`. Nothing is held back, but for one byte that was looked at and not yet read. An
// error of the stream below is one of theirs. Both tell their positions; only a reader can be sent
// to one, wherever the stream below can go.
class StreamBuffer : public std::streambuf {
  public:
    explicit StreamBuffer(InputStream& from) : source(std::in_place, from) {}
    explicit StreamBuffer(OutputStream& to) : target(std::in_place, to) {}

  protected:
    int_type underflow() override;
    int_type overflow(int_type value) override;
    std::streamsize xsputn(const char* bytes, std::streamsize count) override;
    int sync() override;
    pos_type seekoff(off_type offset, std::ios::seekdir from, std::ios::openmode which) override;
    pos_type seekpos(pos_type position, std::ios::openmode which) override;

  private:
    int64_t Position() const;

    std::optional<StreamWrapper> source;
    std::optional<OutputWrapper> target;
    char next = 0;
};

}  // namespace heron
